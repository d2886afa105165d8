using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Shows the heroes of a lineup side by side, with one in front. A swipe, an arrow or a touch on the formation selects
/// another.
/// </summary>
public sealed class LineupCarousel : Component, IDrag
{
    const float SlideSeconds = 0.3f; // Seconds in which the next hero slides to the middle.
    const float SwipeDistance = 100; // Distance from which a movement of the finger counts as a swipe.

    /// <summary>Position, size and opacity of a hero by his distance from the one in front.</summary>
    static readonly IReadOnlyList<(float X, float Y, float Size, float Alpha)> places = [(0, 0, 1, 1),
        (150, 30, 0.72f, 0.5f), (190, 34, 0.6f, 0)];

    HeroData[] heroes = [];
    int now;
    float seen;

    public required SceneObject Heroes { get; set; }
    public required Button LeftHeroButton { get; set; }
    public required Button RightHeroButton { get; set; }
    public required FormationBoard SelectFormation { get; set; }
    public required FormationBoard FormationPanel { get; set; }

    /// <summary>Called with the index of the hero who comes to the front.</summary>
    [NotCopied]
    public Action<int> Stepped { get; set; } = delegate { };

    /// <summary>Page about the hero in front.</summary>
    public BookHeroLineupPanel Page => Object.Get<BookHeroLineupPanel>()!;

    bool IsMoving => seen != now;

    public void SetData(HeroData[] lineup, int formation, int index)
    {
        heroes = lineup;
        now = index;
        seen = index;
        for (int i = 0; i < lineup.Length; i++) Heroes.Part<Portrait>($"Hero{i}").Figure = lineup[i].GetFace();
        int[] cells = FormationCode.Decode(formation);
        SelectFormation.SetData(cells, heroes);
        FormationPanel.SetData(cells, heroes);
        DeactiveFomation();
        Place();
    }

    public void OnClickHeroPrev() => Step(now - 1);

    public void OnClickHeroNext() => Step(now + 1);

    public void DeactiveFomation() => FormationPanel.Object.Active = false;

    protected override void OnCreate()
    {
        (LeftHeroButton.Tapped, RightHeroButton.Tapped) = (OnClickHeroPrev, OnClickHeroNext);
        var opener = SelectFormation.Object.Get<Button>()!;
        opener.Tapped = () => FormationPanel.Object.Active = !FormationPanel.Object.Active;
        opener.Undoes = true;
        FormationPanel.Object.GetOrAdd<Opening>();
        FormationPanel.Tapped = index =>
        {
            DeactiveFomation();
            if (index != now) Select(index);
        };
    }

    protected override void OnFrame()
    {
        if (!IsMoving) return;
        float step = Clock.RealDelta / SlideSeconds;
        seen = MathF.Abs(now - seen) <= step ? now : seen + MathF.Sign(now - seen) * step;
        Place();
    }

    bool IDrag.Wants(Vector2 way) => MathF.Abs(way.X) > MathF.Abs(way.Y);

    void IDrag.OnDrag(Pointer pointer) { }

    void IDrag.OnDragEnd(Pointer pointer)
    {
        float way = pointer.At.X - pointer.From.X;
        if (way > SwipeDistance) OnClickHeroPrev();
        else if (way < -SwipeDistance) OnClickHeroNext();
    }

    /// <summary>Selects the hero at an index, if there is one.</summary>
    void Step(int index)
    {
        if (!IsMoving && index >= 0 && index < heroes.Length) Select(index);
    }

    void Select(int index)
    {
        now = index;
        Stepped(index);
        Place();
    }

    /// <summary>
    /// Positions the pictures of the heroes. While nothing moves, a live portrait replaces the picture of the hero in
    /// front.
    /// </summary>
    void Place()
    {
        (LeftHeroButton.Object.Active, RightHeroButton.Object.Active) = (now > 0, now < heroes.Length - 1);
        Heroes.Part("Front").Active = !IsMoving;
        for (int i = 0; i < heroes.Length; i++)
        {
            float away = i - seen, distance = MathF.Min(MathF.Abs(away), places.Count - 1);
            var near = places[(int)distance];
            var far = places[Math.Min((int)distance + 1, places.Count - 1)];
            var part = distance % 1;
            var picture = Heroes.Part($"Hero{i}");
            picture.Get<Rect>()!.Offset =
                new(MathF.Sign(away) * float.Lerp(near.X, far.X, part), float.Lerp(near.Y, far.Y, part));
            float size = float.Lerp(near.Size, far.Size, part);
            picture.Transform.LocalScale = new(size, size, 1);
            picture.GetOrAdd<Group>().Alpha = !IsMoving && i == now ? 0 : float.Lerp(near.Alpha, far.Alpha, part);
        }
    }
}
