namespace Fablemarch.Battle;

/// <summary>Finds places for all labels over a fight, so that they cover neither faces nor each other.</summary>
public sealed class BattleLabelLayout : Component
{
    public const float TailLength = 10;

    /// <summary>
    /// Costs of a place: per unit of distance from the wanted one, for covering a face, another label or the display, for moving at all, and for a
    /// tail that doesn't point at its unit. Costs for covering are multiplied by the covered share.
    /// </summary>
    const float PerStep = 1, OnFace = 420, OnSign = 900, Covered = 3000, OnPassing = 160, ForMoving = 45, ForStraying = 170;

    const float Gap = 3;

    /// <summary>Least distance between two numbers. Closer ones would look like one number.</summary>
    const float BetweenNumbers = 12;

    /// <summary>Greatest number of numbers and words together, of words, and of skill names.</summary>
    const int Readable = 6, Words = 3, Calls = 3;

    /// <summary>Number of skill names from which speech is hidden.</summary>
    const int Loud = 2;

    /// <summary>Speed at which all labels fade, per second.</summary>
    const float Hushing = 4;

    /// <summary>Height of a unit from which its numbers appear at its shoulders, because there is no room above its head.</summary>
    const float Tall = 2.9f;

    readonly List<Sign> shown = new(64);
    readonly List<SceneObject> units = new(32);
    readonly List<Box> faces = new(32);
    Interface screen = null!;
    int facesSeen = -1;
    float loudness = 1;

    /// <summary>All labels, oldest first.</summary>
    public IReadOnlyList<Sign> Shown => shown;

    /// <summary>Area for labels, between the heroes' cards and the title.</summary>
    public Box Room => new(6, 136, screen.Size.X - 6, screen.Size.Y - 86);

    /// <summary>Part of that area that the display covers at the moment.</summary>
    [NotCopied]
    public Box Taken { get; set; }

    /// <summary>Hides all labels during a close-up.</summary>
    [NotCopied]
    public bool IsHushed { get; set; }

    /// <summary>Adds a label. Replaces the word or skill name that the unit already has, and the least important label if there are too many.</summary>
    public void Add(Sign sign)
    {
        if (sign.Kind is Sign.Kinds.Word or Sign.Kinds.Call)
            foreach (var other in shown)
                if (other.Kind == sign.Kind && WholeOf(other.Unit) == WholeOf(sign.Unit)) other.Replace();
        shown.Add(sign);
        if (sign.Kind == Sign.Kinds.Call) LeaveOut(Sign.Kinds.Call, Sign.Kinds.Call, Calls);
        if (sign.Kind == Sign.Kinds.Word) LeaveOut(Sign.Kinds.Word, Sign.Kinds.Word, Words);
        if (sign.Kind < Sign.Kinds.Speech) LeaveOut(Sign.Kinds.Number, Sign.Kinds.Word, Readable);
    }

    public void Remove(Sign sign) => shown.Remove(sign);

    /// <summary>Position of a label if nothing is in its way.</summary>
    public Vector2 AnchorOf(Sign sign)
    {
        var unit = sign.Unit!;
        var feet = unit.Transform.Position;
        return sign.Kind switch
        {
            Sign.Kinds.Word when BattleContext.Display.GetCardPosition(unit) is { } card => new(card.X, Room.Bottom),
            Sign.Kinds.Word => BattleContext.Camera.getUICameraPos(feet).AsVector2() - new Vector2(0, sign.Size.Y + Gap),
            Sign.Kinds.Number when VisualSize.Of(unit).Height > Tall => BattleContext.Camera.getUICameraPos(feet + new Vector3(0, Tall, 0)).AsVector2(),
            _ => OverGauge(unit),
        };
    }

    /// <summary>Finds the best place for a label, relative to its anchor.</summary>
    /// <param name="isNew">False for a label that is shown already: it only makes way for labels with priority.</param>
    public Vector2 BestPlace(Sign sign, Vector2 wish, bool isNew)
    {
        bool hasTail = sign.Tail != null, isNumber = sign.Kind == Sign.Kinds.Number;
        if (hasTail) wish.Y += TailLength;
        if (!Loop.View.HasWindow) return wish;
        var step = hasTail ? new Vector2(sign.TailReach / 2, 16) : new(sign.Size.X * 0.28f, isNumber || IsAtCard(sign) ? 16 : -14);
        var (rows, columns) = hasTail ? (11, 5) : isNumber ? (6, 4) : (5, 2);
        var best = sign.Goal;
        float least = isNew ? float.MaxValue : Cost(best) - ForMoving;
        for (int row = sign.Kind == Sign.Kinds.Word ? 0 : -3; row < rows; row++)
            for (int column = -columns; column <= columns; column++)
            {
                var place = wish + step * new Vector2(column, row);
                if (Cost(place) is var cost && cost < least) (best, least) = (place, cost);
            }
        return best;

        float Cost(Vector2 place) => PerStep * ((place - wish) * (hasTail ? new(0.5f, 1) : isNumber ? new(0.8f, 1.8f) : Vector2.One)).Length()
            + (hasTail && MathF.Abs(place.X) > sign.TailReach + 1 ? ForStraying : 0)
            + Crowding(sign, sign.At(place).Inset(isNumber ? -BetweenNumbers : -Gap), isNew);
    }

