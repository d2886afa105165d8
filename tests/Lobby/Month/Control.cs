namespace Fablemarch.Lobby.Tests;

/// <summary>A button or other object that a player can press.</summary>
/// <param name="isMarked">Whether it has a badge for something new.</param>
sealed class Control(Component touch, bool isMarked)
{
    public SceneObject Object => touch.Object;

    public Vector2 At { get; } = touch.Object.Get<Rect>()!.ScreenBox().Center;

    public bool IsMarked => isMarked;

    public bool IsUsable => touch is not Button { Usable: false };

    /// <summary>Whether it is the highlighted button for the next step.</summary>
    public bool IsLit =>
        IsUsable && Object.Get<Image>() is { Sprite.Name: var look }
        && look.StartsWith("button/primary", StringComparison.Ordinal);

    /// <summary>Whether it looks enabled although nothing handles a press.</summary>
    public bool IsDead =>
        touch is Button { Usable: true, Calls: "", Tapped: null } && Object.GetAbove<IRepeatPress>() == null
        && !Others().Any();

    /// <summary>
    /// Path and position of the control. The position distinguishes rows of a list, which have the same path.
    /// </summary>
    public string Place => $"{this}@{At.X:0},{At.Y:0}";

    public override string ToString() => PathOf(Object);

    public static string PathOf(SceneObject at)
    {
        string path = at.Name;
        for (var up = at.Parent; up != null && up.Get<Rect>() != null; up = up.Parent) path = $"{up.Name}/{path}";
        return path;
    }

    IEnumerable<Component> Others()
    {
        var all = new List<Component>();
        Object.CollectBelow(all);
        return all.Where(one => one.Object == Object && one != touch && one is ITap or IPress or IDrag);
    }
}
