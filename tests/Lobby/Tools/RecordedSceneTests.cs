namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Compares the scenes for developers with recordings, to find a wrong number, text, colour or picture. The files in
/// the folder "Scenes" contain the recordings. A line such as <c>result of=league at=4</c> opens a scene in a new game,
/// as <c>./play --scene result --set of=league --at 4</c> does. The lines below it list how the screen then differs
/// from that of the most similar scene above. <see cref="Recording"/> tells how to record them again.
/// </summary>
[InTimeZone("UTC")]
public sealed class RecordedSceneTests : OnlineBed
{
    /// <summary>After this many scenes with a difference the test ends.</summary>
    const int MaxWrong = 3;

    readonly ScreenHistory screens = new();

    [TestCase("results")]
    [TestCase("events")]
    [TestCase("lobby")]
    [TestCase("heroes")]
    [TestCase("battles")]
    [TestCase("accounts")]
    public void Each_scene_shows_what_is_recorded(string name) => Check(name);

    /// <summary>The server offers new pages, so that the game asks whether to download them.</summary>
    [Test]
    public async Task Each_screen_before_the_lobby_shows_what_is_recorded()
    {
        ContentPackTests.List([ContentPackTests.Pack("far", ("pictures/bar/new.png", ContentPackTests.Picture))]);
        // The title screen shows this date.
        File.SetLastWriteTimeUtc(Path.Combine(ContentPackTests.Shelf, "AssetBundles"), Today);
        await StartServer(null, content: ContentPackTests.Shelf);
        Check("gate");
    }

    void Check(string name)
    {
        screens.Clear();
        var recording = new Recording($"Scenes/{name}.txt");
        recording.Check(
            recording.Steps.Zip(recording.Effects, (step, effect) => Open(step, effect).Select(line => $"    {line}")),
            MaxWrong);
    }

    List<string> Open(string step, IReadOnlyList<string> recorded)
    {
        Start();
        ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
        var settings = new Settings();
        string[] words = step.Split(' ');
        foreach (string option in words[1..]) settings.Add(option);
        var scene = Gallery.Start(Loop, settings).Open(words[0]);
        SecondsOnline(settings.Number("at", scene.Moment));
        Assert.That(Faults, Is.Empty, step);
        return [.. screens.Describe(step, new(Loop), recorded)];
    }
}
