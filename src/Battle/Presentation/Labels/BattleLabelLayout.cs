namespace Fablemarch.Battle;

/// <summary>
/// Arranges all labels above a fight, such as damage numbers and speech, so that they cover neither faces nor each
/// other.
/// </summary>
public sealed class BattleLabelLayout : Component
{
    /// <summary>Length in interface units of the pointer below a label that points at the unit.</summary>
    public const float TailLength = 10;

    /// <summary>
    /// DistanceCost: cost of a label's position for each unit of distance from the preferred one; the position with the
    /// lowest total cost is chosen. The others: costs for covered faces and speakers (FaceCost), covered labels
    /// (LabelCost, NumberCost) or interface (InterfaceCost), for moving (MovingCost, and MovingTextCost while the
    /// player reads a speech bubble or the name of a skill), and for a pointer that misses the unit (MissCost).
    /// </summary>
    const float DistanceCost = 1, FaceCost = 420, LabelCost = 900, InterfaceCost = 3000, NumberCost = 400,
        MovingCost = 45, MovingTextCost = 260, MissCost = 170;

    const float LabelGap = 3; // Least distance between two labels, or between a label and a face, in interface units.

    /// <summary>Smallest distance between two numbers, so that they don't look like one.</summary>
    const float BetweenNumbers = 12;

    /// <summary>Largest distance between two positions that are tried for a number.</summary>
    const float NumberStep = 20;

    /// <summary>Seconds after which a further number of the same unit can replace a number.</summary>
    const float NumberSeconds = 0.15f;

    /// <summary>
    /// MostLabels: largest number of numbers and words that are visible at one time. MostWords and MostSkillNames: the
    /// same for words alone and for skill names.
    /// </summary>
    const int MostLabels = 6, MostWords = 3, MostSkillNames = 3;

    /// <summary>Seconds for which a label must be visible so that the player can read it.</summary>
    const float ReadingSeconds = 0.5f;

    /// <summary>Number of visible skill names from which speech bubbles are hidden.</summary>
    const int NamesThatHideSpeech = 2;

    /// <summary>Speed at which all labels fade out for a close-up, per second.</summary>
    const float FadeSpeed = 4;

    /// <summary>Height from which a unit's damage numbers appear at its shoulders instead of above its head.</summary>
    const float TallHeight = 2.9f;

    /// <summary>
    /// Height that is kept below the upper edge for numbers above a super monster. Otherwise, those above each other
    /// would end in the same place when the camera comes near.
    /// </summary>
    const float ColossalNumbers = 130;

    /// <summary>Distance by which the faces on the banner about a death stand out above and below it.</summary>
    const float BannerFaces = 12;

    /// <summary>Height by which the animation "ChainButtonUp" raises the chain attack button.</summary>
    const float ButtonRise = 48;

    readonly List<Sign> shown = new(64);
    readonly List<SceneObject> units = new(32);
    readonly List<Box> keptFree = new(32);
    readonly List<Box> interfaceAreas = new(3); // Areas of the interface that cover all labels below them.
    Interface screen = null!;
    int keptFreeAt = -1;
    float loudness = 1;

    /// <summary>All visible labels, oldest first.</summary>
    public IReadOnlyList<Sign> Shown => shown;

    /// <summary>Area of the screen for labels, between the hero cards and the title bar.</summary>
    public Box Room => new(6, 136, screen.Size.X - 6, screen.Size.Y - 86);

    /// <summary>Part of the area for labels that other parts of the interface cover now.</summary>
    [NotCopied]
    public Box Taken { get; set; }

    /// <summary>Whether all labels are hidden, as during a close-up.</summary>
    [NotCopied]
    public bool IsHushed { get; set; }

    /// <summary>
    /// Whether the labels of the fight are hidden: during a close-up, while a boss speaks, between two rounds of a
    /// defence, and after the battle.
    /// </summary>
    bool IsFightHushed => IsHushed || BattleContext.IsOver
        || BattleMode.Current.IsDefence && DefenceManager.Instance.IsBetweenRounds
        || BattleContext.IsOpen && BattleContext.Field.stageEvent is { IsBossSpeaking: true };

