/*
 * Lets units fight through their AI and checks the course of combat: approach, time of damage,
 * repeated movement and the release of charged skills. Tests that need exact timing pause the AI
 * through Pause and give the commands themselves. Of and Mind are short ways to the status and the
 * AI of a unit.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Units that are controlled only by the AI.</summary>
public sealed class UnitFightTests : BattleBed
{
    const int Alexander = 1, Joan = 3, Atalanta = 13, TinPrivate = 2001;

    static StageUnitStatus Of(SceneObject unit) => unit.Get<StageUnitStatus>()!;

    static StageAIHandler Mind(SceneObject unit) => unit.Get<StageAIHandler>()!;

    [Test]
    public void Two_units_approach_and_fight_until_one_dies()
    {
        var (left, right) = (Place(Joan, isBlue: true, 6, 7), Place(Alexander, isBlue: false, 18, 7));
        var hits = new List<int>();
        Of(right).DamageHPEvent += hits.Add;
        Fight();
        Seconds(1);
        Assert.That(hits, Is.Empty, "the units are out of reach");
        // Ends with the first death or after 120 seconds.
        for (int i = 0; i < 120 && Of(left).curHp > 0 && Of(right).curHp > 0; i++) Seconds(1);
        // Fails if both are alive, as after a timeout, and also if both are dead.
        Assert.That(Of(left).curHp > 0, Is.Not.EqualTo(Of(right).curHp > 0), "one of them survives");
        Assert.That(hits, Has.Count.GreaterThan(10));
    }

    [Test]
    public void Damage_comes_at_the_event_of_the_clip_and_an_arrow_hurts_when_it_arrives()
    {
        var archer = Place(Atalanta, isBlue: true, 6, 7);
        var target = Place(TinPrivate, isBlue: false, 11, 7);
        Fight();
        Seconds(0.1f);
        Pause(archer, target);
        // A paused archer doesn't act by itself, so the test has it choose a target before it
        // orders the attack.
        Mind(archer).retargeting();
        float length = Mind(archer).commonAttack(0);
        var shot = archer.Get<ClipPlayer>()!["skill0"]!.Clip.Events.First(moment => moment.Name == "ThrowEvent");
        int full = Of(target).curHp;
        // The clip runs at the attack speed, so its event comes earlier for fast units: an event
        // at 0.5 with a speed of 2 comes after 0.25 seconds. The extra 0.1 puts the check after
        // the shot but before the arrow has covered the 5 units to the target.
        Seconds(shot.Time / archer.Get<HeroBattleData>()!.GetBaseATKSpeed() + 0.1f);
        Assert.That(Of(target).curHp, Is.EqualTo(full), "the arrow has not arrived");
        Seconds(length);
        Assert.That(Of(target).curHp, Is.LessThan(full));
    }

    [Test]
    public void Unit_out_of_reach_moves_on_once_a_second_and_at_once_towards_a_new_target()
    {
        var (walker, foe) = (Place(Joan, isBlue: true, 2, 7), Place(TinPrivate, isBlue: false, 18, 7));
        Fight();
        Seconds(0.2f);
        Pause(foe);
        var strategy = Mind(walker).extensionAI;
        double first = strategy.lastTimeMove;
        // Together with the time before, this stays below the interval of one second, so no new
        // move may be recorded yet.
        Seconds(0.8f);
        Assert.That(strategy.lastTimeMove, Is.EqualTo(first));
        // Losing the target makes the unit search again, and that must trigger a move without
        // waiting for the second to pass.
        Mind(walker).setTarget(null);
        Seconds(0.1f);
        Assert.That(strategy.lastTimeMove, Is.GreaterThan(first));
        Assert.That(walker.Transform.Position.X, Is.GreaterThan(2.5f));
    }

    [Test]
    public void Charged_skill_waits_until_it_is_allowed()
    {
        var hero = Place(Alexander, isBlue: true, 8, 7, rank: 30);
        var foe = Place(TinPrivate, isBlue: false, 10, 7);
        Fight();
        Seconds(0.1f);
        Pause(hero, foe);
        var hand = Mind(hero).aniHandler;
        hand.playIdle();
        // Idle and fully charged, the hero meets the other conditions, so the pause alone explains
        // the first refusal. The steps below change one condition at a time.
        hand.battlePoint3 = hand.maxBattlePoint3;
        Assert.That(Field.skillmessage.isSkillPlayOK(Mind(hero), hand, out _), Is.False, "the AI is paused");
        Mind(hero).isPause = false;
        Assert.That((Field.skillmessage.isSkillPlayOK(Mind(hero), hand, out bool isFix), isFix),
            Is.EqualTo((true, true)));
        Controller.isScroll = true;
        Assert.That(Field.skillmessage.isSkillPlayOK(Mind(hero), hand, out _), Is.False,
            "the heroes are on the way to the next section");
    }

    static void Pause(params SceneObject[] units)
    {
        foreach (var unit in units) Mind(unit).isPause = true;
    }
}
