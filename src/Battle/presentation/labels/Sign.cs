namespace Fablemarch.Battle;

/// <summary>
/// Label that follows a unit: a number, a word, speech, or the name of a skill. It stays as near to the unit as it can without covering a face or
/// another label. Its position is the middle of its lower edge.
/// </summary>
public sealed class Sign : Component
{
    /// <summary>Kinds of labels. Later ones have priority. Words are placed at the feet or at the hero's card, all others above the head.</summary>
    public enum Kinds { Number, Word, Speech, Call }

    const float Rethink = 0.15f, Haste = 16, FadeSpeed = 10, TailInset = 22;

    BattleLabelLayout? board;
    Vector2 offset, anchor;
    double since, thought;
    bool isReplaced, isDrowned;

    public Kinds Kind { get; set; }

    /// <summary>Importance if there are too many labels: from 0 for hits of others to 2 for what must be shown.</summary>
    public int Weight { get; set; }

    /// <summary>Seconds for which it can be read and needs room; 0 for as long as it is shown.</summary>
    public float Lasts { get; set; }

    /// <summary>Part that points at the unit. It moves along the lower edge.</summary>
    public Rect? Tail { get; set; }

    /// <summary>Line from the tail to the unit, if the label is far above it.</summary>
    public Rect? Thread { get; set; }

    public SceneObject? Unit { get; private set; }

    public Vector2 Size { get; private set; }

    /// <summary>Distance from the middle that the tail can move.</summary>
    public float TailReach => MathF.Max(0, Size.X / 2 - TailInset);

    /// <summary>Position to which it moves, relative to the unit.</summary>
    public Vector2 Goal { get; private set; }

    /// <summary>Area that it covers now.</summary>
    public Box Covers => At(offset);

    /// <summary>Whether it can still be read.</summary>
    public bool IsRead => board != null && !isReplaced && !isDrowned && (Lasts <= 0 || Clock.Now < since + Lasts);

    /// <summary>Follows a unit until it is hidden.</summary>
    /// <param name="wish">Wanted distance from the usual place.</param>
    public void Follow(SceneObject unit, Vector2 wish = default)
    {
        Leave();
        board = BattleContext.Field.Object.Get<BattleLabelLayout>()!;
        (Unit, Size, since, thought, isReplaced) = (unit, Object.Get<Rect>()!.Size, Clock.Now, Clock.Now, false);
        anchor = board.AnchorOf(this);
        board.Add(this);
        offset = Goal = board.BestPlace(this, wish, isNew: true);
        if (Kind == Kinds.Speech) Hush();
        Place();
    }

    /// <summary>Changes the width while it is shown.</summary>
    public void Narrow(float width)
    {
        var rect = Object.Get<Rect>()!;
        rect.Size = Size = rect.Size with { X = width };
    }

    /// <summary>Ends its animation, after which it is invisible, because the unit has a newer label.</summary>
    public void Replace()
    {
        isReplaced = true;
        Object.Get<TweenPlayer>()!.Finish();
    }

    /// <summary>Area at a distance from the unit. It stays inside of the picture while the unit is visible.</summary>
    public Box At(Vector2 away)
    {
        var room = board!.Room;
        var place = anchor + away;
        if (anchor.X > 0 && anchor.X < room.Right)
            place = Vector2.Min(Vector2.Max(place, new(room.Left + Size.X / 2, room.Bottom)), new(room.Right - Size.X / 2, room.Top - Size.Y));
        return new(place.X - Size.X / 2, place.Y, place.X + Size.X / 2, place.Y + Size.Y);
    }

    /// <summary>Moves it with its unit. Labels that stay for long also make way for new ones.</summary>
    public void Move()
    {
        if (Unit is { Destroyed: false, ActiveInScene: true }) anchor = board!.AnchorOf(this); // Without its unit, it stays where it was.
        if (Kind >= Kinds.Speech && !isReplaced)
        {
            if (Clock.Now >= thought + Rethink) (Goal, thought) = (board!.BestPlace(this, default, isNew: false), Clock.Now);
            offset = Vector2.Lerp(offset, Goal, MathF.Min(1, Haste * Clock.RealDelta));
        }
        Place();
    }

    /// <summary>Hides speech while skill names leave no room for it.</summary>
    public void Hush()
    {
        isDrowned = board!.IsDrowned(Covers);
        var group = Object.Get<Group>()!;
        float alpha = isDrowned ? 0 : MathF.Min(1, group.Alpha + FadeSpeed * Clock.RealDelta);
        if (alpha != group.Alpha) group.Alpha = alpha;
    }

    protected override void OnHide() => Leave();

    void Place()
    {
        var box = Covers;
        Transform.Position = new(box.Center.X, box.Bottom, 0);
        if (Tail == null) return;
        float reach = TailReach, aside = anchor.X - box.Center.X, above = box.Bottom - anchor.Y;
        Tail.Offset = Tail.Offset with { X = Math.Clamp(aside, -reach, reach) };
        if (Thread != null) Thread.Size = Thread.Size with { Y = MathF.Abs(aside) <= reach + 4 ? MathF.Max(0, above - BattleLabelLayout.TailLength) : 0 };
    }

    void Leave()
    {
        if (board != null) board.Remove(this);
        (board, Unit) = (null, null);
    }
}
