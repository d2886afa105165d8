using System.Reflection;
using System.Security.Cryptography;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Makes an engine ready for the game: its content, its interface and everything that templates may name.</summary>
public static class Boot
{
    /// <summary>The game's own assemblies, the lower first: what is found by itself is looked for in each.</summary>
    public static IReadOnlyList<Assembly> Floors { get; } = [typeof(GameStartup).Assembly, typeof(GameMaster).Assembly, typeof(Boot).Assembly];

    /// <param name="files">The game's content; that beside the program when none is given.</param>
    /// <param name="folder">Where the game keeps its own files; the player's when none is given.</param>
    public static Loop Start(Settings settings, IFiles? files = null, string? folder = null)
    {
        try
        {
            return Start(settings, files, folder, withPacks: true);
        }
        catch (Exception fault) when (PackFolder.Names.Count > 0)
        {
            var loop = Start(settings, files, folder, withPacks: false);
            loop.Post(() => Packs.Of(loop).Reject(fault.Message)); // By then somebody hears of it.
            return loop;
        }
    }

    static Loop Start(Settings settings, IFiles? files, string? folder, bool withPacks)
    {
        SetOptions(folder);
        GameStartup.Begin(LobbyStartup.Begin);
        var loop = new Loop((ulong)settings.Number("seed", 1));
        var packs = loop.Scenes.Persistent.Add<Packs>();
        packs.Own = files ?? Content();
        loop.Assets.Files = new LayeredFiles(packs, packs.Own);
        if (withPacks) packs.OpenAll();
        loop.Device.Id = IdOf(settings);
        foreach (var floor in Floors) loop.Templates.RegisterComponents(floor);
        TableAssets.Teach(loop.Assets);
        MapAssets.Teach(loop.Assets);
        UnitTemplates.Teach(loop);
        SoundNames.Teach(loop);
        loop.Layers.Add("spotlight"); // Whoever stands out while the world behind is greyed.
        loop.Layers.Add("portrait"); // Figures that are only seen in panels.
        foreach (string layer in Enum.GetNames<EffectLayerManager.LAYER>()) loop.Layers.Add(layer);

        var ui = loop.Scenes.Persistent.Add<Interface>();
        packs.ListLook();
        Portraits.Teach(loop);
        ButtonEffector.Listen(ui);

        var interfaceLanguage = loop.Scenes.Persistent.Add<InterfaceLanguage>();
        string language = settings.Said("language");
        interfaceLanguage.IsForced = language != "";
        interfaceLanguage.SetLanguage(Texts.Languages.Contains(language) ? language : "en"); // Whatever somebody wrote into his settings, the game starts.
        foreach (string flaw in settings.Errors) loop.Log.Warn(flaw);
        if (packs.AreOpen) PackRollback.Begin(loop);
        return loop;
    }

    /// <summary>Sets the static state that a restart keeps. Scenes set what else they are told.</summary>
    static void SetOptions(string? folder)
    {
        var none = new Settings();
        FileInOutput.Folder = folder ?? FileInOutput.PlayerFolder;
        ContentManager.SET_GAME_SERVER_URL("");
        SettingManager.Key = "";
        Login.otp = null;
        PlatformService.ReadOptions(none);
        LogInHandler.ReadOptions(none);
    }

    /// <summary>The game's own number for this machine, drawn at the first start and then kept.</summary>
    static string IdOf(Settings settings)
    {
        if (settings.Text("device") == "") settings.Save("device", RandomNumberGenerator.GetHexString(32, lowercase: true));
        return settings.Text("device");
    }

    /// <summary>What was built from the world's sources, and what the game loads as it was written.</summary>
    public static LayeredFiles Content()
    {
        string folder = FolderFiles.Find("content");
        return new(new FolderFiles(Path.Combine(folder, "built")), new FolderFiles(folder));
    }
}
