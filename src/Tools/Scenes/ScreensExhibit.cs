using System.Globalization;

namespace Fablemarch.Tools;

/// <summary>Development scene that shows any screen of the game, filled with sample data.</summary>
public sealed class ScreensExhibit : Exhibit
{
    const string Next = "screen", Battle = "battle";

    public override string About => "all screens in turn, filled with samples: name=square shows only that one";

    public override float Moment => 3;

    /// <summary>Names of all screens, in the order in which they are shown.</summary>
    public static IReadOnlyList<string> Names(Loop loop) =>
        [.. from file in loop.Assets.Files.In("screens") select Path.GetFileNameWithoutExtension(file)];

    public override void Open(Loop loop, Settings settings)
    {
        string name = settings.Text("name");
        if (name != "")
        {
            if (!Names(loop).Contains(name))
                throw settings.Refuse("name", $"it should be one of {string.Join(", ", Names(loop))}");
            Show(loop, settings, name);
            return;
        }
        var all = Names(loop);
        int now = (int)settings.Number(Next) % all.Count;
        Show(loop, settings, all[now]).After(settings.Number("every", 4), () =>
        {
            settings.Add(string.Create(CultureInfo.InvariantCulture, $"{Next}={now + 1}"));
            foreach (var shown in loop.Scenes.Current.Children) shown.Destroy();
            // By the next frame they are gone: two battles must not exist at the same time.
            loop.Post(() => Gallery.Start(loop, settings).Open(Name));
        });
    }

    /// <summary>
    /// Returns the name of the screen that lies below a screen which opens over another one; empty for other screens.
    /// </summary>
    static string Below(string name) => name switch
    {
        "battle_settings" or "battle_windows" or "doze" => Battle,
        "drums" => "milestone",
        "prize" => "slate",
        "season" => "green",
        _ => "",
    };

    static SampleScreen Show(Loop loop, Settings settings, string name)
    {
        LoadSampleAccount();
        string below = Below(name);
        if (below == Battle) new BattleHudExhibit().Open(loop, settings);
        else if (below != "") Copy(loop, below);
        var frame = Copy(loop, name);
        if (frame.Object.GetBelow<HeroBookView>() is { } heroes) HeroExhibit.Fill(loop, settings, heroes);
        return frame;
    }

    /// <summary>Loads the game's tables, and gives the sample player some money if he has none.</summary>
    internal static void LoadSampleAccount()
    {
        if (!UIDataManager.Instance.CheckInitSuccess()) UIDataManager.Instance.Init();
        var user = UserData.Instance;
        if (user.Gold == 0)
        {
            user.Gold = 1_284_500;
            user.Chip = 3_420;
            user.Ball = 216;
            user.BallSuper = 38;
        }
    }

    /// <summary>
    /// Creates a screen from its template, below a parent object that handles the buttons which all screens have.
    /// </summary>
    internal static SampleScreen Copy(Loop loop, string name)
    {
        var template = loop.Assets.Load<SceneObject>("screens/" + name)
            ?? throw new ArgumentException($"There is no screen '{name}'.", nameof(name));
        var frame = new SceneObject(name).Add<SampleScreen>();
        var screen = template.Copy(frame.Object);
        // In the game, popups are drawn on the canvas of their layer.
        if (screen.GetBelow<Canvas>(hiddenToo: true) == null) screen.Add<Canvas>();
        screen.Active = true; // Some templates are inactive until they are told what to show.
        return frame;
    }
}
