/*
 * Makes the units of one kind after the other use the slots 0 to 4 while a monster, a boss, a hero
 * and a box stand opposite. For each unit, Unarmed first inspects the events of its clips, then
 * SkillTrial.Use starts the skills one by one, and at the end Faults must be empty. The field is
 * rebuilt for each unit, because all units of a kind share one battle.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Every unit of the tables can use all its skills against every kind of target.</summary>
public sealed class SkillCatalogueTests : BattleBed
{
    const int Hero = 3, Monster = 2001, Boss = 2004, Box = 301;

    [Test]
    public void Every_unit_can_use_each_skill_against_every_kind_of_target([Values] Unit.KIND kind)
    {
        // Super monsters need another battlefield and are tested in SuperMonsterTests.
        if (kind is Unit.KIND.SUPERMONSTER or Unit.KIND.SUPERMONSTER_PARTS or Unit.KIND.INTERACTION) return;
        int units = 0, played = 0;
        foreach (var script in StageUnitScript.GET_LIST().Where(one => one.kind == kind).ToList())
        {
            SceneObject[] foes = [Place(Monster, false, 11, 7, 30), Place(Boss, false, 12, 9, 30),
                Place(Hero, false, 11, 5, 30), Place(Box, false, 12, 3, 30)];
            var doer = Place(script.id, isBlue: true, 9, 7, rank: 30);
            Fight();
            Seconds(0.1f);
            Assert.That(Unarmed(doer), Is.Empty, $"without a template, shots of {script.template} cause no damage");
            for (int slot = 0; slot <= 4; slot++)
            {
                // Paused units don't choose skills themselves, so that the skill under test is the
                // one that plays.
                foreach (var unit in Teams.getAll(true, []))
                {
                    unit.Get<StageAIHandler>()!.isPause = true;
                    unit.Get<StageUnitStatus>()!.setCurHp();
                }
                // The variable is never reassigned, so the comparison with null concerns a unit
                // that disappeared during an earlier skill. A slot that can't be used is skipped
                // and not counted.
                if (doer == null || !SkillTrial.Use(doer, slot)) continue;
                played++;
                // Waits at most 100 steps of 0.1, which is 10 seconds.
                for (int i = 0; i < 100 && doer != null && doer.Get<StageAnimationHandler>()!.CheckPlayingSkill(); i++)
                    Seconds(0.1f);
                Assert.That(doer == null || !doer.Get<StageAnimationHandler>()!.CheckPlayingSkill(),
                    $"skill {slot} of {script.template} never ends");
            }
            units++;
            Assert.That(Faults.Select(fault => $"{fault.Text} {fault.Owner}"), Is.Empty,
                $"{script.template} ({script.id})");
            foreach (var unit in Teams.getAll(true, []))
            {
                Teams.RemoveDieUnit(unit);
                unit.DestroyNow();
            }
        }
        // With 10 units at least 21 skills must have been played. A kind without units fails too,
        // as 0 isn't greater than 0.
        if (kind is Unit.KIND.HERO or Unit.KIND.MOB or Unit.KIND.BOSS)
            Assert.That(played, Is.GreaterThan(2 * units), "most units have at least three skills");
    }

    /// <summary>Skills whose clip throws an object without a template. Skills without a range are never used.</summary>
    static List<string> Unarmed(SceneObject unit)
    {
        var (events, hand) = (unit.Get<ActorFxEvent>()!, unit.Get<StageAnimationHandler>()!);
        // A slot is left out if both values of its skill are 0, and a slot without a clip yields
        // no events. The number of a throw event selects the template, which must carry
        // FxThrowNTarget for names starting with ThrowAhead and FxThrow for other throws.
        return [.. from slot in Enumerable.Range(0, hand.aniSkills.Count)
            where hand.script.GetSkill(slot) is not { Value1: 0, Value2: 0 }
            from moment in hand.aniSkills[slot]?.Clip.Events ?? []
            where moment.Name.StartsWith("Throw", StringComparison.Ordinal)
            where events.GetFxEffectTemplate(moment.Number) is not { } shot
                || (moment.Name.StartsWith("ThrowAhead", StringComparison.Ordinal)
                    ? shot.Get<FxThrowNTarget>() == null
                    : shot.Get<FxThrow>() == null)
            select $"skill {slot}: {moment.Name} {moment.Number}"];
    }
}