    /// <summary>
    /// Adds a label. Replaces an older word or skill name of the same unit, and removes the least important label if
    /// there are too many.
    /// </summary>
    public void Add(Sign sign)
    {
        foreach (var other in shown)
            if (other.Kind == sign.Kind && WholeOf(other.Unit) == WholeOf(sign.Unit) && IsReplaced(other, sign))
                other.Replace();
        shown.Add(sign);
        if (sign.Kind == Sign.Kinds.Call) LeaveOut(Sign.Kinds.Call, Sign.Kinds.Call, MostSkillNames);
        if (sign.Kind == Sign.Kinds.Word) LeaveOut(Sign.Kinds.Word, Sign.Kinds.Word, MostWords);
        if (sign.Kind < Sign.Kinds.Speech) LeaveOut(Sign.Kinds.Number, Sign.Kinds.Word, MostLabels);
    }

    /// <summary>Whether a label of a unit disappears when another one of its kind is shown at this unit.</summary>
    static bool IsReplaced(Sign older, Sign newer) => older.Kind switch
    {
        Sign.Kinds.Word or Sign.Kinds.Call => true,
        Sign.Kinds.Number when FindColossal(older.Unit!) != null =>
            IsDecisiveNumber(newer) && !IsDecisiveNumber(older),
        Sign.Kinds.Number => older.Weight <= newer.Weight && older.Age >= NumberSeconds,
        _ => false,
    };

    public void Remove(Sign sign) => shown.Remove(sign);

    /// <summary>Ends all numbers, words and skill names. Speech stays until its time is over.</summary>
    public void EndAll()
    {
        foreach (var sign in shown)
            if (sign.Kind != Sign.Kinds.Speech && sign.Unit.OrNull()?.Get<StageUnitStatus>() != null) sign.Replace();
    }

    /// <summary>Ends the words about a unit, because they no longer matter when it dies.</summary>
    public void EndWords(SceneObject unit)
    {
        foreach (var sign in shown)
            if (sign.Kind == Sign.Kinds.Word && sign.Unit == unit) sign.Replace();
    }

    /// <summary>Returns the preferred position of a label, if nothing else is there.</summary>
    public Vector2 AnchorOf(Sign sign)
    {
        var unit = sign.Unit!;
        var feet = unit.Transform.Position;
        switch (sign.Kind)
        {
            case Sign.Kinds.Word:
                if (BattleContext.Display!.GetCardPosition(unit) is { } card) return new(card.X, Room.Bottom);
                return BattleContext.Camera.ToScreen(feet) - new Vector2(0, sign.Size.Y + LabelGap);
            case Sign.Kinds.Number when FindColossal(unit) is { } colossal:
                var above = OverGauge(colossal);
                return above with { Y = MathF.Min(above.Y, Room.Top - ColossalNumbers) };
            case Sign.Kinds.Number when VisualSize.Of(unit).Height > TallHeight:
                return Lower(BattleContext.Camera.ToScreen(feet + new Vector3(0, TallHeight, 0)), OverGauge(unit));
            default: return OverGauge(unit);
        }
    }

