using System.Globalization;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>What somebody sees who looks at the screen, and what his finger could press there.</summary>
sealed partial class Eye(Loop loop)
{
    readonly List<Component> touches = [];
    readonly List<Label> labels = [];
    readonly List<Image> images = [];
    readonly List<ScrollArea> lists = [];

    Interface Ui => Interface.Of(loop);

    /// <summary>All that lies open under a finger.</summary>
    public List<Control> Controls()
    {
        Ui.Arrange();
        Collect(touches);
        Collect(images);
        var marked = images.Where(image => image.Sprite is { Name: "icons/mark/new" or "icons/mark/dot" } && IsSeen(image)).Select(image => image.Object.GetAbove<ITap>()).ToHashSet();
        return
        [
            .. from touch in touches
               where touch is ITap && touch is not TouchArea && touch.Enabled && touch.Object.Get<Rect>() != null
               let control = new Control(touch, marked.Contains(touch as ITap))
               let under = Ui.LaidOutAt(control.At)
               where under != null && under.IsBelow(control.Object)
               select control,
        ];
    }

    /// <summary>What has that name or end of a path, where a finger could press it.</summary>
    public Control? Find(string path) => Controls().FindLast(control => $"/{control}".EndsWith($"/{path}", StringComparison.Ordinal));

    /// <summary>What a label counts, or 0 where none is seen.</summary>
    public int Number(string path) => int.TryParse(Read(path)?.Shows, NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out int number) ? number : 0;

    /// <summary>What a label says, with its colours; nothing where none is seen.</summary>
    public string Text(string path) => Read(path)?.Text ?? "";

    /// <summary>All that can be read, to tell whether something has changed.</summary>
    public string Read()
    {
        Collect(labels);
        return string.Join('\n', labels.Where(IsSeen).Select(label => label.Shows).Concat(Controls().Select(control => $"{control.Place} {control.IsUsable}")));
    }

    /// <summary>What is wrong with what he sees.</summary>
    public IEnumerable<string> Faults()
    {
        foreach (var control in Controls())
            if (control.IsDead) yield return $"nothing happens at {control}";
        Collect(labels);
        foreach (var label in labels)
        {
            if (label.Shows == "" || !IsSeen(label)) continue;
            if (label.RunsOver) yield return $"runs over: {Control.PathOf(label.Object)} \"{label.Shows}\"";
            if (Key().IsMatch(label.Shows)) yield return $"is no text: {Control.PathOf(label.Object)} \"{label.Shows}\"";
        }
    }

    /// <summary>Where a list lies that has not come to its end.</summary>
    public Vector2? GoesOn()
    {
        Collect(lists);
        return lists.Where(list => (list.Down && list.Reach.Y > list.Offset.Y + 1) || (list.Across && list.Reach.X > list.Offset.X + 1)).Select(list => (Vector2?)list.Rect.ScreenBox().Center)
            .FirstOrDefault(at => Ui.LaidOutAt(at!.Value)?.GetAbove<ScrollArea>() != null);
    }

    Label? Read(string path)
    {
        Collect(labels);
        return labels.Find(label => $"/{Control.PathOf(label.Object)}".EndsWith($"/{path}", StringComparison.Ordinal) && IsSeen(label));
    }

    void Collect<T>(List<T> found) where T : class
    {
        found.Clear();
        loop.Scenes.Root.CollectBelow(found);
    }

    bool IsSeen(Visual one)
    {
        if (one.Object.Get<Rect>() is not { } rect || one.Color.A == 0) return false;
        for (var at = one.Object; at != null; at = at.Parent)
            if (at.Get<Fablemarch.Engine.Group>() is { Alpha: <= 0.05f }) return false;
        return new Box(0, 0, Ui.Size.X, Ui.Size.Y).Contains(rect.ScreenBox().Center);
    }

    [GeneratedRegex(@"\b[A-Z][A-Z0-9]*_[A-Z0-9_]+\b|\{\d\}")]
    private static partial Regex Key();
}
