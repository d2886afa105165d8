using System.Reflection;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Tools;

/// <summary>Opens scenes to look at, one after the other. The back key leads to the list of all scenes.</summary>
public sealed class Gallery : Component
{
    const string List = "scenes";

    /// <summary>All scenes, sorted by name: the game itself and every <see cref="Exhibit"/> of this assembly.</summary>
    public static IReadOnlyList<Exhibit> All =>
    [
        .. from type in typeof(Gallery).Assembly.GetTypes().Append(typeof(GameStartExhibit))
           where type.IsSubclassOf(typeof(Exhibit)) && !type.IsAbstract
           let one = (Exhibit)Activator.CreateInstance(type)!
           orderby one.Name
           select one,
    ];

    /// <summary>The game's assemblies and this one.</summary>
    public static IReadOnlyList<Assembly> Floors => [.. Boot.Floors, typeof(Gallery).Assembly];

    public Settings Settings { get; private set; } = new();

    /// <summary>The scene that is open now.</summary>
    public Exhibit? Shown { get; private set; }

    /// <summary>Messages about options that had no effect: names that the scene doesn't ask for, and buttons that never came.</summary>
    public IEnumerable<string> Unheard =>
    [
        .. Settings.Unasked.Select(name => $"--set {name}: {Shown?.Name} does not ask for it"),
        .. Loop.Scenes.Persistent.Get<ScriptedTaps>()?.Waiting.Select(button => $"--set tap: {button} could not be pressed") ?? [],
    ];

    /// <summary>The gallery of an engine. Settings, if given, replace those that it had.</summary>
    public static Gallery Start(Loop loop, Settings? settings = null)
    {
        var gallery = loop.Scenes.Persistent.GetOrAdd<Gallery>();
        gallery.Settings = settings ?? gallery.Settings;
        return gallery;
    }

    public Exhibit Open(string name = List)
    {
        var wanted = All.FirstOrDefault(one => one.Name == name)
            ?? throw new ArgumentException($"There is no scene '{name}', only {string.Join(", ", All.Select(one => one.Name))}.", nameof(name));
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
        if (wanted is GameStartExhibit) ScriptedTaps.Follow(Loop, Settings); // It belongs to the game, which doesn't know this tool.
        return wanted;
    }

    protected override void OnCreate()
    {
        Loop.Templates.RegisterComponents(typeof(Gallery).Assembly);
        Interface.Get(Loop).BackPressed += GoBack;
    }

    /// <summary>As in the game, the back key first closes the newest popup, and does nothing while clicks are ignored.</summary>
    void GoBack()
    {
        if (Shown is not { IsGame: true } && !IgnoreClicks.isOn && !PopupManager.Instance.ClosePopup() && Shown?.KeepsBack() != true) Leave();
    }

    /// <summary>Opens the list when a battle without a signed-in player is left: the lobby would have nothing to show.</summary>
    void ReturnFromBattle(GameMaster.SceneType scene)
    {
        if (scene == GameMaster.SceneType.UIFLOW && HttpAgent.SESSION.Count == 0 && Shown is { IsGame: true }) Open();
    }

    /// <summary>Returns to the list of scenes. From there it ends the game.</summary>
    public void Leave()
    {
        if (Shown?.Name == List) Loop.Quit();
        else Open();
    }
}
