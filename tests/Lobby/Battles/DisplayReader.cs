using System.Globalization;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Lists what a player sees and hears of a battle: texts, pictures, units, effects, ranges of skills, the camera,
/// looped sounds, and controls that a touch reaches. <see cref="DescribeChanges"/> tells what has appeared, changed or
/// disappeared, without what follows from the strength of the units. <see cref="DescribeFights"/> tells which things
/// the fights have shown, without numbers. Positions are left out, because they change all the time.
/// </summary>
sealed partial class DisplayReader(Loop loop)
{
    /// <summary>Opacity and alpha below which nothing can be seen.</summary>
    const float LeastOpacity = 0.05f;
    const byte LeastAlpha = 10;

    /// <summary>Number of names in the path of a panel. Changes of all that is below stand in one line.</summary>
    const int PanelDepth = 3;

    /// <summary>Name of the objects that hold the digits of a number.</summary>
    const string Digits = "Digits";

    /// <summary>Objects that only hold others. Paths leave them out.</summary>
    static readonly string[] holders =
        ["BattleManager/", "Field/map/", "Field/", "UpDownObject/", "BattleUI/", "HeroHPCanvas/",
            "Manager/ChainAttackCinemaPlay/", "Slip/Paper/", "Text/Size/"];

    /// <summary>Names in the paths of interface objects that show the course of a fight, or something random.</summary>
    static readonly string[] changing =
    [
        "DamageHeal", "HPGauge", "SkillImage", "BuffText", "Bubble", "StageUI/", // On the battlefield.
        // On the cards and in the title.
        "HPBar", "HpText", "SkillPanel", "Info/Buff", "Info/Debuff", "Danger", "Clock", "Boss/Slide/", "Giant/Parts",
        // On the result page and the loading screen.
        "Units/", "Won/", "Things/Point/Text", "/Damage", "Ranking/", "Title/Time", "tipDescription",
    ];

    /// <summary>Objects with one of many texts, chosen at random.</summary>
    static readonly string[] random = ["Bubble", "tipDescription", "Tip"];

    readonly ScreenReader screen = new(loop);
    readonly Dictionary<Color, string> colors = ReadPalette(loop);

    /// <summary>The most recent value of everything that was visible in one of the battles.</summary>
    readonly Dictionary<Part, string> known = [];

    /// <summary>Things that were visible during the fights, without numbers.</summary>
    readonly SortedSet<string> fights = new(StringComparer.Ordinal);

    Dictionary<Part, string> told = [], now = [], passing = [];

    /// <summary>Something visible: the panel or unit to which it belongs, and its path below.</summary>
    /// <param name="IsFight">Whether the strength of the units decides when it appears and what it shows.</param>
    readonly record struct Part(string Panel, string Name, bool IsFight = false)
    {
        public override string ToString() => Name == "" ? Panel : $"{Panel}/{Name}";
    }

    Interface Ui => Interface.Get(loop);

    /// <summary>Whether the lobby is open. Only the name of its screen is read.</summary>
    static bool IsLobby => UIViewManager.IsOpen;

    static Dictionary<Color, string> ReadPalette(Loop loop)
    {
        var colors = new Dictionary<Color, string> { [Color.White] = "" };
        using var lines = new StreamReader(loop.Assets.Files.Open("colours.txt")!);
        while (lines.ReadLine() is { } line)
            if (line.Split(' ') is [var name, _, ..] && Interface.Get(loop).Palette.Find(name) is { } color)
                colors.TryAdd(color, name);
        return colors;
    }

    /// <summary>
    /// Reads the display. What disappears before the next <see cref="DescribeChanges"/> isn't forgotten.
    /// </summary>
    public void Look()
    {
        now = [];
        foreach (var top in loop.Scenes.Root.Children)
            if (top != loop.Scenes.Current || !IsLobby) ReadInterface(top, []);
        if (BattleContext.IsOpen) ReadWorld();
        if (IsLobby && !UIViewManager.Instance.IsChangingView())
            now[new("lobby", "")] = $"{UIViewManager.Instance.NowView()}";
        foreach (var (part, value) in now)
            if (!part.IsFight) passing[part] = value;
            else if (BattleContext.IsOpen)
                fights.Add(
                    Number().Replace(Array.Exists(random, $"{part}".Contains) ? part.Panel : $"{part} {value}", "")
                        .Trim());
    }

    /// <summary>Everything that is visible now, with all numbers, but without random texts.</summary>
    public IEnumerable<string> DescribeAll() =>
        now.Where(one => !Array.Exists(random, $"{one.Key}".Contains)).Select(one => $"{one.Key} {one.Value}");

    /// <summary>The things that the fights have shown so far, without numbers and random texts.</summary>
    public IEnumerable<string> DescribeFights() => fights;

