using System.Globalization;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>What somebody sees who looks at the screen, and what his finger could press there.</summary>
sealed partial class Eye(Loop loop)
{
    readonly List<Component> touches = [];
    readonly List<Label> labels = [];
    readonly List<Image> images = [];
    readonly List<Visual> drawn = [];

    Interface Ui => Interface.Get(loop);

    /// <summary>All that lies open under a finger.</summary>
    public List<Control> Controls()
    {
        Ui.LayOutNow();
        Collect(touches);
        Collect(images);
        var marked = images.Where(image => image.Sprite is { Name: "icons/mark/new" or "icons/mark/dot" } && IsSeen(image))
            .Select(image => image.Object.GetAbove<ITap>()).ToHashSet();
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

    /// <summary>Texts that one cannot read: letters under a size, in pixels of a window 1280 wide, and what lies on another text.</summary>
    public IEnumerable<string> Blurs(float least)
    {
        Ui.LayOutNow();
        Collect(drawn);
        List<(Label Label, int Place, List<Box> Lines)> seen = [];
        for (int i = 0; i < drawn.Count; i++)
        {
            if (drawn[i] is not Label label || !label.Shows.Any(char.IsLetterOrDigit) || !IsSeen(label)) continue;
            float scale = label.Rect.ScreenBox().Height / label.Rect.Size.Y, size = label.Fitted * scale;
            var lines = Lines(label, scale, size);
            lines.RemoveAll(line => IsCovered(i, drawn.Count, line.Center));
            if (lines.Count == 0) continue;
            seen.Add((label, i, lines));
            if (label.RunsOver) yield return $"runs over: {Control.PathOf(label.Object)} \"{label.Shows}\"";
            if (size * 1280 / Ui.Size.X < least - 0.05f)
                yield return string.Create(CultureInfo.InvariantCulture, $"{size:0.0} high: {Control.PathOf(label.Object)} \"{label.Shows}\"");
        }
        for (int i = 0; i < seen.Count; i++)
            for (int k = 0; k < i; k++)
                if (seen[i].Lines.Exists(here =>
                    seen[k].Lines.Exists(there =>
                        here.Cut(there) is { Width: > 2, Height: > 2 } both && !IsCovered(seen[k].Place, seen[i].Place, both.Center))))
                    yield return $"lies on \"{seen[k].Label.Shows}\": {Control.PathOf(seen[i].Label.Object)} \"{seen[i].Label.Shows}\"";
    }

    /// <summary>Where its letters stand on the screen, line by line, without the air between them and without what a list cuts off.</summary>
    static List<Box> Lines(Label label, float scale, float size)
    {
        List<Box> lines = [];
        label.Cover(0, int.MaxValue, lines);
        var (local, screen) = (label.Rect.LocalBox(), label.Rect.ScreenBox());
        var open = Box.Everything;
        for (var at = label.Object.Parent; at != null; at = at.Parent)
            if (at.Get<Mask>() != null) open = open.Cut(at.Get<Rect>()!.ScreenBox());
        return
        [
            .. from line in lines
               let middle = screen.Bottom + ((line.Top + line.Bottom) / 2 - local.Bottom) * scale
               let seen = new Box(screen.Left + (line.Left - local.Left) * scale, middle - size * 0.35f, screen.Left + (line.Right - local.Left) * scale,
                   middle + size * 0.35f).Cut(open)
               where !seen.Empty
               select seen,
        ];
    }

    /// <summary>Whether a picture that is drawn between two others hides the lower one there.</summary>
    bool IsCovered(int lower, int upper, Vector2 point)
    {
        for (int i = lower + 1; i < upper; i++)
            if (drawn[i] is Image { Sprite: not null, Color.A: > 240 } image && image.Rect.ScreenBox().Contains(point) && IsSeen(image)) return true;
        return false;
    }

    /// <summary>Where a list lies that has not come to its end.</summary>
    public Vector2? GoesOn()
    {
        var lists = new List<ScrollArea>(); // Kept, they would keep what lay in them.
        Collect(lists);
        return lists.Where(list => (list.Down && list.Reach.Y > list.Offset.Y + 1) || (list.Across && list.Reach.X > list.Offset.X + 1))
            .Select(list => (Vector2?)list.Rect.ScreenBox().Center)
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
