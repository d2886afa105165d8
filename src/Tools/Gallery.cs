using System.Reflection;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Tools;

/// <summary>
/// Browser for development scenes. It opens one scene at a time; the back key leads to the list of all scenes.
/// </summary>
public sealed class Gallery : Component
{
    const string List = "scenes";

    /// <summary>All scenes, sorted by name: the game itself and every <see cref="Exhibit"/> of this assembly.</summary>
    public static IReadOnlyList<Exhibit> All =>
    [
        .. from type in typeof(Gallery).Assembly.GetTypes().Append(typeof(GameStartExhibit))
           where type.IsSubclassOf(typeof(Exhibit)) && !type.IsAbstract
           let exhibit = (Exhibit)Activator.CreateInstance(type)!
           orderby exhibit.Name
           select exhibit,
    ];

    /// <summary>The game's assemblies and this one, in which component classes are searched for.</summary>
    public static IReadOnlyList<Assembly> Floors => [.. Boot.Floors, typeof(Gallery).Assembly];

    public Settings Settings { get; private set; } = new();

    /// <summary>The scene that is open now.</summary>
    public Exhibit? Shown { get; private set; }

    /// <summary>
    /// Warnings about options that had no effect: names that the scene doesn't read, and buttons that could not be
    /// pressed.
    /// </summary>
    public IEnumerable<string> UnreadOptions =>
    [
        .. Settings.Unasked.Select(name => $"--set {name}: {Shown?.Name} does not ask for it"),
        .. Loop.Scenes.Persistent.Get<ScriptedTaps>()?.Waiting.Select(button =>
            $"--set tap: {button} could not be pressed") ?? [],
    ];

    /// <summary>Returns the gallery of an engine. Settings, if given, replace those that the gallery had.</summary>
    public static Gallery Start(Loop loop, Settings? settings = null)
    {
        var gallery = loop.Scenes.Persistent.GetOrAdd<Gallery>();
        gallery.Settings = settings ?? gallery.Settings;
        return gallery;
    }

    public Exhibit Open(string name = List)
    {
        var wanted = All.FirstOrDefault(exhibit => exhibit.Name == name);
        if (wanted == null)
            throw new ArgumentException(
                $"There is no scene '{name}', only {string.Join(", ", All.Select(exhibit => exhibit.Name))}.",
                nameof(name));
        var before = Loop.Scenes.Current;
        Loop.Scenes.Current = new SceneObject(name, Loop.Scenes.Root);
        before.Active = false; // At once: a second click must not reach it.
        before.Destroy();
        foreach (var sound in Loop.Sounds.Playing) sound.FadeTo(0, 0.3f);
        Loop.Clock.Scale = 1;
        Shown = wanted;
        GameMaster.Instance.SceneLoaded -= ReturnFromBattle;
        GameMaster.Instance.SceneLoaded += ReturnFromBattle;
        wanted.Open(Loop, Settings);
        // The start screens don't read the option for taps.
        if (wanted is GameStartExhibit) ScriptedTaps.Follow(Loop, Settings);
        return wanted;
    }

    protected override void OnCreate()
    {
        Loop.Templates.RegisterComponents(typeof(Gallery).Assembly);
        Interface.Get(Loop).BackPressed += GoBack;
    }

    /// <summary>
    /// Handles the back key as in the game: closes the newest popup, or else the scene. Does nothing while clicks are
    /// ignored.
    /// </summary>
    void GoBack()
    {
        if (Shown is { IsGame: false } && !IgnoreClicks.isOn && !PopupManager.Instance.ClosePopup()
            && !Shown.KeepsBack())
        {
            Leave();
        }
    }

    /// <summary>
    /// Opens the list of scenes after a battle without a signed-in player, for whom the lobby would have nothing to
    /// show.
    /// </summary>
    void ReturnFromBattle(GameMaster.SceneType scene)
    {
        if (scene == GameMaster.SceneType.UIFLOW && HttpAgent.SESSION.Count == 0 && Shown is { IsGame: true }) Open();
    }

    /// <summary>Returns to the list of scenes. If the list is already open, ends the game.</summary>
    public void Leave()
    {
        if (Shown?.Name == List) Loop.Quit();
        else Open();
    }
}