    /// <summary>Finds the best free position for a label, relative to its preferred one.</summary>
    /// <param name="isNew">False for a label that is shown already: it only makes way for labels with priority.</param>
    public Vector2 BestPlace(Sign sign, Vector2 wish, bool isNew)
    {
        if (sign.Tail != null) wish.Y += TailLength;
        if (!Loop.View.HasWindow) return wish;
        var grid = FindGrid(sign);
        var best = sign.Goal;
        float moving = sign.Kind >= Sign.Kinds.Speech ? MovingTextCost : MovingCost;
        float least = isNew ? float.MaxValue : Cost(best) - moving;
        for (int row = sign.Kind == Sign.Kinds.Word ? 0 : -3; row < grid.Rows; row++)
            for (int column = -grid.Columns; column <= grid.Columns; column++)
            {
                var place = wish + grid.Step * new Vector2(column, row);
                float cost = Cost(place);
                if (cost < least) (best, least) = (place, cost);
            }
        return best;

        float Cost(Vector2 place)
        {
            float cost = DistanceCost * ((place - wish) * grid.Weight).Length();
            if (sign.Tail != null && MathF.Abs(place.X) > sign.TailReach + 1) cost += MissCost;
            float gap = sign.Kind == Sign.Kinds.Number ? BetweenNumbers : LabelGap;
            return cost + GetCost(sign, sign.At(place).Inset(-gap), isNew);
        }
    }

    /// <summary>Positions to try for a label, around the preferred one.</summary>
    /// <param name="Columns">Number of columns on each side.</param>
    /// <param name="Weight">Importance of the distance to the side and upwards.</param>
    readonly record struct Grid(Vector2 Step, int Rows, int Columns, Vector2 Weight);

    static Grid FindGrid(Sign sign)
    {
        if (sign.Tail != null) return new(new(sign.TailReach / 2, 16), 11, 5, new(0.5f, 1));
        float aside = sign.Size.X * 0.28f;
        if (sign.Kind == Sign.Kinds.Number)
            return FindColossal(sign.Unit!) == null
                ? new(new(MathF.Min(aside, NumberStep), 12), 4, 3, new(1, 2))
                : new(new(aside, 16), 6, 8, new(0.8f, 1.8f));
        // Beside its card, a word would seem to be about another hero.
        return IsAtCard(sign) ? new(new(aside, 16), 5, 3, new(2.5f, 1)) : new(new(aside, -14), 5, 3, Vector2.One);
    }

    /// <summary>
    /// Whether the label is a word about a hero. Such words appear above the hero's card instead of at the unit.
    /// </summary>
    internal static bool IsAtCard(Sign sign) =>
        sign.Kind == Sign.Kinds.Word && BattleContext.Display!.GetCardPosition(sign.Unit!) != null;

    /// <summary>Whether a speech bubble of a unit can be read now.</summary>
    public bool IsSpeaking(SceneObject unit)
    {
        foreach (var sign in shown)
            if (sign.Kind == Sign.Kinds.Speech && sign.Unit == unit && sign.IsRead) return true;
        return false;
    }

    /// <summary>
    /// Whether speech must be hidden, because its speaker is outside of the picture, a skill name or the number of a
    /// decisive hit covers it, or there are too many skill names. Hidden speech also stays hidden while any number is
    /// at its place. Actors of a story scene are only hushed by close-ups.
    /// </summary>
    /// <param name="isHidden">Whether the speech is hidden already.</param>
    public bool IsDrowned(Sign speech, bool isHidden)
    {
        if (IsHushed || IsFightHushed && speech.Unit.OrNull()?.Get<StageUnitStatus>() != null) return true;
        if (Loop.View.HasWindow && speech.Unit is { Destroyed: false } speaker)
        {
            float x = BattleContext.Camera.ToScreen(speaker.Transform.Position).X;
            if (x < 0 || x > screen.Size.X) return true;
        }
        var box = speech.Covers;
        int calls = 0;
        foreach (var other in shown)
        {
            if (!other.IsRead) continue;
            if (other.Kind == Sign.Kinds.Call && ++calls >= NamesThatHideSpeech) return true;
            bool isLoud = isHidden && other.Kind == Sign.Kinds.Number || IsDecisiveNumber(other);
            if (other.Kind != Sign.Kinds.Call && !isLoud) continue;
            if (!other.Covers.Cut(box).Empty) return true;
        }
        return false;
    }

    protected override void OnCreate() => screen = Interface.Get(Loop);

    protected override void OnLate()
    {
        foreach (var sign in shown) sign.Move();
        foreach (var sign in shown)
            if (sign.Kind == Sign.Kinds.Speech) sign.Hush();
        FadeWhileHushed();
    }

