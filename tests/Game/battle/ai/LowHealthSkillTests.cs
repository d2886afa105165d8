/*
 * Checks the special skill, SkillSlot.LastChoice, that a boss uses when his health is low. Begin
 * sets a boss against two heroes of high rank and starts the fight, Wound lowers his health, and
 * Watch counts how often the skill begins while he is kept alive.
 */
namespace Fablemarch.Game.Tests;

/// <summary>When little is left of a boss he does what only he does.</summary>
public sealed class LowHealthSkillTests : BattleBed
{
    const int Joan = 3, Atalanta = 13, Spindle = 3004;

    [Test]
    public void Every_boss_has_his_moment_once_and_goes_on_as_before()
    {
        foreach (var script in StageUnitScript.GET_LIST().Where(static one => one.kind == Unit.KIND.BOSS).ToList())
        {
            var (boss, mind) = Begin(script.id);
            Seconds(3);
            Assert.That(boss.GetHeroData().AdditionalSkillIndex, Is.Zero, $"{script.name} waits for it");

            int begun = Watch(boss, 0.29f, seconds: 12);
            Assert.That(begun, Is.EqualTo(1), script.name);
            Assert.That(boss.GetHeroData().AdditionalSkillIndex, Is.Zero, $"{script.name} goes on as before");
            // Clears the field for the next boss, since all of them fight in the same Arena.
            foreach (var unit in Teams.getAll(true, [])) Arena.Remove(unit);
        }
    }

    [Test]
    public void Who_is_thrown_over_before_it_tries_again()
    {
        var (boss, acts) = Begin(Spindle);
        Wound(boss, 0.29f);
        for (int i = 0; i < 200 && !IsHisMoment(boss); i++) Seconds(FrameTime);
        // Interrupts the skill in the middle. The single start that Watch then counts must be a
        // new attempt.
        acts.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        Assert.That(IsHisMoment(boss), Is.False);
        Assert.That(Watch(boss, 0.28f, seconds: 8), Is.EqualTo(1));
    }

    (StageUnitStatus, StageAnimationHandler) Begin(int id)
    {
        Place(Joan, isBlue: true, 10, 6, rank: 300);
        Place(Atalanta, isBlue: true, 8, 8, rank: 300);
        var boss = Place(id, isBlue: false, 13, 7, rank: 90);
        Fight();
        return (boss.Get<StageUnitStatus>()!, boss.Get<StageAnimationHandler>()!);
    }

    /// <summary>How often he begins it while he is kept alive.</summary>
    int Watch(StageUnitStatus boss, float share, float seconds)
    {
        int begun = 0;
        bool was = false;
        Wound(boss, share);
        for (float t = 0; t < seconds; t += FrameTime)
        {
            Seconds(FrameTime);
            bool now = IsHisMoment(boss);
            // Counts beginnings, not frames: no, yes, yes, no adds one.
            if (now && !was) begun++;
            was = now;
            // Restored every frame, so the heroes can neither kill him nor move him far from the
            // share.
            boss.SetHP((int)(boss.GetBaseHP() * share));
        }
        return begun;
    }

    static bool IsHisMoment(StageUnitStatus boss) => boss.Object.Get<StageAnimationHandler>()!.GetCurrentSkillAnimationIndex() == SkillSlot.LastChoice;

    static void Wound(StageUnitStatus boss, float share)
    {
        // One point above the share, so that the last step down goes through updateCurrentHP.
        boss.SetHP((int)(boss.GetBaseHP() * share) + 1);
        boss.updateCurrentHP(1);
    }
}
