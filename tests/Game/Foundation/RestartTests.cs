/*
 * Checks that a restart of the game removes what the previous game has created. The state is
 * listed as lines of text after a first restart, then a battle, sounds, popups, requests and
 * handlers are started, and after a second restart no new line may have appeared. The lines come
 * from static fields, the tree of scene objects and the counts of ObjectCounter.
 */
using System.Collections;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

public sealed class RestartTests : GameBed
{
    [Test]
    public void Restart_leaves_nothing_of_the_old_game()
    {
        ContentManager.SET_GAME_SERVER_URL("http://here/");
        _ = Portraits.Of(Loop); // Rendered portraits count as content.
        // The comparison starts from a restarted game, so that things which exist after each
        // restart aren't taken for remains.
        Restart();
        string[] before = [.. Left()];

        new BattleExhibit().Open(Loop, new Settings());
        Seconds(30);
        Assert.That(BattleContext.Units.getAll(true, []), Has.Count.GreaterThan(5), "the battle is running");
        _ = (UserRecord.Instance, ExceptionLogger.Instance);
        SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
        var spark = Loop.Templates.Read("<object name='Spark'><FxEffect/><FxShakeCamera/></object>");
        // The delayed destruction is still 5 seconds away when the game restarts, so it has to be
        // cancelled with the rest.
        ObjectPool.Instance.doDestroy(ObjectPool.Instance.doInstantiate(spark), 5);
        Mathfx.DATA_CRC = "changed";
        UserData.OnUpdateDataEvent += _ => Assert.Fail("a handler of the previous game was called");
        HttpAgent.NEW.Request<TestRequest>(null);
        PopupMessage.MSG_TOP_PARENT("", "A word", true, null);
        GameEnd.Show();
        Restart();
        // Only lines that are new are reported. A static field with another value counts as new,
        // since its value is part of the line.
        Assert.That(string.Join('\n', Left().Except(before)), Is.Empty);
        Assert.That(Loop.Sounds.Playing.Length, Is.Zero);
        // The address of the server was set before the first restart and has to outlast both.
        Assert.That(ContentManager.GAME_SERVER_URL, Is.EqualTo("http://here/"));
    }

    void Restart()
    {
        GameEnd.DestorySingletonAndGameStart(isLogout: false);
        Seconds(0.1f);
    }

    /// <summary>
    /// Lines are compared as a set, so a second object with a known name wouldn't stand out in the
    /// tree. The counts by type reveal it.
    /// </summary>
    IEnumerable<string> Left() => [.. Statics(), .. Objects(Loop.Scenes.Root), .. ObjectCounter.CountObjects(Loop)];

    /// <summary>
    /// Handlers and collections are described by their number, because their own text would not
    /// tell whether something was added.
    /// </summary>
    static IEnumerable<string> Statics() => from field in StaticFields.All
                                            // Each start creates new masks.
                                            where !field.Name.Contains(nameof(Mathfx.XOR), StringComparison.Ordinal)
                                            let value = field.GetValue(null)
                                            select $"{field.DeclaringType}.{field.Name} = {value switch
                                            {
                                                Delegate calls => calls.GetInvocationList().Length,
                                                ICollection items => items.Count,
                                                _ => value,
                                            }}";

    /// <summary>
    /// Lists the names of an object and all those below it, parents before children.
    /// </summary>
    static IEnumerable<string> Objects(SceneObject top) =>
        top.Children.Count == 0
            ? [top.Name]
            : Enumerable.Range(0, top.Children.Count).SelectMany(i => Objects(top.Children[i])).Prepend(top.Name);
}
