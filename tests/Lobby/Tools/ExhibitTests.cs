/*
 * Tests how a scene is run from outside: with options, up to a result and an exit code.
 * CountExhibit is a minimal scene that starts a timer when it opens, and writes its record and
 * ends when the timer fires. The other tests give real scenes faulty options and compare the whole
 * message, and ask the game's server for an answer.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class ExhibitTests : OnlineBed
{
    [Test]
    public void Scene_ends_with_a_result_and_writes_the_requested_file()
    {
        // The folder doesn't exist yet, so writing the record has to create it.
        string file = Path.Combine(Path.GetTempPath(), $"fablemarch-{Guid.NewGuid()}", "record.txt");
        var settings = new Settings();
        settings.Add($"record={file}");
        settings.Add("stage=1-1");
        var scene = new CountExhibit();
        scene.Open(Loop, settings);
        // The timer fires at 2, so a run until 1 returns without an outcome. The next run goes on
        // from there, and the clock shows 2 at the end, not 3.
        Assert.That(scene.Run(Loop, until: 1) && scene.Outcome == null, "the scene is still running");
        Assert.That(scene.Run(Loop));
        Assert.That((scene.Outcome, scene.ExitCode), Is.EqualTo(("counted in 1-1", 3)));
        Assert.That(Loop.Clock.Now, Is.EqualTo(2).Within(0.1));
        Assert.That(File.ReadAllText(file), Is.EqualTo("1, 2"));
        Directory.Delete(Path.GetDirectoryName(file)!, recursive: true);
    }

    [TestCase("league", "foes=7,x", "it should be numbers with commas between them")]
    [TestCase("league", "foes=1,2,3,4,5,7", "it should be up to 5 heroes, or 12 numbers for each")]
    [TestCase("battle", "lineup=7,99", "there is no unit 99")]
    [TestCase("battle", "stage=16-1", "it should be like 3-2, or 3-c1 for a challenge")]
    [TestCase("event", "state=7", "it should be one of fresh, half, ripe, taken, over")]
    [TestCase("summon", "rank=7", "it should be from 1 to 6")]
    [TestCase("tutorial", "touches=x", "it should be a number")]
    public void Scene_tells_what_is_wrong_with_an_option(string scene, string option, string flaw)
    {
        // Six numbers are too many for 5 heroes and no multiple of 12, so the second case fits
        // neither form.
        var settings = new Settings();
        settings.Add(option);
        Assert.That(() => Gallery.Start(Loop, settings).Open(scene),
            Throws.TypeOf<OptionException>().With.Message.EqualTo($"--set {option}: {flaw}"));
    }

    [Test]
    public void Game_reaches_its_own_server()
    {
        using var client = new HttpClient();
        var answer = client.GetStringAsync(new Uri(ContentManager.GAME_SERVER_URL + "health"));
        // The request isn't awaited. Until waits for it, and Result can then be read without
        // blocking.
        Until(() => answer.IsCompleted, "a response");
        Assert.That((answer.Result, ContentManager.URL_GAME), Is.EqualTo(("ok", Server.Address.AbsoluteUri + "Game/")));
    }

    sealed class CountExhibit : Exhibit
    {
        public override string About => "counts to two";

        /// <summary>
        /// Far above the 2 seconds needed, so the scene ends by its own result.
        /// </summary>
        public override float? Longest => 10;

        /// <summary>
        /// Opening just starts the timer. The record is written before the scene ends, so the file
        /// is there when Run returns.
        /// </summary>
        public override void Open(Loop loop, Settings settings) => loop.Scenes.Persistent.Add<Counter>().After(2, () =>
        {
            Write(settings, "record", "1, 2");
            End($"counted in {settings.Text("stage")}", exitCode: 3);
        });
    }

    /// <summary>
    /// Has no behaviour of its own. It is the component on which the timer is started.
    /// </summary>
    sealed class Counter : Component;
}