    /// <summary>Whether it is a word about a hero, which stands over the hero's card.</summary>
    static bool IsAtCard(Sign sign) => sign.Kind == Sign.Kinds.Word && BattleContext.Display.GetCardPosition(sign.Unit!) != null;

    /// <summary>Whether speech at this place would be covered by a skill name, or there are too many of them.</summary>
    public bool IsDrowned(in Box box)
    {
        if (IsHushed) return true;
        int calls = 0;
        foreach (var other in shown)
            if (other.Kind == Sign.Kinds.Call && other.IsRead && (++calls >= Loud || !other.Covers.Cut(box).Empty)) return true;
        return false;
    }

    protected override void OnCreate() => screen = Interface.Get(Loop);

    protected override void OnLate()
    {
        foreach (var sign in shown) sign.Move();
        foreach (var sign in shown)
            if (sign.Kind == Sign.Kinds.Speech) sign.Hush();
        Hush();
    }

    void Hush()
    {
        float alpha = Math.Clamp(loudness + (IsHushed ? -Hushing : Hushing) * Clock.RealDelta, 0, 1);
        if (alpha == loudness) return;
        loudness = alpha;
        var field = BattleContext.Field;
        foreach (var ui in (ReadOnlySpan<SceneObject>)[field.BuffTextUI, field.DamageHealUI, field.SkillImageUI, field.SkillRangeUI, field.HeroHPUI])
            ui.Get<Group>()!.Alpha = alpha;
    }

    /// <summary>Returns the colossal to which a part belongs, or else the unit itself.</summary>
    internal static SceneObject? WholeOf(SceneObject? unit) => unit != null && unit.Get<PartsAnimationHandler>() is { core: { Destroyed: false } core } ? core : unit;

    /// <summary>Removes the least important label of these kinds, or the oldest of several, if there are more than allowed.</summary>
    void LeaveOut(Sign.Kinds first, Sign.Kinds last, int most)
    {
        int readable = 0;
        Sign? lightest = null;
        foreach (var sign in shown)
        {
            if (sign.Kind < first || sign.Kind > last || !sign.IsRead) continue;
            readable++;
            if (lightest == null || sign.Weight < lightest.Weight) lightest = sign;
        }
        if (readable > most) lightest!.Replace();
    }

    static Vector2 OverGauge(SceneObject unit) =>
        BattleContext.Camera.OverHead(unit) + new Vector2(0, unit.Get<HeroStateManager>().OrNull()?.Height ?? 0);

    /// <summary>Covered share of the smaller one of two boxes.</summary>
    static float Share(in Box one, in Box other) =>
        one.Cut(other) is { Empty: false } both ? both.Width * both.Height / MathF.Min(one.Width * one.Height, other.Width * other.Height) : 0;

    float Crowding(Sign sign, in Box box, bool isNew)
    {
        float cost = Covered * Share(box, Taken);
        foreach (var face in Faces()) cost += OnFace * Share(box, face) * (sign.Kind == Sign.Kinds.Number ? 0.45f : 1);
        bool isOlder = true;
        foreach (var other in shown)
        {
            if (other == sign) isOlder = false;
            else if (other.IsRead
                && (isNew || other.Kind > sign.Kind || other.Kind == sign.Kind && isOlder)
                && Share(box, other.At(other.Goal)) is > 0 and var share)
                cost += other.Kind < Sign.Kinds.Speech && sign.Kind >= Sign.Kinds.Speech ? OnPassing * share : OnSign * (share + 0.1f);
        }
        return cost;
    }

    /// <summary>Boxes from the chin to the top of the health bar of each unit.</summary>
    List<Box> Faces()
    {
        if (facesSeen == Clock.Frame) return faces;
        facesSeen = Clock.Frame;
        faces.Clear();
        units.Clear();
        foreach (var unit in Object.Get<StageUnitController>()!.getAll(isIncludeSummon: true, units))
        {
            Vector2 top = OverGauge(unit), feet = BattleContext.Camera.getUICameraPos(unit.Transform.Position).AsVector2();
            float tall = top.Y - feet.Y;
            if (tall <= 0) continue;
            var (low, wide) = (tall * 0.42f, tall * 0.22f);
            if (unit.Get<StageUnitStatus>()?.getUnit().kind == Unit.KIND.SUPERMONSTER) (low, wide) = (0, tall * 0.4f); // Labels must not cover a colossal.
            if (unit.Get<Figure>() is { DepthBias: > 0 }) // Small bosses must be visible as a whole, also while they lie.
                (low, wide) = (0, (BattleContext.Camera.getUICameraPos(unit.Transform.Position + new Vector3(0, VisualSize.Of(unit).Height, 0)).Y - feet.Y) / 2);
            faces.Add(new(top.X - wide, feet.Y + low, top.X + wide, top.Y - Gap));
        }
        return faces;
    }
}
