/*
 * Checks that a restart clears away whatever a game has built up. A first restart gives the state
 * to compare with; then the test runs a battle, sounds, a pooled effect, a request and popups, and
 * restarts again. Left describes each state as lines from static fields, the scene tree and the
 * census, and any line that is new the second time is a leftover.
 */
using System.Collections;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

public sealed class RestartTests : GameBed
{
    [Test]
    public void Nothing_of_the_game_before_is_left()
    {
        ContentManager.SET_GAME_SERVER_URL("http://here/");
        _ = Portraits.Of(Loop); // Faces once drawn are content.
        Restart();
        string[] before = [.. Left()];

        new BattleExhibit().Open(Loop, new Settings());
        Seconds(30);
        // If no battle had come about, the comparison below would prove little.
        Assert.That(BattleContext.Units.getAll(true, []), Has.Count.GreaterThan(5), "they are at it");
        _ = (UserRecord.Instance, ExceptionLogger.Instance);
        SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
        var spark = Loop.Templates.Read("<object name='Spark'><FxEffect/><FxShakeCamera/></object>");
        ObjectPool.Instance.doDestroy(ObjectPool.Instance.doInstantiate(spark), 5);
        Mathfx.DATA_CRC = "changed";
        UserData.OnUpdateDataEvent += _ => Assert.Fail("a handler of the game before");
        HttpAgent.NEW.Request<Knock>(null);
        PopupMessage.MSG_TOP_PARENT("", "A word", true, null);
        GameEnd.Show();
        Restart();
        // Except works on sets: vanished lines and repeated names go unnoticed, but a changed
        // number makes a new line, because the count is part of the text.
        Assert.That(string.Join('\n', Left().Except(before)), Is.Empty);
        Assert.That(Loop.Sounds.Playing.Length, Is.Zero);
        Assert.That(ContentManager.GAME_SERVER_URL, Is.EqualTo("http://here/"));
    }

    void Restart()
    {
        GameEnd.DestorySingletonAndGameStart(isLogout: false);
        Seconds(0.1f);
    }

    IEnumerable<string> Left() => [.. Statics(), .. Objects(Loop.Scenes.Root), .. Census.Take(Loop)];

    /// <summary>
    /// Delegates show their number of handlers and collections their size, so one forgotten handler
    /// turns 0 or an empty value into 1.
    /// </summary>
    static IEnumerable<string> Statics() => from field in StaticFields.All
                                            // Each start draws its masks.
                                            where !field.Name.Contains(nameof(Mathfx.XOR), StringComparison.Ordinal)
                                            let value = field.GetValue(null)
                                            select $"{field.DeclaringType}.{field.Name} = {value switch
                                            {
                                                Delegate calls => calls.GetInvocationList().Length,
                                                ICollection items => items.Count,
                                                _ => value,
                                            }}";

    static IEnumerable<string> Objects(SceneObject top) =>
        top.Children.Count == 0 ? [top.Name] : Enumerable.Range(0, top.Children.Count).SelectMany(i => Objects(top.Children[i])).Prepend(top.Name);
}