    /// <summary>
    /// Numbers, also those at the end of a name, by which objects of one kind are told apart. 100 % stays: it is the
    /// health of an unhurt hero.
    /// </summary>
    [GeneratedRegex(@"(?<!\d)(?!100%)\[?\d[\d,.:%]*\]?")]
    private static partial Regex Number();

    /// <summary>Whether something is visible whose path or value contains a text.</summary>
    public bool Shows(string text) =>
        now.Any(one => $"{one.Key} {one.Value}".Contains(text, StringComparison.Ordinal));

    /// <summary>
    /// Returns one line for each panel that has changed since the last call. In brackets stands what was visible only
    /// for a moment, and after a minus what has disappeared. Panels that look as they did when they were last visible
    /// are only named.
    /// </summary>
    public IEnumerable<string> DescribeChanges()
    {
        ReadControls();
        var (before, seen) = (told, passing);
        (told, passing) = (now.Where(one => !one.Key.IsFight).ToDictionary(), []);
        var lines = new OrderedDictionary<string, List<string>>();
        var again = new HashSet<string>();
        foreach (var (part, value) in told)
        {
            bool wasThere = before.TryGetValue(part, out string? old);
            if ((wasThere ? old : known.GetValueOrDefault(part)) != value)
                Add(part.Panel, $"{part.Name} {value}".Trim());
            else if (!wasThere) again.Add(part.Panel);
            known[part] = value;
        }
        foreach (var (part, value) in seen.Where(one => !told.ContainsKey(one.Key) && !before.ContainsKey(one.Key)))
            if (known.GetValueOrDefault(part) == value) again.Add($"({part.Panel})");
            else Add(part.Panel, $"({$"{part.Name} {known[part] = value}".Trim()})");
        var gone = new HashSet<string>();
        var left = told.Keys.ToLookup(part => part.Panel, part => part.Name);
        foreach (var part in before.Keys.Where(part => !told.ContainsKey(part)))
            if (left.Contains(part.Panel)) Add(part.Panel, $"-{FindTop(part, left[part.Panel])}");
            else gone.Add(part.Panel);
        foreach (var (panel, changes) in lines) yield return $"{panel}: {string.Join(", ", changes.Distinct())}";
        if (again.Count > 0) yield return $"as before: {string.Join(", ", again)}";
        if (gone.Count > 0) yield return $"gone: {string.Join(", ", gone)}";

        void Add(string panel, string what)
        {
            if (!lines.TryGetValue(panel, out var all)) lines[panel] = all = [];
            all.Add(what);
        }
    }

    /// <summary>The highest object above something that has disappeared, below which nothing is left.</summary>
    static string FindTop(Part part, IEnumerable<string> left)
    {
        for (int end = part.Name.IndexOf('/'); end > 0; end = part.Name.IndexOf('/', end + 1))
            if (!left.Any(name => name.StartsWith(part.Name[..end], StringComparison.Ordinal))) return part.Name[..end];
        return part.Name;
    }

    void ReadInterface(SceneObject at, List<string> path)
    {
        var names = new Dictionary<string, int>();
        foreach (var child in at.Children)
        {
            if (!child.Active || child.Get<Fablemarch.Engine.Group>() is { Alpha: < LeastOpacity }) continue;
            if (child.Get<Rect>() is not { } rect)
            {
                ReadInterface(child, path);
                continue;
            }
            int number = names[child.Name] = names.GetValueOrDefault(child.Name) + 1;
            path.Add(number == 1 ? child.Name : $"{child.Name}[{number}]");
            if (Read(child) is { Length: > 0 } value
                && new Box(0, 0, Ui.Size.X, Ui.Size.Y).Contains(rect.ScreenBox().Center))
            {
                now[new(Shorten(path.Take(PanelDepth)), Shorten(path.Skip(PanelDepth)),
                    Array.Exists(changing, string.Join('/', path).Contains))] = value;
            }
            if (child.Name != Digits) ReadInterface(child, path);
            path.RemoveAt(path.Count - 1);
        }
    }

    /// <summary>Reads a number whose digits are objects of their own, from left to right.</summary>
    static string ReadNumber(SceneObject at)
    {
        var digits = new List<Visual>();
        at.CollectBelow(digits);
        return string.Concat(
            digits.Select(digit => digit is Label label ? label.DisplayedText : $"{((Image)digit).Sprite}"[^1..]));
    }

