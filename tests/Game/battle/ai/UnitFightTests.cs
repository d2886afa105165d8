/*
 * Tests how ordinary units find, approach and strike each other. Some tests let Fight run freely
 * and look at the outcome; others pause the minds shortly after the start and call single steps,
 * so that timing and conditions can be checked one by one. Of and Mind fetch the status and the
 * mind of a unit.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Units that are left to their own wits.</summary>
public sealed class DuelTests : BattleBed
{
    const int Alexander = 1, Joan = 3, Atalanta = 13, TinPrivate = 2001;

    static StageUnitStatus Of(SceneObject unit) => unit.Get<StageUnitStatus>()!;

    static StageAIHandler Mind(SceneObject unit) => unit.Get<StageAIHandler>()!;

    [Test]
    public void Two_units_meet_strike_by_their_clips_and_one_falls()
    {
        var (left, right) = (Place(Joan, isBlue: true, 6, 7), Place(Alexander, isBlue: false, 18, 7));
        var hits = new List<int>();
        Of(right).DamageHPEvent += hits.Add;
        Fight();
        Seconds(1);
        Assert.That(hits, Is.Empty, "nobody strikes from afar");
        // Gives the duel two minutes. The next check then wants exactly one survivor, so it fails
        // both when the time runs out and when both fall.
        for (int i = 0; i < 120 && Of(left).curHp > 0 && Of(right).curHp > 0; i++) Seconds(1);
        Assert.That(Of(left).curHp > 0, Is.Not.EqualTo(Of(right).curHp > 0), "one of them is left");
        Assert.That(hits, Has.Count.GreaterThan(10));
    }

    [Test]
    public void Damage_falls_on_the_events_of_the_clip_and_a_shot_hurts_when_it_arrives()
    {
        var (archer, target) = (Place(Atalanta, isBlue: true, 6, 7), Place(TinPrivate, isBlue: false, 11, 7));
        Fight();
        Seconds(0.1f);
        Pause(archer, target);
        // The paused mind is given its target and its attack by hand, so exactly one shot is under
        // way.
        Mind(archer).retargeting();
        float length = Mind(archer).commonAttack(0);
        var shot = archer.Get<ClipPlayer>()!["skill0"]!.Clip.Events.First(moment => moment.Name == "ThrowEvent");
        int full = Of(target).curHp;
        // The event's time is in clip time, so it is divided by the attack speed: 0.6 at speed 1.5
        // comes after 0.4 seconds. The added tenth lands after the throw but before the arrow has
        // crossed five units.
        Seconds(shot.Time / archer.Get<HeroBattleData>()!.GetBaseATKSpeed() + 0.1f);
        Assert.That(Of(target).curHp, Is.EqualTo(full), "the arrow is on its way");
        Seconds(length);
        Assert.That(Of(target).curHp, Is.LessThan(full));
    }

    [Test]
    public void A_unit_out_of_reach_is_sent_on_once_a_second_and_at_once_towards_another()
    {
        var (walker, foe) = (Place(Joan, isBlue: true, 2, 7), Place(TinPrivate, isBlue: false, 18, 7));
        Fight();
        Seconds(0.2f);
        Pause(foe);
        var strategy = Mind(walker).extensionAI;
        double first = strategy.lastTimeMove;
        // Less than a second has passed since the last order, so its time must be unchanged.
        Seconds(0.8f);
        Assert.That(strategy.lastTimeMove, Is.EqualTo(first));
        // Losing the target must bring a new order within a tenth of a second, without waiting for
        // the full second.
        Mind(walker).setTarget(null);
        Seconds(0.1f);
        Assert.That(strategy.lastTimeMove, Is.GreaterThan(first));
        Assert.That(walker.Transform.Position.X, Is.GreaterThan(2.5f));
    }

    [Test]
    public void A_full_skill_waits_for_leave()
    {
        var (hero, foe) = (Place(Alexander, isBlue: true, 8, 7, rank: 30), Place(TinPrivate, isBlue: false, 10, 7));
        Fight();
        Seconds(0.1f);
        Pause(hero, foe);
        var hand = Mind(hero).aniHandler;
        hand.playIdle();
        // Idle and with full points, the hero meets the other conditions, so the answers below
        // depend on isPause and isScroll alone.
        hand.battlePoint3 = hand.maxBattlePoint3;
        Assert.That(Field.skillmessage.isSkillPlayOK(Mind(hero), hand, out _), Is.False, "its mind is paused");
        Mind(hero).isPause = false;
        Assert.That((Field.skillmessage.isSkillPlayOK(Mind(hero), hand, out bool isFix), isFix), Is.EqualTo((true, true)));
        Controller.isScroll = true;
        Assert.That(Field.skillmessage.isSkillPlayOK(Mind(hero), hand, out _), Is.False, "the battle moves on");
    }

    static void Pause(params SceneObject[] units)
    {
        foreach (var unit in units) Mind(unit).isPause = true;
    }
}
