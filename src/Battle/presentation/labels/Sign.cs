namespace Fablemarch.Battle;

/// <summary>Something to read that goes with a unit: it keeps as near to him as it can without covering a face or
/// another sign. Its rectangle hangs on the middle of its lower edge.</summary>
public sealed class Sign : Component
{
    /// <summary>The later a kind stands here, the less it gives way. Words lie at the feet, all else over the head.</summary>
    public enum Kinds { Number, Word, Speech, Call }

    const float Rethink = 0.15f, Haste = 16, FadeSpeed = 10, TailInset = 22;

    BattleLabelLayout? board;
    Vector2 offset, anchor;
    double since, thought;
    bool isReplaced, isDrowned;

    public Kinds Kind { get; set; }

    /// <summary>Where a crowd has too much to tell, the lighter is left out: 0 for what strikes somebody else, 2 for what nobody may miss.</summary>
    public int Weight { get; set; }

    /// <summary>So many seconds it can be read, and takes room; 0 for as long as it is shown.</summary>
    public float Lasts { get; set; }

    /// <summary>Slides along the lower edge to stay over the unit.</summary>
    public Rect? Tail { get; set; }

    /// <summary>From the tail down to the unit, when it has had to rise.</summary>
    public Rect? Thread { get; set; }

    public SceneObject? Unit { get; private set; }

    public Vector2 Size { get; private set; }

    /// <summary>How far from its middle the tail can slide.</summary>
    public float TailReach => MathF.Max(0, Size.X / 2 - TailInset);

    /// <summary>Where it is going, from its unit.</summary>
    public Vector2 Goal { get; private set; }

    /// <summary>Where it lies now.</summary>
    public Box Covers => At(offset);

    /// <summary>Whether anybody can still read it.</summary>
    public bool IsRead => board != null && !isReplaced && !isDrowned && (Lasts <= 0 || Clock.Now < since + Lasts);

    /// <summary>Goes with that unit until it is hidden.</summary>
    /// <param name="wish">How far from its usual place it would like to be.</param>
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

    /// <summary>Its unit has something newer to say: its movement jumps to the end, where it has faded.</summary>
    public void Replace()
    {
        isReplaced = true;
        Object.Get<TweenPlayer>()!.Finish();
    }

    /// <summary>Where it would lie so far from its unit, but never beyond the picture while he is in it.</summary>
    public Box At(Vector2 away)
    {
        var room = board!.Room;
        var place = anchor + away;
        if (anchor.X > 0 && anchor.X < room.Right)
            place = Vector2.Min(Vector2.Max(place, new(room.Left + Size.X / 2, room.Bottom)), new(room.Right - Size.X / 2, room.Top - Size.Y));
        return new(place.X - Size.X / 2, place.Y, place.X + Size.X / 2, place.Y + Size.Y);
    }

    /// <summary>One frame on: after its unit, and out of the way of newcomers when it stays for long.</summary>
    public void Move()
    {
        if (Unit is { Destroyed: false, ActiveInScene: true }) anchor = board!.AnchorOf(this); // Else it stays where he was last seen.
        if (Kind >= Kinds.Speech && !isReplaced)
        {
            if (Clock.Now >= thought + Rethink) (Goal, thought) = (board!.BestPlace(this, default, isNew: false), Clock.Now);
            offset = Vector2.Lerp(offset, Goal, MathF.Min(1, Haste * Clock.RealDelta));
        }
        Place();
    }

    /// <summary>Talk that has found no room is silent for so long: a call matters more.</summary>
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
