/*
 * Follows the start of a battle through its title, its opening story and the moment when the fight
 * begins. Open prepares the battle with the given story scenes, StartBattleScene shows the title,
 * and Seconds moves the game clock between the checks. Controller.isStart tells whether the fight
 * has begun.
 */
using Direction = Fablemarch.Game.StageEventScript.DIRECTION_KIND;
using Moment = Fablemarch.Game.StageEventScript.SECTION_KIND;

namespace Fablemarch.Game.Tests;

/// <summary>The start of a battle with and without a story.</summary>
public sealed class BattleStartTests : StoryBed
{
    /// <summary>
    /// The title is inactive for much of a test, so the search has to include hidden objects.
    /// </summary>
    StageStartScene Title => Loop.Scenes.Get<StageStartScene>(hiddenToo: true)!;

    [Test]
    public void Heroes_enter_when_the_title_disappears()
    {
        Open();
        Controller.StartBattleScene();
        Assert.That((Title.Object.ActiveInScene, Controller.isStart), Is.EqualTo((true, false)));
        Assert.That(Title.Object.FindBelow("StageTitle")!.Get<Label>()!.Text, Is.Not.Empty);
        // The fight must have begun by 1.3 seconds, and the title must be gone by 2.4.
        Seconds(1.3f);
        Assert.That(Controller.isStart);
        Seconds(1.1f);
        Assert.That(Title.Object.ActiveInScene, Is.False);
    }

    [Test]
    public void Opening_story_comes_after_the_title_and_before_the_fight()
    {
        Open(Scene(Moment.START_FIRST_HERO, Direction.MSG));
        var hero = BattleContext.Heroes.heros.OfType<SceneObject>().First();
        // Hidden by hand, so that finding him active later proves that the opening made him
        // appear.
        hero.Active = false;
        Controller.StartBattleScene();
        Assert.That((Title.Object.ActiveInScene, hero.Active), Is.EqualTo((true, false)));
        Seconds(2.4f);
        // The title is over, but the running story still holds back the fight.
        Assert.That((Title.Object.ActiveInScene, hero.Active, Story.IsEventPlaying(), Controller.isStart),
            Is.EqualTo((false, true, true, false)));
        Seconds(1);
        var actor = hero.Get<StageAnimationHandler>()!;
        Assert.That(actor.GetNowState(), Is.EqualTo(ActorState.IDLE));
        // Ending the story starts the fight at once, without another frame.
        Story.Done();
        Assert.That((Controller.isStart, actor.GetNowState()), Is.Not.EqualTo((true, ActorState.COME)),
            "no hero enters twice");
        Assert.That(Controller.isStart);
    }

    [Test]
    public void Title_can_start_the_story()
    {
        Open(Scene(Moment.START_FIRST_HERO, Direction.MSG));
        Title.Object.Active = true;
        // Runs the title's routine without the controller. The story has to begin between 0.9 and
        // 1.1 seconds.
        Title.Start(Title.PlayStartScene());
        Seconds(0.9f);
        Assert.That(Story.IsEventPlaying(), Is.False);
        Seconds(0.2f);
        Assert.That(Story.IsEventPlaying());
    }

    [Test]
    public void Boss_speaks_once_at_low_health()
    {
        const int Oven = 1004;
        Open(Scene(Moment.LOW_HP_BOSS, Direction.MSG), Scene(Moment.LOW_HP_BOSS, Direction.MSG));
        var boss = Arena.Place(Oven, isBlue: false, 18, 7).Get<StageUnitStatus>()!;
        Loop.Advance(FrameTime);
        int most = boss.GetBaseHP();
        // 31 percent is still too much health for the scene. The three hits below leave 29, 24 and
        // 19 percent, and just the first may start one.
        boss.SetHP((int)(most * 0.31f));
        Assert.That(Story.IsEventPlaying(), Is.False);
        for (int hit = 0; hit < 3; hit++) boss.SetHP((int)(most * (0.29f - hit * 0.05f)));
        Assert.That((Story.IsEventPlaying(), Story.isEventExist(0, Moment.LOW_HP_BOSS)), Is.EqualTo((true, true)),
            "the second scene waits for the end of the first");
    }
}