    void FadeWhileHushed()
    {
        float alpha = Math.Clamp(loudness + (IsFightHushed ? -FadeSpeed : FadeSpeed) * Clock.RealDelta, 0, 1);
        if (alpha == loudness) return;
        loudness = alpha;
        var field = BattleContext.Field;
        foreach (var ui in (ReadOnlySpan<SceneObject>)[field.BuffTextUI, field.DamageHealUI, field.SkillImageUI,
            field.SkillRangeUI, field.HeroHPUI])
            ui.Get<Group>()!.Alpha = alpha;
    }

    /// <summary>Returns the super monster to which a part belongs. For other units, returns the unit itself.</summary>
    internal static SceneObject? WholeOf(SceneObject? unit) =>
        unit != null && unit.Get<PartsAnimationHandler>() is { core: { Destroyed: false } core } ? core : unit;

    /// <summary>
    /// Returns the super monster if the unit is one, or a part of one. Its damage numbers appear side by side above its
    /// head, because many heroes hit it at the same time. Null for other units.
    /// </summary>
    internal static SceneObject? FindColossal(SceneObject unit) =>
        WholeOf(unit) is { } whole && whole.Get<StageUnitStatus>()?.getUnit().kind == Unit.KIND.SUPERMONSTER
            ? whole
            : null;

    /// <summary>
    /// Removes the least important label of the given kinds if there are more than allowed. Among equally important
    /// ones, removes the oldest. If the player hasn't had time to read that one, the new label is removed instead.
    /// </summary>
    void LeaveOut(Sign.Kinds first, Sign.Kinds last, int most)
    {
        int readable = 0;
        Sign? lightest = null;
        bool isFlash = false; // Whether the lightest label has just appeared.
        foreach (var sign in shown)
        {
            if (sign.Kind < first || sign.Kind > last || !sign.IsRead) continue;
            readable++;
            if (lightest != null && sign.Weight > lightest.Weight) continue;
            if (lightest != null && sign.Weight == lightest.Weight && !isFlash) continue;
            lightest = sign;
            isFlash = sign.Age is > 0 and < ReadingSeconds;
        }
        if (readable > most) lightest!.Replace();
    }

    static bool IsDecisiveNumber(Sign sign) =>
        sign.Kind == Sign.Kinds.Number && sign.Weight == Sign.MostWeight;

    static Vector2 Lower(Vector2 one, Vector2 other) => one.Y < other.Y ? one : other;

    static Vector2 OverGauge(SceneObject unit) =>
        BattleContext.Camera.OverHead(unit) + new Vector2(0, unit.Get<HeroStateManager>().OrNull()?.Height ?? 0);

    /// <summary>Returns how much of the smaller of two boxes is covered by the other one, from 0 to 1.</summary>
    static float Share(in Box one, in Box other) =>
        one.Cut(other) is { Empty: false } both
            ? both.Width * both.Height / MathF.Min(one.Width * one.Height, other.Width * other.Height)
            : 0;

    /// <summary>Returns how badly a place suits a label. Lower is better.</summary>
    float GetCost(Sign sign, in Box box, bool isNew)
    {
        UpdateAreas();
        float cost = 0;
        foreach (var area in interfaceAreas) cost += InterfaceCost * Share(box, area);
        foreach (var area in keptFree)
            cost += FaceCost * Share(box, area) * (sign.Kind == Sign.Kinds.Number ? 0.45f : 1);
        bool isOlder = true;
        foreach (var other in shown)
        {
            if (other == sign)
            {
                isOlder = false;
                continue;
            }
            bool hasPriority = isNew || other.Kind > sign.Kind || other.Kind == sign.Kind && isOlder
                || IsDecisiveNumber(other);
            if (!hasPriority || !other.IsRead) continue;
            float share = Share(box, other.At(other.Goal));
            if (share <= 0) continue;
            bool isUnderSpeech = other.Kind < Sign.Kinds.Speech && sign.Kind >= Sign.Kinds.Speech
                && !IsDecisiveNumber(other);
            cost += isUnderSpeech ? NumberCost * share : LabelCost * (share + 0.1f);
        }
        return cost;
    }

