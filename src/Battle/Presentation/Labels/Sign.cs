namespace Fablemarch.Battle;

/// <summary>
/// Label that follows a unit: a number, a word, speech, or the name of a skill. <see cref="BattleLabelLayout"/> chooses
/// its position.
/// </summary>
public sealed class Sign : Component
{
    /// <summary>Kinds of labels. Later ones have priority over earlier ones.</summary>
    public enum Kinds { Number, Word, Speech, Call }

    const float SearchInterval = 0.15f; // Seconds between two searches for a better position.
    const float MoveSpeed = 16; // Share of the missing distance by which the label moves per real second.
    const float FastestMove = 150; // Interface units by which the label moves per real second at most.
    const float FastestEscape = 600; // Interface units per real second, while a part of the interface covers the label.
    const float FadeSpeed = 10; // Change of the opacity per real second when a speech bubble appears or disappears.
    // Real seconds for which speech stays hidden after there was no room, so that it doesn't flicker.
    const float QuietSeconds = 0.6f;
    const float NumberSeconds = 0.35f; // Seconds after which a number gives way to the name of a skill.
    const float TailInset = 22; // Least distance of the pointer from both ends of the label, in interface units.

    BattleLabelLayout? board;
    Vector2 offset, anchor;
    double since, thought;
    bool isReplaced, isDrowned;
    bool isAtCard; // Whether it is shown at the card of its hero. It then stays there when the cards leave.
    Vector2 shift; // Distance from the anchor to the place where the label is drawn.
    double drowned; // Real time at which speech was last without room.

    public Kinds Kind { get; set; }

    /// <summary>Largest value of <see cref="Weight"/>.</summary>
    public const int MostWeight = 2;

    /// <summary>
    /// Importance from 0 to <see cref="MostWeight"/>. If there are too many labels, the least important ones are
    /// removed first.
    /// </summary>
    public int Weight { get; set; }

    /// <summary>Seconds for which the label can be read and needs room. 0 for as long as it is shown.</summary>
    public float Lasts { get; set; }

    /// <summary>Small pointer at the label's lower edge that points at the unit.</summary>
    public Rect? Tail { get; set; }

    /// <summary>
    /// Line from the pointer to the unit, shown if the label is far above the unit and no speech bubble of the unit is
    /// in between.
    /// </summary>
    public Rect? Thread { get; set; }

    public SceneObject? Unit { get; private set; }

    public Vector2 Size { get; private set; }

    /// <summary>Largest distance of the pointer from the middle of the label.</summary>
    public float TailReach => MathF.Max(0, Size.X / 2 - TailInset);

    /// <summary>Position to which the label is moving, relative to its preferred one.</summary>
    public Vector2 Goal { get; private set; }

    /// <summary>Screen area that the label covers now.</summary>
    public Box Covers => At(offset);

    /// <summary>Whether the label can be read now: it is visible, and its time isn't over.</summary>
    public bool IsRead => board != null && !isReplaced && !isDrowned && (Lasts <= 0 || Clock.Now < since + Lasts);

    /// <summary>Seconds for which the label has been shown.</summary>
    internal double Age => Clock.Now - since;

    /// <summary>Shows the label at a unit and lets it follow the unit until the label is hidden.</summary>
    /// <param name="wish">Wanted distance from the usual place.</param>
    public void Follow(SceneObject unit, Vector2 wish = default)
    {
        Leave();
        board = BattleContext.Field.Object.Get<BattleLabelLayout>()!;
        Unit = unit;
        Size = Object.Get<Rect>()!.Size;
        since = Clock.Now;
        thought = Clock.Now;
        isReplaced = false;
        anchor = board.AnchorOf(this);
        isAtCard = BattleLabelLayout.IsAtCard(this);
        board.Add(this);
        offset = Goal = board.BestPlace(this, wish, isNew: true);
        shift = FindShift();
        drowned = double.MinValue;
        isDrowned = false;
        if (Kind == Kinds.Speech)
        {
            Hush();
            if (isDrowned) Object.Get<Group>()!.Alpha = 0;
        }
        Place();
    }

    /// <summary>
    /// Makes the label invisible before its time is over. The name of a skill fades out, numbers and words disappear at
    /// once. A speech bubble stays until its text is over.
    /// </summary>
    public void Replace()
    {
        if (isReplaced || Object.Get<TweenPlayer>() is not { } player) return;
        bool canFade = IsRead && Age > 0 && player.LengthOf("off") > 0;
        isReplaced = true;
        if (canFade) player.Play("off");
        else player.Finish();
    }

