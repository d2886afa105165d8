using System.Globalization;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>Reads the screen: what a player sees there and can press.</summary>
sealed partial class ScreenReader(Loop loop)
{
    /// <summary>
    /// Height of the line above the lower edge of a dark button. A text that touches it looks cut off.
    /// </summary>
    const float ButtonLine = 15;

    readonly List<Component> touches = [];
    readonly List<Label> labels = [];
    readonly List<Image> images = [];
    readonly List<Visual> drawn = [];

    Interface Ui => Interface.Get(loop);

    /// <summary>All controls that nothing covers.</summary>
    public List<Control> Controls()
    {
        Ui.LayOutNow();
        Collect(touches);
        Collect(images);
        var marked =
            images.Where(image => image.Sprite is { Name: "icons/mark/new" or "icons/mark/dot" } && IsSeen(image))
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

    /// <summary>The control with this name or end of its path, or null if none can be pressed.</summary>
    public Control? Find(string path) =>
        Controls().FindLast(control => $"/{control}".EndsWith($"/{path}", StringComparison.Ordinal));

    /// <summary>The number in a label, or 0 if the label isn't visible.</summary>
    public int Number(string path) =>
        int.TryParse(Read(path)?.DisplayedText, NumberStyles.AllowThousands, CultureInfo.InvariantCulture,
            out int number)
            ? number
            : 0;

    /// <summary>The text of a label with its colour tags, or an empty string if the label isn't visible.</summary>
    public string Text(string path) => Read(path)?.Text ?? "";

    /// <summary>All visible texts and controls, to find out whether the screen has changed.</summary>
    public string Read() =>
        string.Join('\n', Texts().Concat(Controls().Select(control => $"{control.Place} {control.IsUsable}")));

    public IEnumerable<string> Texts()
    {
        Collect(labels);
        return labels.Where(IsSeen).Select(label => label.DisplayedText);
    }

    /// <summary>Faults that a player sees: buttons without a function, texts that don't fit, and text keys.</summary>
    public IEnumerable<string> Faults()
    {
        foreach (var control in Controls())
            if (control.IsDead) yield return $"nothing happens at {control}";
        Collect(labels);
        foreach (var label in labels)
        {
            // A text field moves a long text, and shows whatever the player has written.
            if (label.DisplayedText == "" || !IsSeen(label) || label.Object.GetAbove<TextInput>() != null) continue;
            if (label.RunsOver) yield return $"runs over: {Control.PathOf(label.Object)} \"{label.DisplayedText}\"";
            if (Key().IsMatch(label.DisplayedText))
                yield return $"is no text: {Control.PathOf(label.Object)} \"{label.DisplayedText}\"";
        }
    }

    /// <summary>
    /// Texts that are hard to read: smaller than the given height, in pixels of a window 1280 wide, or overlapping
    /// another text.
    /// </summary>
    public IEnumerable<string> FindUnreadableTexts(float least)
    {
        Ui.LayOutNow();
        Collect(drawn);
        List<(Label Label, int Place, List<Box> Lines)> seen = [];
        for (int i = 0; i < drawn.Count; i++)
        {
            if (drawn[i] is not Label label || !label.DisplayedText.Any(char.IsLetterOrDigit) || !IsSeen(label))
                continue;
            float scale = label.Rect.ScreenBox().Height / label.Rect.Size.Y, size = label.Fitted * scale;
            var lines = Lines(label, scale, size);
            lines.RemoveAll(line => IsCovered(i, drawn.Count, line.Center));
            if (lines.Count == 0) continue;
            seen.Add((label, i, lines));
            if (label.RunsOver) yield return $"runs over: {Control.PathOf(label.Object)} \"{label.DisplayedText}\"";
            if (label.Object.Parent!.Get<Image>() is { Sprite.Name: "button/quiet" } button
                && lines[^1].Bottom < button.Rect.ScreenBox().Bottom + ButtonLine * scale)
            {
                yield return $"lies on the line of its button: {Control.PathOf(label.Object)} \"{label.DisplayedText}\"";
            }
            if (size * 1280 / Ui.Size.X < least - 0.05f)
                yield return string.Create(CultureInfo.InvariantCulture,
                    $"{size:0.0} high: {Control.PathOf(label.Object)} \"{label.DisplayedText}\"");
        }
        for (int i = 0; i < seen.Count; i++)
            for (int k = 0; k < i; k++)
                if (seen[i].Lines.Exists(here =>
                    seen[k].Lines.Exists(there =>
                        here.Cut(there) is { Width: > 2, Height: > 2 } both
                        && !IsCovered(seen[k].Place, seen[i].Place, both.Center))))
                {
                    yield return $"lies on \"{seen[k].Label.DisplayedText}\": {Control.PathOf(seen[i].Label.Object)} \"{seen[i].Label.DisplayedText}\"";
                }
    }

    /// <summary>
    /// The boxes of the text's lines on the screen, without line spacing and without what a list clips.
    /// </summary>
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
               let seen = new Box(screen.Left + (line.Left - local.Left) * scale, middle - size * 0.35f,
                   screen.Left + (line.Right - local.Left) * scale, middle + size * 0.35f).Cut(open)
               where !seen.Empty
               select seen,
        ];
    }

    /// <summary>Whether an opaque image between these two positions of the drawing order covers the point.</summary>
    bool IsCovered(int lower, int upper, Vector2 point)
    {
        for (int i = lower + 1; i < upper; i++)
            if (drawn[i] is Image { Sprite: not null, Color.A: > 240 } image && image.Rect.ScreenBox().Contains(point)
                && IsSeen(image))
            {
                return true;
            }
        return false;
    }

    /// <summary>The centre of a list that can be scrolled further, or null.</summary>
    public Vector2? FindScrollableList()
    {
        // A new list each time: a kept one would hold references to destroyed objects.
        var lists = new List<ScrollArea>();
        Collect(lists);
        return lists.Where(list =>
            (list.Down && list.Reach.Y > list.Offset.Y + 1) || (list.Across && list.Reach.X > list.Offset.X + 1))
            .Select(list => (Vector2?)list.Rect.ScreenBox().Center)
            .FirstOrDefault(at => Ui.LaidOutAt(at!.Value)?.GetAbove<ScrollArea>() != null);
    }

    Label? Read(string path)
    {
        Collect(labels);
        return labels.Find(label =>
            $"/{Control.PathOf(label.Object)}".EndsWith($"/{path}", StringComparison.Ordinal) && IsSeen(label));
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