    /// <summary>
    /// Keeps the body of a boss free while it lies on the ground, because its head is then far from its feet.
    /// </summary>
    void AddLyingBoss(SceneObject boss, Vector2 feet)
    {
        var (girth, height) = VisualSize.Of(boss);
        var top = boss.Get<Figure>()!.TopOfHead;
        if (top.Y > height / 2) return;
        Vector2 head = BattleContext.Camera.ToScreen(top),
            side = BattleContext.Camera.ToScreen(boss.Transform.Position + new Vector3(girth, 0, 0));
        float body = side.X - feet.X;
        var (least, most) = (Vector2.Min(feet, head), Vector2.Max(feet, head));
        keptFree.Add(new(least.X - body / 2, least.Y, most.X + body / 2, most.Y + body));
    }

    /// <summary>
    /// Finds the areas of the screen that labels should not cover: the units' faces, from the chin to the top of the
    /// health bar, the last boss after its fall, and a speaker with the text. Also finds the areas that the interface
    /// covers.
    /// </summary>
    void UpdateAreas()
    {
        if (keptFreeAt == Clock.Frame) return;
        keptFreeAt = Clock.Frame;
        UpdateInterfaceAreas();
        keptFree.Clear();
        units.Clear();
        foreach (var unit in Object.Get<StageUnitController>()!.getAll(isIncludeSummon: true, units))
        {
            Vector2 top = OverGauge(unit), feet = BattleContext.Camera.ToScreen(unit.Transform.Position);
            float tall = top.Y - feet.Y;
            if (tall <= 0) continue;
            var (low, wide) = (tall * 0.42f, tall * 0.22f);
            // Labels must not cover a colossal.
            if (unit.Get<StageUnitStatus>()?.getUnit().kind == Unit.KIND.SUPERMONSTER) (low, wide) = (0, tall * 0.4f);
            if (unit.Get<Figure>() is { DepthBias: > 0 })
            {
                var head = unit.Transform.Position + new Vector3(0, VisualSize.Of(unit).Height, 0);
                low = 0;
                wide = (BattleContext.Camera.ToScreen(head).Y - feet.Y) / 2;
            }
            keptFree.Add(new(top.X - wide, feet.Y + low, top.X + wide, top.Y - LabelGap));
            if (unit.Get<HeroStateManager>() is { IsShown: true, Gauge: { } gauge })
                keptFree.Add(gauge.Object.Get<Rect>()!.ScreenBox());
            if (unit.Get<HeroStateManager>() is { HasBossBar: true }) AddLyingBoss(unit, feet);
        }
        if (Object.Get<OcclusionFader>()?.LyingBoss is var (least, most))
        {
            Vector2 from = BattleContext.Camera.ToScreen(least), to = BattleContext.Camera.ToScreen(most);
            keptFree.Add(new(from.X, from.Y, to.X, to.Y));
        }
        if (BattleContext.Field.stageEvent is { SpeaksDuringFight: true } story) story.talkevent!.AddAreas(keptFree);
    }

    /// <summary>
    /// Finds the areas of the boss's health bar, of the banner about a death, and of the chain attack button.
    /// </summary>
    void UpdateInterfaceAreas()
    {
        interfaceAreas.Clear();
        interfaceAreas.Add(Taken);
        if (BattleContext.Field.DeathDirecting.OrNull() is { Object.ActiveInScene: true, plate: { } banner })
            interfaceAreas.Add(banner.Rect.ScreenBox().Inset(-BannerFaces));
        if (BattleContext.Display!.RaisedChainButton.OrNull() is not { } button) return;
        var lowered = button.Rect.ScreenBox();
        interfaceAreas.Add(lowered with { Top = lowered.Top + ButtonRise });
    }
}
