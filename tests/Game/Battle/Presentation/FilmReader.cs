using System.Globalization;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Tells what a battle shows and where: the place, angle and field of view of the camera; place, angle and movement of
/// the figures in its picture; place and size of the panels on the screen with the sizes of their texts; and the
/// effects and sounds that begin, with the place or volume of the first of each kind.
/// </summary>
sealed class FilmReader(Loop loop)
{
    /// <summary>Number of names in the path of a panel. All that is below is part of it.</summary>
    const int PanelDepth = 3;

    /// <summary>Opacity from which something is visible.</summary>
    const float LeastOpacity = 0.05f;

    /// <summary>Panels that move with the units or appear at random, and random voices. They are left out.</summary>
    static readonly string[] restless = ["HPGauge", "DamageHeal", "BuffText", "Bubble", "speech", "shout"];

    /// <summary>End of the name of a sound that is one of several.</summary>
    static readonly char[] variant = [.. "_0123456789"];

    readonly Dictionary<object, string> known = [];
    readonly HashSet<object> begun = [];
    readonly List<(string Name, string At)> beginnings = [];

    /// <summary>Call this in every frame, because many effects and sounds are short.</summary>
    public void NoteBeginnings()
    {
        foreach (var effect in loop.View.Effects)
            if (begun.Add(effect)) beginnings.Add((effect.GetType().Name, Line($"{effect.Transform.Position:0.0}")));
        foreach (var sound in loop.Sounds.Playing)
            if (begun.Add(sound) && !IsRestless(sound.File))
                beginnings.Add(
                    (Path.GetFileNameWithoutExtension(sound.File).TrimEnd(variant), Line($"{sound.Volume * 100:0} %")));
    }

    /// <summary>Describes what is different since the last call, and what has begun.</summary>
    public IEnumerable<string> DescribeChanges()
    {
        var now = new Dictionary<object, string>();
        var camera = loop.View.Main!;
        now[camera] = Line(
            $"{camera.Object.Name} {camera.Transform.Position:0.0} {camera.Transform.Euler.X:0} {camera.FieldOfView:0}");
        foreach (var figure in loop.View.Figures)
            if (figure.Opacity > LeastOpacity && figure.BoneAttachment == null
                && figure.IsSeenBy(camera, Interface.Get(loop).Size.X / Interface.Height))
            {
                now[figure] =
                    Line(
                        $"{figure.Model!.Name} {figure.Transform.Position:0.0} {figure.Transform.Euler.Y:0} {Describe(figure)}").TrimEnd();
            }
        var panels = new Dictionary<string, Panel>();
        ReadInterface(loop.Scenes.Root, [], panels);
        foreach (var (name, panel) in panels) now[name] = $"{name} {panel}";

        var changes = now.Where(one => known.GetValueOrDefault(one.Key) != one.Value)
            .Select(one => known[one.Key] = one.Value).ToList();
        changes.AddRange(beginnings.GroupBy(one => one.Name).OrderBy(all => all.Key, StringComparer.Ordinal)
            .Select(all => $"{all.Key} {all.First().At}{(all.Count() > 1 ? $" and {all.Count() - 1} more" : "")}"));
        beginnings.Clear();
        return changes;
    }

    static bool IsRestless(string name) => Array.Exists(restless, name.Contains);

    /// <summary>
    /// Size and opacity, if they aren't the usual ones, and the clip that plays, unless it is one of those for waiting.
    /// </summary>
    static string Describe(Figure figure)
    {
        float size = figure.Transform.Scale.Y * figure.Size / figure.Model!.Size;
        string clip = figure.Object.Get<ClipPlayer>()?.PlayingOn(0)?.Name is { } name and not ("idle" or "search")
            ? name
            : "";
        return $"{(MathF.Abs(size - 1) > 0.01f ? Line($"x {size:0.0} ") : "")}{(figure.Opacity < 0.99f ? Line($"{figure.Opacity * 100:0} % ") : "")}{clip}";
    }

    static void ReadInterface(SceneObject parent, List<string> path, Dictionary<string, Panel> panels)
    {
        foreach (var child in parent.Children)
        {
            if (!child.Active || IsRestless(child.Name) || child.Get<Group>() is { Alpha: < LeastOpacity }) continue;
            var rect = child.Get<Rect>();
            if (rect != null) path.Add(child.Name);
            float? textSize = child.Get<Label>() is { Running: true, Color.A: > 0, DisplayedText: not "" } label
                ? label.Fitted
                : null;
            if (textSize != null || child.Get<Image>() is { Running: true, Color.A: > 0 })
            {
                string name = string.Join('/', path.Take(PanelDepth));
                if (!panels.TryGetValue(name, out var panel)) panels[name] = panel = new();
                panel.Add(rect!.ScreenBox(), textSize);
            }
            ReadInterface(child, path, panels);
            if (rect != null) path.RemoveAt(path.Count - 1);
        }
    }

    static string Line(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// The place that the pictures and texts of a panel take up on the screen, and the sizes of its texts.
    /// </summary>
    sealed class Panel
    {
        readonly SortedSet<int> textSizes = [];
        Vector2 low = new(float.MaxValue), high = new(float.MinValue);

        public void Add(Box box, float? textSize)
        {
            low = Vector2.Min(low, new(box.Left, box.Bottom));
            high = Vector2.Max(high, new(box.Right, box.Top));
            if (textSize is { } size) textSizes.Add((int)MathF.Round(size));
        }

        public override string ToString() => Line($"{low:0} to {high:0} {string.Join(' ', textSizes)}").TrimEnd();
    }
}
