/*
 * Checks when the dialog of a monster appears as a bubble, how long it stays and who may talk. A
 * test places a monster, gives its MobDialog a script and starts it, then advances the time past
 * the script's term and counts the children of BubbleUI.
 */
namespace Fablemarch.Game.Tests;

public sealed class MobDialogTests : BattleBed
{
    [Test]
    public void Monster_dialog_appears_in_a_bubble_that_follows_the_monster()
    {
        var (mob, silent) = (Place(1001, isBlue: false, 12, 7), Place(1001, isBlue: false, 14, 7));
        mob.Add<MobDialog>().SetData(new DialogScript(Cells.Blank) { term = 5, rate = 100, dialogs = [1001] });
        // A monster without a script is started as well and must neither fail nor add a bubble.
        silent.Add<MobDialog>().SetData(null);
        mob.Get<MobDialog>()!.StartMobDialog();
        silent.Get<MobDialog>()!.StartMobDialog();

        // The term is 5 seconds: nothing may be there after 4.9, and the bubble must exist after
        // 5.2.
        Seconds(4.9f);
        Assert.That(Field.BubbleUI.Children.Count, Is.Zero);
        Seconds(0.3f);
        var bubble = Field.BubbleUI.Children[0];
        float before = bubble.Transform.Position.X;
        mob.Transform.Position += new Vector3(2, 0, 0);
        Seconds(0.1f);
        Assert.That(bubble.Transform.Position.X, Is.GreaterThan(before + 20));
        // This is 6.6 seconds after the start, so the bubble lasts 1.6 seconds at most.
        Seconds(1.3f);
        Assert.That(Field.BubbleUI.Children.Count, Is.Zero);
    }

    [TestCase(GameMaster.SceneType.STAGE, 1001, true)]
    [TestCase(GameMaster.SceneType.WARISLAND_DEFENCE, 1001, false)]
    [TestCase(GameMaster.SceneType.WARISLAND_DEFENCE, 1004, true)]
    public void In_the_crowd_of_a_defence_only_bosses_talk(GameMaster.SceneType scene, int id, bool isHeard)
    {
        var mob = Place(id, isBlue: false, 12, 7);
        // The scene type is set before the dialog starts, since it decides who is heard: 1001 is
        // silent in the defence, 1004 is not.
        GameMaster.Instance.LoadedScene = scene;
        mob.Add<MobDialog>().SetData(new DialogScript(Cells.Blank) { term = 1, rate = 100, dialogs = [1001] });
        Loop.Advance(0);
        mob.Get<MobDialog>()!.StartMobDialog();
        Seconds(1.2f);
        Assert.That(Field.BubbleUI.Children.Count, Is.EqualTo(isHeard ? 1 : 0));
    }
}
