/*
 * Lowers the health of bosses in a running battle and counts how often they start the skill of
 * slot SkillSlot.LastChoice. Begin places two heroes against one boss and starts the fight, Wound
 * lowers the health, and Watch advances the battle frame by frame, asking IsHisMoment after each
 * frame. Time passes only through Seconds, so a state must be read after the step that may change
 * it.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Bosses have a skill that they use only at low health.</summary>
public sealed class LowHealthSkillTests : BattleBed
{
    const int Joan = 3, Atalanta = 13, Spindle = 3004;

    [Test]
    public void Every_boss_uses_its_low_health_skill_once_and_fights_on()
    {
        foreach (var script in StageUnitScript.GET_LIST().Where(static one => one.kind == Unit.KIND.BOSS).ToList())
        {
            var (boss, mind) = Begin(script.id);
            Seconds(3);
            Assert.That(boss.GetHeroData().AdditionalSkillIndex, Is.Zero, $"{script.name} doesn't use it before");

            int begun = Watch(boss, 0.29f, seconds: 12);
            Assert.That(begun, Is.EqualTo(1), script.name);
            Assert.That(boss.GetHeroData().AdditionalSkillIndex, Is.Zero,
                $"{script.name} continues with its other skills");
            // The bosses share one battle, so the field is emptied before the next one is placed.
            foreach (var unit in Teams.getAll(true, [])) Arena.Remove(unit);
        }
    }

    [Test]
    public void Boss_knocked_down_before_its_low_health_skill_tries_again()
    {
        var (boss, acts) = Begin(Spindle);
        Wound(boss, 0.29f);
        // Stops at the frame in which the skill is seen, so that the knockdown interrupts it.
        for (int i = 0; i < 200 && !IsHisMoment(boss); i++) Seconds(FrameTime);
        acts.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        Assert.That(IsHisMoment(boss), Is.False);
        Seconds(0.2f);
        Assert.That(acts.GetNowState(), Is.Not.EqualTo(ActorState.KNOCKDOWN),
            "it gets up at once, because nobody waits for a chain attack");
        // The interrupted start isn't counted here, so 1 means exactly one new attempt.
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

    /// <summary>Counts how often the boss starts the skill while its health is kept at a share.</summary>
    int Watch(StageUnitStatus boss, float share, float seconds)
    {
        int begun = 0;
        bool was = false;
        Wound(boss, share);
        for (float t = 0; t < seconds; t += FrameTime)
        {
            Seconds(FrameTime);
            bool now = IsHisMoment(boss);
            // Counts changes from false to true: the frames no, yes, yes, no, yes give 2.
            if (now && !was) begun++;
            was = now;
            // Resets the health after each frame, so that hits and healing don't add up.
            boss.SetHP((int)(boss.GetBaseHP() * share));
        }
        return begun;
    }

    static bool IsHisMoment(StageUnitStatus boss) =>
        boss.Object.Get<StageAnimationHandler>()!.GetCurrentSkillAnimationIndex() == SkillSlot.LastChoice;

    static void Wound(StageUnitStatus boss, float share)
    {
        boss.SetHP((int)(boss.GetBaseHP() * share) + 1);
        boss.updateCurrentHP(1);
    }
}
