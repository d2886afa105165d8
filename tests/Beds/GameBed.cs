using System.Reflection;

namespace Fablemarch.Tests;

/// <summary>
/// Starts the game without a window for each test. A logged fault makes the test fail unless it clears
/// <see cref="Faults"/>.
/// </summary>
public abstract class GameBed
{
    protected const float FrameTime = 1 / 30f;

    /// <summary>A Wednesday on which no league season, week or month begins or ends.</summary>
    internal static readonly DateTime Today = new(2026, 5, 6, 10, 0, 0, DateTimeKind.Utc);

    static readonly CachedFiles content = new();

    /// <summary>Folders for player data. A test may start several games.</summary>
    readonly List<string> folders = [];

    protected Loop Loop { get; private set; } = null!;
    protected Interface Ui { get; private set; } = null!;
    protected Gallery Gallery { get; private set; } = null!;
    protected List<LogLine> Faults { get; } = [];

    [SetUp]
    public void Start()
    {
        // Never use the folder of the real player.
        folders.Add(Path.Combine(Path.GetTempPath(), $"fablemarch-{Guid.NewGuid():N}"));
        Start(folders[^1], Today);
    }

    /// <summary>
    /// Closes the game and starts it again on the same device. Everything that the player has chosen must be saved by
    /// then.
    /// </summary>
    protected void StartAgain()
    {
        CheckSettingsAreSaved();
        CheckRecordsAreSaved();
        string device = Loop.Device.Id;
        Start(FileInOutput.Folder, Loop.Clock.Utc);
        Loop.Device.Id = device;
    }

    /// <summary>Checks that the settings file contains everything that the player has chosen.</summary>
    protected static void CheckSettingsAreSaved()
    {
        string file = Path.Combine(FileInOutput.Folder, "SettingData.json");
        if (File.Exists(file))
            Assert.That(SettingManager.Instance.Decryption(File.ReadAllText(file)),
                Is.EqualTo(LocalJson.Write(SettingManager.Instance.settingData)), "the settings file lacks a change");
    }

    /// <summary>Checks that the files of <see cref="RecordManager"/> contain all marks that the player sees.</summary>
    protected void CheckRecordsAreSaved()
    {
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.NonPublic;
        if (Loop.Scenes.Get<RecordManager>() is not { } records) return;
        foreach (var field in typeof(RecordManager).GetFields(Own))
        {
            if (field.GetValue(records) is not RecordData { path: not "" } store) continue;
            var saved = (RecordData)Activator.CreateInstance(store.GetType(), store.path)!;
            BackedUpTextFile.Read(store.path, saved.dataLoading);
            Assert.That(TextOf(saved), Is.EqualTo(TextOf(store)), $"the file for {store.kind} lacks a change");
        }

        static string TextOf(RecordData store)
        {
            // The files may still mark equipment that the player has used up.
            foreach (var kind in Enum.GetValues<RecordManager.Kind>())
                store.GetType().GetMethod("Clean", Own)?.Invoke(store, [kind]);
            return (string)store.GetType().GetMethod("Text", Own)!.Invoke(store, [])!;
        }
    }

    /// <summary>
    /// Closes the window in the middle of whatever happens, and starts the game again on this device.
    /// </summary>
    protected void CloseAndStartAgain()
    {
        string device = Loop.Device.Id;
        Loop.Quit();
        Loop.Advance(FrameTime);
        Start(FileInOutput.Folder, Loop.Clock.Utc);
        Loop.Device.Id = device;
    }

    void Start(string folder, DateTime now)
    {
        Faults.Clear();
        Loop = Boot.Start(new Settings(), content, folder);
        Loop.Clock.Utc = now;
        Assert.That(FileInOutput.Folder, Is.EqualTo(folder),
            "the folder must be the one that is deleted after the test");
        Ui = Interface.Get(Loop);
        Gallery = Gallery.Start(Loop, new Settings());
        Loop.Log.Written += line => { if (line.Kind >= LogKind.Error) Faults.Add(line); };
    }

    [TearDown]
    public void NoFaults()
    {
        foreach (string folder in folders.Where(Directory.Exists)) Directory.Delete(folder, recursive: true);
        folders.Clear();
        Assert.That(Faults, Is.Empty);
    }

    protected void Seconds(float seconds)
    {
        for (int i = 0; i < seconds / FrameTime; i++) Frame();
    }

    protected virtual void Frame()
    {
        Loop.Advance(FrameTime);
        if (Loop.View.IsCovered) Loop.Advance(0); // As a window does behind a loading screen.
        Draw();
        Loop.View.PictureCount++;
    }

    /// <summary>Draws everything as a window would do.</summary>
    protected void Draw()
    {
        Ui.Draw();
        foreach (var camera in Loop.View.Cameras) (camera.Picture as StillPicture)?.Finish();
    }

    /// <summary>Number of bytes that the game allocates in some seconds of game time.</summary>
    protected long MeasureGarbage(float seconds)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        Seconds(seconds);
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