    /// <summary>
    /// Returns the area that the label would cover at this distance from its preferred position. Keeps the area on the
    /// screen while the unit is visible.
    /// </summary>
    public Box At(Vector2 away)
    {
        var room = board!.Room;
        var place = anchor + away;
        if (anchor.X > 0 && anchor.X < room.Right)
        {
            var least = new Vector2(room.Left + Size.X / 2, room.Bottom);
            var most = new Vector2(room.Right - Size.X / 2, room.Top - Size.Y);
            place = Vector2.Min(Vector2.Max(place, least), most);
        }
        return new(place.X - Size.X / 2, place.Y, place.X + Size.X / 2, place.Y + Size.Y);
    }

    /// <summary>
    /// Moves the label with its unit, and away from the interface that covers it, from faces, and from labels with
    /// priority. A number that such a label still covers disappears as soon as the player has had time to read it.
    /// </summary>
    public void Move()
    {
        // Without its unit, it stays where it was.
        if (Unit is { Destroyed: false, ActiveInScene: true } && BattleLabelLayout.IsAtCard(this) == isAtCard)
            anchor = board!.AnchorOf(this);
        bool isCovered = !isReplaced && board!.IsUnderInterface(Covers);
        if (!isReplaced)
        {
            // A number that fades out after its time stays where it is.
            if (isCovered || Clock.Now >= thought + SearchInterval && (Kind != Kinds.Number || IsRead))
                (Goal, thought) = (board!.BestPlace(this, default, isNew: false), Clock.Now);
            offset = Glide(offset, Goal, isCovered || Kind == Kinds.Number ? FastestEscape : FastestMove);
            if (Kind == Kinds.Number && Age >= NumberSeconds && board!.IsUnderName(this)) Replace();
        }
        // A label that suddenly has to stay on the screen glides there.
        shift = Kind != Kinds.Number
            ? Vector2.Lerp(shift, FindShift(), MathF.Min(1, MoveSpeed * Clock.RealDelta))
            : FindShift();
        Place();
    }

    /// <summary>Returns the next place on the way of a label that the player can follow with the eyes.</summary>
    static Vector2 Glide(Vector2 from, Vector2 to, float fastest)
    {
        float time = Loop.Current.Clock.RealDelta, distance = Vector2.Distance(from, to);
        float step = MathF.Min(distance * MathF.Min(1, MoveSpeed * time), fastest * time);
        return distance > 0 ? from + (to - from) * (step / distance) : to;
    }

    /// <summary>
    /// Hides speech while there is no room for it. Only that of a story's actor returns then: in a fight, bubbles would
    /// flash between the names of skills.
    /// </summary>
    public void Hush()
    {
        bool isOver = isDrowned && Unit.OrNull()?.Get<StageUnitStatus>() != null;
        if (board!.IsDrowned(this, isDrowned)) drowned = Clock.RealNow;
        isDrowned = isOver || Clock.RealNow < drowned + QuietSeconds;
        var group = Object.Get<Group>()!;
        float step = FadeSpeed * Clock.RealDelta, alpha = Math.Clamp(group.Alpha + (isDrowned ? -step : step), 0, 1);
        if (alpha != group.Alpha) group.Alpha = alpha;
    }

    protected override void OnHide() => Leave();

    Vector2 FindShift()
    {
        var box = Covers;
        return new Vector2(box.Center.X, box.Bottom) - anchor;
    }

    void Place()
    {
        Transform.Position = new(anchor + shift, 0);
        if (Tail == null) return;
        float reach = TailReach, aside = -shift.X, above = shift.Y;
        Tail.Offset = Tail.Offset with { X = Math.Clamp(aside, -reach, reach) };
        if (Thread == null) return;
        // A line that is shown already stays a little longer, so that it doesn't flicker.
        bool isInReach = MathF.Abs(aside) <= reach + (Thread.Size.Y > 0 ? 14 : 4);
        bool isFree = Kind != Kinds.Call || Unit.OrNull() is not { } unit || !board!.IsSpeaking(unit);
        float length = isInReach && isFree ? MathF.Max(0, above - BattleLabelLayout.TailLength) : 0;
        Thread.Size = Thread.Size with { Y = length };
    }

    void Leave()
    {
        if (board != null) board.Remove(this);
        (board, Unit) = (null, null);
    }
}
