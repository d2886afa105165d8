using System.Collections;

namespace Fablemarch.Game.Tests;

public sealed class RestartTests : BattleBed
{
    [Test]
    public void Nothing_of_the_game_before_is_left()
    {
        ContentManager.SET_GAME_SERVER_URL("http://here/");
        Restart();
        string[] before = [.. Statics(), .. Objects(Loop.Scenes.Root)];

        OpenBattle();
        for (int id = 1; id <= 3; id++) _ = (Place(id, isBlue: true, 9, id * 3), Place(id, isBlue: false, 13, id * 3));
        Field.gameTimeManager.StartBattle();
        Seconds(2);
        _ = (LineupManager.Instance, UserRecord.Instance, ExceptionLogger.Instance);
        SoundManager.instance.StartBGM();
        SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
        var spark = Loop.Templates.Read("<object name='Spark'><FxEffect/><FxShakeCamera/></object>");
        ObjectPool.Instance.doDestroy(ObjectPool.Instance.doInstantiate(spark), 5);
        ObjectPool.Instance.Pool(spark);
        Mathfx.DATA_CRC = "changed";
        UserData.OnUpdateDataEvent += _ => Assert.Fail("a handler of the game before");
        GameEnd.Show();
        Seconds(0.5f);
        Restart();
        Assert.That((string[])[.. Statics(), .. Objects(Loop.Scenes.Root)], Is.EqualTo(before));
        Assert.That(Loop.Sounds.Playing.Length, Is.Zero);
        Assert.That(ContentManager.GAME_SERVER_URL, Is.EqualTo("http://here/"));
    }

    void Restart()
    {
        GameEnd.DestorySingletonAndGameStart(isLogout: false);
        Seconds(0.1f);
    }

    static IEnumerable<string> Statics() => from field in StaticState.Fields()
                                            where !field.IsDefined(typeof(LastsAttribute), false)
                                            let value = field.GetValue(null)
                                            select $"{field.DeclaringType}.{field.Name} = {value switch
                                            {
                                                Delegate calls => calls.GetInvocationList().Length,
                                                ICollection items => items.Count,
                                                _ => value,
                                            }}";

    static IEnumerable<string> Objects(SceneObject top) => top.Children.Count == 0 ? [top.Name] : Enumerable.Range(0, top.Children.Count).SelectMany(i => Objects(top.Children[i])).Prepend(top.Name);
}
