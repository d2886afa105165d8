using System.Reflection;
using System.Security.Cryptography;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Starts the engine and registers the game's content, interface and component classes.</summary>
public static class Boot
{
    /// <summary>
    /// The game's assemblies, from the lowest layer to the highest. Their component classes are registered at the
    /// start.
    /// </summary>
    public static IReadOnlyList<Assembly> Floors { get; } = [typeof(GameStartup).Assembly, typeof(GameMaster).Assembly,
        typeof(Boot).Assembly];

    /// <summary>
    /// Starts the game without a window, and returns its engine. If a content pack is broken, the game starts without
    /// packs.
    /// </summary>
    /// <param name="files">The game's content. Null for the content folder beside the program.</param>
    /// <param name="folder">Folder for the files of the player. Null for the default folder.</param>
    public static Loop Start(Settings settings, IFiles? files = null, string? folder = null)
    {
        try
        {
            return Start(settings, files, folder, withPacks: true);
        }
        catch (Exception fault) when (PackFolder.Names.Count > 0)
        {
            var loop = Start(settings, files, folder, withPacks: false);
            loop.Post(() => Packs.Of(loop).Reject(fault.Message)); // Later, because nobody listens to the log yet.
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
        if (withPacks && PackFolder.IsTrialBroken)
            throw new InvalidDataException("the last start with them didn't reach the lobby");
        if (withPacks) packs.OpenAll();
        (loop.Device.Id, loop.Device.EarlierId) = (IdOf(settings), settings.Text("device"));
        foreach (var floor in Floors) loop.Templates.RegisterComponents(floor);
        TableAssets.RegisterLoader(loop.Assets);
        MapAssets.RegisterLoaders(loop.Assets);
        UnitTemplates.RegisterLoader(loop);
        SoundNames.RegisterLoader(loop);
        loop.Layers.Add("spotlight"); // Figures that keep their colour while the rest of the scene is grey.
        loop.Layers.Add("portrait"); // Figures that are visible only in panels.
        foreach (string layer in Enum.GetNames<EffectLayerManager.LAYER>()) loop.Layers.Add(layer);

        var ui = loop.Scenes.Persistent.Add<Interface>();
        packs.ListLook();
        Portraits.Teach(loop);
        ButtonEffector.Listen(ui);

        var interfaceLanguage = loop.Scenes.Persistent.Add<InterfaceLanguage>();
        string language = settings.Said("language");
        interfaceLanguage.IsForced = language != "";
        // A wrong language in the settings must not prevent the start.
        interfaceLanguage.SetLanguage(Texts.Languages.Contains(language) ? language : "en");
        foreach (string flaw in settings.Errors) loop.Log.Warn(flaw);
        if (packs.AreOpen) PackRollback.Begin(loop);
        return loop;
    }

    /// <summary>
    /// Sets the folder for the player's files, and resets static options that would otherwise survive a restart of the
    /// game.
    /// </summary>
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

    /// <summary>Secret number of this device. It is created at the first start and then stored.</summary>
    static string IdOf(Settings settings)
    {
        if (settings.Text("secret") == "")
            settings.Save("secret", RandomNumberGenerator.GetHexString(64, lowercase: true));
        return settings.Text("secret");
    }

    /// <summary>
    /// Opens the game's content folder, which contains files made by the build and files that need no build.
    /// </summary>
    public static LayeredFiles Content()
    {
        string folder = FolderFiles.Find("content");
        return new(new FolderFiles(Path.Combine(folder, "built")), new FolderFiles(folder));
    }
}
