/*
 * Checks what a killing blow leads to for a monster, a hero, a hero with a revival and a keg. The
 * tests use the two heroes of CombatBed and its Kill, which strikes for all the health that is
 * left and lets one frame pass. Then they wait in game time for the death to run its course.
 */
namespace Fablemarch.Game.Tests;

public class DeathTests : CombatBed
{
    [Test]
    public void A_monster_falls_burns_away_and_is_gone()
    {
        var mob = Place(Mob, false, 12, 9);
        Seconds(FrameTime);
        Ready(mob);
        Kill(mob, Blue);
        Assert.That((State(mob), Blue.Get<StageUnitStatus>()!.dmgStat.killCount), Is.EqualTo((ActorState.DEATH, 1)));
        Seconds(Acts(mob).aniDeath!.Length + 0.5f);
        Assert.That(mob.Get<Figure>()!.Material.Burn, Is.GreaterThan(0));
        Seconds(1.5f);
        // A destroyed object compares equal to null although the variable still refers to it.
        Assert.That((mob == null, Teams.FindBattleUnit(mob!)), Is.EqualTo((true, (BattleUnit?)null)));
    }

    [Test]
    public void A_hero_is_hidden_and_does_not_die_twice()
    {
        Kill(Red, Blue);
        Command.send(Red, Command.Type.commandDoDamageEvent, ["0", 10, 0, 0, 0, 0, 0]);
        Assert.That(Red.Get<StageUnitStatus>()!.dmgStat.dieCount, Is.EqualTo(1));
        Seconds(Acts(Red).aniDeath!.Length + 1);
        // Unlike a monster, the hero is kept as an object and only made inactive.
        Assert.That((Red == null, Red!.Active), Is.EqualTo((false, false)));
    }

    [Test]
    public void A_revival_helps_as_often_as_it_says()
    {
        // The 50 is the percentage of base health the hero returns with, and value2 the number of
        // revivals, so the second Kill is final.
        Field.buffmanager.addPassiveBuff(Red, Row(Unit.BUFF_KIND.BUFF_REVIVAL, 50, value2: 1), HeroSkill.TARGET.SELF, IBuff.BUFF_ADD_TYPE.PASSIVE, 6, 0, true, false);
        Kill(Red, Blue);
        Assert.That(State(Red), Is.EqualTo(ActorState.REVIVAL));
        Seconds(8);
        Assert.That((State(Red) == ActorState.REVIVAL, HP(Red)), Is.EqualTo((false, Red.Get<StageUnitStatus>()!.GetBaseHP() / 2)));
        Kill(Red, Blue);
        Assert.That(State(Red), Is.EqualTo(ActorState.DEATH));
    }

    [Test]
    public void A_keg_breaks_at_once()
    {
        var keg = Place(Keg, false, 12, 9);
        Seconds(FrameTime);
        Kill(keg, Blue);
        Seconds(3);
        Assert.That(keg == null);
    }
}
