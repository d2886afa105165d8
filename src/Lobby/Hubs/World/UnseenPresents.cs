namespace Fablemarch.Lobby;

/// <summary>
/// Buttons at both edges of the world map. Each is visible while a present that the player can take lies beyond its
/// edge, and scrolls the map to the nearest one.
/// </summary>
public sealed class UnseenPresents : Component
{
    /// <summary>
    /// Seconds until the map has scrolled to a present (MoveTime), and between two searches for presents
    /// (LookInterval).
    /// </summary>
    const float MoveTime = 0.5f, LookInterval = 0.2f;

    readonly List<EventStage> guides = [];
    readonly List<JpnWorldClearEventButtonManager> stages = [];

    public required ScrollArea MapScroll { get; set; }
    public required Button PresentLeft { get; set; }
    public required Button PresentRight { get; set; }

    protected override void OnCreate()
    {
        Object.CollectBelow(guides, hiddenToo: true);
        Object.CollectBelow(stages, hiddenToo: true);
        PresentLeft.Tapped = () => Start(Move(isLeft: true));
        PresentRight.Tapped = () => Start(Move(isLeft: false));
    }

    protected override void OnShow() => Every(LookInterval, Refresh, first: 0);

    void Refresh()
    {
        bool isMapFree = Object.GetAbove<WorldView>() is not { IsEffectOn: false };
        PresentLeft.Object.Active = isMapFree && FindNearest(isLeft: true) != null;
        PresentRight.Object.Active = isMapFree && FindNearest(isLeft: false) != null;
    }

    /// <summary>
    /// Returns the distance from the middle of the visible part to the nearest present beyond one of its edges. Null if
    /// there is none.
    /// </summary>
    float? FindNearest(bool isLeft)
    {
        var view = MapScroll.Rect.ScreenBox();
        List<float> distances = [.. FindPresents().Select(GetDistance).Where(IsBeyondEdge)];
        return distances.Count == 0 ? null : distances.MinBy(MathF.Abs);

        float GetDistance(SceneObject present) => present.Get<Rect>()!.ScreenBox().Center.X - view.Center.X;
        bool IsBeyondEdge(float distance) => (isLeft ? -distance : distance) > view.Width / 2;
    }

    IEnumerable<SceneObject> FindPresents()
    {
        foreach (var guide in guides)
            if (guide.HasPresent) yield return guide.Object;
        foreach (var stage in stages)
            if (stage.HasPresent) yield return stage.Object;
    }

    IEnumerator<Wait> Move(bool isLeft)
    {
        if (FindNearest(isLeft) is not { } way) yield break;
        Vector2 from = MapScroll.Offset, to = new(Math.Clamp(from.X + way, 0, MapScroll.Reach.X), 0);
        yield return Wait.Over(MoveTime, share => MapScroll.Offset = Vector2.Lerp(from, to, share), Ease.Out,
            isReal: true);
    }
}
