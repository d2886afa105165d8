namespace Fablemarch.Battle;

// Positions of the labels, and the areas that they should not cover.
public sealed partial class BattleLabelLayout
{
    /// <summary>
    /// DistanceCost: cost of a label's position for each unit of distance from the preferred one; the position with the
    /// lowest total cost is chosen. The others: costs for covered faces and speakers (FaceCost), covered labels
    /// (LabelCost, NumberCost) or interface (InterfaceCost), for moving (MovingCost, and MovingTextCost while the
    /// player reads a speech bubble or the name of a skill), and for a pointer that misses the unit (MissCost).
    /// </summary>
    const float DistanceCost = 1, FaceCost = 420, LabelCost = 900, InterfaceCost = 3000, NumberCost = 400,
        MovingCost = 45, MovingTextCost = 140, MissCost = 170;

    /// <summary>Factor for the cost of a number that covers the body of a colossal, but not its head.</summary>
    const float NumberOnBody = 0.25f;

    const float LabelGap = 3; // Least distance between two labels, or between a label and a face, in interface units.

    /// <summary>Smallest distance between two numbers, so that they don't look like one.</summary>
    const float BetweenNumbers = 12;

    /// <summary>Largest distance between two positions that are tried for a number.</summary>
    const float NumberStep = 20;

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

    readonly List<SceneObject> units = new(32);
    readonly List<Box> keptFree = new(32);
    readonly List<Box> colossalBodies = new(2); // Without their heads.
    readonly List<Box> interfaceAreas = new(3); // Areas of the interface that cover all labels below them.
    int keptFreeAt = -1;

    /// <summary>Returns the preferred position of a label, if nothing else is there.</summary>
    public Vector2 AnchorOf(Sign sign)
    {
        var unit = sign.Unit!;
        var feet = LastBlow.FindDrawnPlace(unit);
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

    /// <summary>Whether a part of the interface covers some of this area.</summary>
    public bool IsUnderInterface(in Box box)
    {
        UpdateAreas();
        foreach (var area in interfaceAreas)
            if (!area.Cut(box).Empty) return true;
        return false;
    }

    /// <summary>Whether the name of a skill covers a part of a number that the player would miss.</summary>
    public bool IsUnderName(Sign number)
    {
        const float Most = 0.15f; // Share of the number that may be covered.
        foreach (var other in shown)
            if (other.Kind == Sign.Kinds.Call && other.IsRead && Share(number.Covers, other.Covers) > Most) return true;
        return false;
    }

    /// <summary>Finds the best free position for a label, relative to its preferred one.</summary>
    /// <param name="isNew">
    /// False for a label that is shown already. Unless it is a number, it only makes way for labels with priority.
    /// </param>
    public Vector2 BestPlace(Sign sign, Vector2 wish, bool isNew)
    {
        if (sign.Tail != null) wish.Y += TailLength;
        if (!Loop.View.HasWindow) return wish;
        var grid = FindGrid(sign);
        var best = sign.Goal;
        float moving = sign.Kind >= Sign.Kinds.Speech ? MovingTextCost : MovingCost;
        float least = isNew ? float.MaxValue : Cost(best) - moving;
        for (int row = grid.FirstRow; row < grid.Rows; row++)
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
    /// <param name="FirstRow">Number of the first row. Row 0 is at the preferred position.</param>
    /// <param name="Rows">Number of the row after the last one.</param>
    /// <param name="Columns">Number of columns on each side.</param>
    /// <param name="Weight">Importance of the distance to the side and upwards.</param>
    readonly record struct Grid(Vector2 Step, int FirstRow, int Rows, int Columns, Vector2 Weight);

    static Grid FindGrid(Sign sign)
    {
        if (sign.Tail != null) return new(new(sign.TailReach / 2, 16), -3, 11, 5, new(0.5f, 1));
        float aside = sign.Size.X * 0.28f;
        if (sign.Kind == Sign.Kinds.Number)
            return FindColossal(sign.Unit!) == null
                ? new(new(MathF.Min(aside, NumberStep), 12), -3, sign.Weight == Sign.MostWeight ? 11 : 4, 3, new(1, 2))
                : new(new(aside, 16), -12, 6, 6, new(1.2f, 0.8f));
        // Beside its card, a word would seem to be about another hero.
        return IsAtCard(sign) ? new(new(aside, 16), 0, 5, 3, new(2.5f, 1)) : new(new(aside, -14), 0, 5, 3, Vector2.One);
    }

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
            cost += FaceCost * Share(box, area) * (sign.Kind == Sign.Kinds.Number ? 0.9f : 1);
        foreach (var body in colossalBodies)
            cost += FaceCost * Share(box, body) * (sign.Kind == Sign.Kinds.Number ? NumberOnBody : 1);
        bool isOlder = true;
        foreach (var other in shown)
        {
            if (other == sign)
            {
                isOlder = false;
                continue;
            }
            bool hasPriority = isNew || sign.Kind == Sign.Kinds.Number || other.Kind > sign.Kind
                || other.Kind == sign.Kind && isOlder || IsDecisiveNumber(other);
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
        colossalBodies.Clear();
        units.Clear();
        foreach (var unit in Object.Get<StageUnitController>()!.getAll(isIncludeSummon: true, units))
        {
            Vector2 top = OverGauge(unit), feet = BattleContext.Camera.ToScreen(unit.Transform.Position);
            float tall = top.Y - feet.Y;
            if (tall <= 0) continue;
            var (low, wide) = (tall * 0.42f, tall * 0.22f);
            if (unit.Get<StageUnitStatus>()?.getUnit().kind == Unit.KIND.SUPERMONSTER)
            {
                (low, wide) = (tall * 0.65f, tall * 0.25f);
                float girth = tall * 0.4f;
                colossalBodies.Add(new(feet.X - girth, feet.Y, feet.X + girth, feet.Y + low));
            }
            if (unit.Get<Figure>() is { DepthBias: > DrawingOrder.SkillOffset })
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
