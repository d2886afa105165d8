/*
 * Fights one sample battle twice through Fight, first only simulated and then drawn by a host that
 * saves pictures, and compares the two logs as text. StartAgain stands between the runs, and Fight
 * reads Loop only after it.
 */
using Fablemarch.Desktop;

namespace Fablemarch.Lobby.Tests;

public sealed class PictureShotTests : GameBed
{
    /// <summary>Screenshots are used to judge a battle, so taking them must not change it.</summary>
    [Test]
    public void Battle_is_the_same_however_many_pictures_are_taken()
    {
        string unseen = Fight(static (scene, loop) => scene.Run(loop));
        StartAgain();
        string seen = Fight(static (_, loop) =>
        {
            WindowShape size = new(320, 180);
            using var window = GameWindow.Open(size, played: false);
            using var host = new GameHost(loop, window, null);
            // The list has 32 entries: 2, then 38 to 58.3 in steps of 0.7, then 100.
            Screenshot.Save(host, Path.Combine(FileInOutput.Folder, "fight.png"),
                [2, .. Enumerable.Range(0, 30).Select(at => 38 + at * 0.7f), 100], size, 0);
        });
        Assert.That(seen, Is.EqualTo(unseen));
    }

    string Fight(Action<Exhibit, Loop> live)
    {
        var battle = new BattleExhibit();
        battle.Open(Loop, new Settings());
        live(battle, Loop);
        return battle.Result!.Log;
    }
}
