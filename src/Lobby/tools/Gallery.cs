using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Opens one scene to look at after the other. The back key leads to the list of all.</summary>
public sealed class Gallery : Component
{
    const string List = "scenes";

    /// <summary>Every scene to look at, by name.</summary>
    public static IReadOnlyList<Exhibit> All =>
    [
        .. from type in typeof(Gallery).Assembly.GetTypes()
           where type.IsSubclassOf(typeof(Exhibit)) && !type.IsAbstract
           let one = (Exhibit)Activator.CreateInstance(type)!
           orderby one.Name
           select one,
    ];

    public Settings Settings { get; private set; } = new();

    /// <summary>What is open now.</summary>
    public Exhibit? Shown { get; private set; }

    /// <summary>What this run was told in vain: a name that nobody knows, and buttons that never came.</summary>
    public IEnumerable<string> Unheard =>
    [
        .. Settings.Unasked.Select(name => $"--set {name}: {Shown?.Name} does not ask for it"),
        .. Loop.Scenes.Persistent.Get<ScriptedTaps>()?.Waiting.Select(button => $"--set tap: {button} could not be pressed") ?? [],
    ];

    /// <summary>The gallery of an engine; settings replace those that it had.</summary>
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
        return wanted;
    }

    protected override void OnCreate() => Interface.Get(Loop).BackPressed += GoBack;

    /// <summary>As in the game: first the newest popup, and nothing while a shield is up.</summary>
    void GoBack()
    {
        if (Shown is not { IsGame: true } && !IgnoreClicks.isOn && !PopupManager.Instance.ClosePopup() && Shown?.KeepsBack() != true) Leave();
    }

    /// <summary>Without a session the lobby has nothing to show: the player comes back to the list.</summary>
    void ReturnFromBattle(GameMaster.SceneType scene)
    {
        if (scene == GameMaster.SceneType.UIFLOW && HttpAgent.SESSION.Count == 0 && Shown is { IsGame: true }) Open();
    }

    /// <summary>Back to the list, and from there out of the game.</summary>
    public void Leave()
    {
        if (Shown?.Name == List) Loop.Quit();
        else Open();
    }
}