    string Read(SceneObject at)
    {
        if (at.Name == Digits) return ReadNumber(at);
        var value = new List<string>();
        if (at.Get<Image>() is { Running: true, Color.A: > LeastAlpha, Sprite: { } sprite } image)
        {
            value.Add(sprite.Name);
            value.Add(NameOf(image.Color));
            if (image.Grey) value.Add("grey");
            if (image.Amount < 1) value.Add($"{MathF.Ceiling(image.Amount * 4):0}/4");
        }
        if (at.Get<Label>() is { Running: true, Color.A: > LeastAlpha } label && label.DisplayedText != "")
        {
            value.Add($"\"{label.DisplayedText.Replace("\n", "\\n", StringComparison.Ordinal)}\"{(label.Typing ? "..." : "")}");
            value.Add(NameOf(label.Color));
        }
        if (at.Get<Portrait>() is { Running: true } portrait) value.Add($"portrait of {portrait.Figure}");
        if (value.Count > 0 && at.Get<Toggle>() is { On: true }) value.Add("on");
        if (value.Count > 0 && at.Get<Button>() is { Usable: false }) value.Add("unusable");
        return string.Join(' ', value.Where(word => word != ""));
    }

    /// <summary>
    /// The name of a colour. It is empty for white, and for colours outside the palette, because those are changing.
    /// </summary>
    string NameOf(Color color) => colors.GetValueOrDefault(color with { A = byte.MaxValue }, "");

    void ReadControls()
    {
        if (IgnoreClicks.isOn) return;
        foreach (var control in screen.Controls())
            if (control.IsUsable && !(IsLobby && control.Object.IsBelow(loop.Scenes.Current)))
                now[new("can be touched", Shorten([$"{control}"]))] = "";
    }

    void ReadWorld()
    {
        foreach (var effect in loop.View.Effects)
            if (effect is not SkillRangeMarker piece) Add(effect.Object, "effects", "");
            else if (piece.Object.Parent!.Children[0] == piece.Object)
                Add(piece.Object, "effects", DescribeRange(piece.Object.Parent));
        foreach (var figure in loop.View.Figures)
            if (figure.Opacity > LeastOpacity && IsInPicture(figure))
                Add(figure.Object, "figures",
                    $"{figure.Model?.Name} {NameOf(figure.Object.Get<ClipPlayer>()?.PlayingOn(0))}".Trim());
        if (loop.View.Main.OrNull() is { } camera)
            now[new("camera", "")] = $"{camera.Object.Name} {BattleContext.Camera.cameraMode}".Replace("CAMERA_MODE_",
                "", StringComparison.Ordinal);
        if (loop.Clock.Scale != 1)
            now[new("speed", "")] = loop.Clock.Scale.ToString("0.##", CultureInfo.InvariantCulture);
        foreach (var sound in loop.Sounds.Playing)
            if (sound.Loops) now[new("sounds", sound.File)] = "";
    }

    /// <summary>The pieces of a marker for the range of a skill, with their shapes and sizes.</summary>
    static string DescribeRange(SceneObject marker)
    {
        var pieces = new List<string>();
        foreach (var piece in marker.Children)
            if (piece.Active && piece.Get<SkillRangeMarker>() is { } shape)
                pieces.Add(
                    string.Create(CultureInfo.InvariantCulture,
                        $"{shape.Shape} {piece.Transform.LocalScale.X:0.#} x {piece.Transform.LocalScale.Y:0.#}"));
        return string.Join(" + ", pieces);
    }

    /// <summary>Name and speed of what a unit does.</summary>
    static string NameOf(ClipState? clip) =>
        clip == null
            ? ""
            : clip.Speed == 1
                ? clip.Name
                : string.Create(CultureInfo.InvariantCulture, $"{clip.Name} x {clip.Speed:0.#}");

    /// <summary>Whether a camera shows the figure. This tells where the camera looks.</summary>
    bool IsInPicture(Figure figure)
    {
        foreach (var camera in loop.View.Cameras)
            if (figure.IsSeenBy(camera, Ui.Size.X / Ui.Size.Y)) return true;
        return false;
    }

    /// <summary>Adds one of several objects in the world that may have the same name.</summary>
    /// <param name="group">Panel for an object that belongs to no other.</param>
    void Add(SceneObject at, string group, string value)
    {
        string path = Shorten(PathOf(at));
        int end = path.IndexOf('/');
        var (panel, name) = end < 0 ? (group, path) : (path[..end], path[(end + 1)..]);
        var part = new Part(panel, name, IsFight: true);
        for (int number = 2; !now.TryAdd(part, value); number++) part = part with { Name = $"{name} {number}" };
    }

    static string Shorten(IEnumerable<string> names)
    {
        string path = string.Join('/', names);
        foreach (string holder in holders) path = path.Replace(holder, "", StringComparison.Ordinal);
        return path;
    }

    /// <summary>The names of an object and of those above it, below the top of the scene.</summary>
    static IEnumerable<string> PathOf(SceneObject at) =>
        at.Parent.OrNull() is { } parent && parent.Parent.OrNull()?.Parent.OrNull() != null
            ? PathOf(parent).Append(at.Name)
            : [at.Name];
}
