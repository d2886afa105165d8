/*
 * Brings units down to zero health in a running battle and checks what follows: the death state,
 * the end of the body, revival, and the buffs, counts and blasts that a death sets off. Extra
 * units get one frame after they are placed, and Kill then deals exactly the health that is left
 * and runs one more frame. Waiting times start from the length of the death clip, so they hold for
 * units with clips of different lengths. A removed unit compares equal to null although its
 * variable still refers to it, while a dead hero is only made inactive.
 */
namespace Fablemarch.Game.Tests;

public class DeathTests : CombatBed
{
    [Test]
    public void Dead_monster_burns_up_and_is_removed()
    {
        var mob = Place(Mob, false, 12, 9);
        Seconds(FrameTime);
        PauseAI(mob);
        Kill(mob, Blue);
        Assert.That((State(mob), Blue.Get<StageUnitStatus>()!.dmgStat.killCount), Is.EqualTo((ActorState.DEATH, 1)));
        // Half a second after the clip the burning has begun but the monster still exists. The
        // next wait brings the total to two seconds after the clip, by which time the object must
        // be gone and its team must no longer find it.
        Seconds(AnimationHandler(mob).aniDeath!.Length + 0.5f);
        Assert.That(mob.Get<Figure>()!.Material.Burn, Is.GreaterThan(0));
        Seconds(1.5f);
        Assert.That((mob == null, Teams.FindBattleUnit(mob!)), Is.EqualTo((true, (BattleUnit?)null)));
    }

    [Test]
    public void Dead_boss_folds_up_in_the_time_in_which_others_burn()
    {
        var boss = Place(1004, false, 12, 9);
        Seconds(FrameTime);
        PauseAI(boss);
        Kill(boss, Blue);
        Seconds(AnimationHandler(boss).aniDeath!.Length + 0.3f);
        // Dividing the height by the width cancels the boss's own size. The range leaves out 1, so
        // the folding must have begun, and 0, so it can't be over yet.
        Assert.That(boss.Transform.LocalScale.Y / boss.Transform.LocalScale.X, Is.InRange(0.1f, 0.9f));
        Seconds(0.3f);
        // At 0.6 seconds after the clip the figure is switched off but the object still exists,
        // and a burn of 0 shows that the boss doesn't take the way of ordinary monsters. The
        // object goes within one more second.
        Assert.That((boss == null, boss!.Get<Figure>()!.Enabled, boss.Get<Figure>()!.Material.Burn),
            Is.EqualTo((false, false, 0f)));
        Seconds(1);
        Assert.That(boss == null);
    }

    [Test]
    public void Body_of_a_fallen_hero_lies_there_for_a_moment()
    {
        Loop.View.HasWindow = true;
        Place(Siegfried, true, 4, 7); // Otherwise the battle would be lost.
        Seconds(FrameTime);
        Kill(Blue, Red);
        Seconds(AnimationHandler(Blue).aniDeath!.Length + 0.5f);
        var body = Loop.Scenes.Get<FallenBody>()!;
        // The hero itself is already inactive here. What lies on the ground is a separate object
        // with the same model, and it goes away within the next second without touching the hero.
        Assert.That((Blue.ActiveInScene, body.Object.Get<Figure>()!.Model),
            Is.EqualTo((false, Blue.Get<Figure>()!.Model)));
        Seconds(1);
        Assert.That(body == null);
    }

    [Test]
    public void Nobody_walks_around_a_unit_that_died_while_it_was_stunned()
    {
        // The set-up has paused this AI. It runs again here so that the stun meets a working AI
        // before the unit dies.
        Blue.Get<StageAIHandler>()!.isPause = false;
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_STUN, timer: 60));
        Kill(Blue, Red);
        // A disabled Agent is what keeps others from walking around the body, so it must be off
        // even though the stun was still running at the time of death.
        Assert.That((State(Blue), Blue.Get<Agent>()!.Enabled), Is.EqualTo((ActorState.DEATH, false)));
    }

    [Test]
    public void Death_by_harmful_healing_counts_for_nobody()
    {
        // The curse turns healing into damage. As the amount equals the health that Blue has left,
        // the healing takes all of it and Blue dies without an attacker.
        Give(Blue, Debuff(Unit.BUFF_KIND.BUFF_CURSE_DAMAGE));
        AnimationHandler(Blue).playRegenHP(HP(Blue));
        Seconds(FrameTime);
        Assert.That((State(Blue), Blue.Get<StageUnitStatus>()!.dmgStat.killCount), Is.EqualTo((ActorState.DEATH, 0)));
    }

    [Test]
    public void Death_heals_friends_by_the_buffs_of_both_and_counts_for_the_killer()
    {
        var friend = Place(Siegfried, true, 4, 7);
        Seconds(FrameTime);
        PauseAI(friend);
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_DEATH_GIVE_HP, 20));
        Give(friend, Row(Unit.BUFF_KIND.BUFF_GET_REGEN_HP_TEAM_DIE, 10));
        var status = friend.Get<StageUnitStatus>()!;
        // Low health leaves room for the healing, so that it isn't cut off at the maximum, and the
        // known start of 100 can be subtracted below.
        status.SetHP(100);
        Kill(Blue, Red);
        // The two buffs add up: 20 percent from the one who died and 10 percent from the friend's
        // own buff make 0.3 of the friend's base health.
        Assert.That((HP(friend) - 100f) / status.GetBaseHP(), Is.EqualTo(0.3f).Within(0.01f));
        Assert.That(Red.Get<StageUnitStatus>()!.dmgStat.killCount, Is.EqualTo(1));
    }

    [Test]
    public void Dead_hero_is_hidden_and_dies_only_once()
    {
        Kill(Red, Blue);
        // This damage arrives when Red is already dead. It must not start a second death, so the
        // count of deaths stays at 1.
        Command.send(Red, Command.Type.commandDoDamageEvent, ["0", 10, 0, 0, 0, 0, 0]);
        Assert.That(Red.Get<StageUnitStatus>()!.dmgStat.dieCount, Is.EqualTo(1));
        Seconds(AnimationHandler(Red).aniDeath!.Length + 1);
        // Unlike a monster, the hero isn't destroyed: the reference stays usable and only the
        // object is inactive.
        Assert.That((Red == null, Red!.Active), Is.EqualTo((false, false)));
    }

    [TestCase(1)]
    [TestCase(2)]
    public void Revival_works_as_often_as_its_buff_says(int times)
    {
        // The first value is the share of health that the unit gets back, in percent, and value2
        // is how many times it may rise.
        Field.buffmanager.addPassiveBuff(Red, Row(Unit.BUFF_KIND.BUFF_REVIVAL, 50, value2: times),
            HeroSkill.TARGET.SELF, IBuff.BUFF_ADD_TYPE.PASSIVE, 6, 0, true, false);
        // Each round uses up one revival. With times = 2 the unit falls three times: it rises from
        // the first two falls with half of its base health, and the third fall, after the loop, is
        // final.
        for (int time = 0; time < times; time++)
        {
            Kill(Red, Blue);
            Assert.That(State(Red), Is.EqualTo(ActorState.REVIVAL));
            Seconds(8);
            Assert.That((State(Red) == ActorState.REVIVAL, HP(Red)),
                Is.EqualTo((false, Red.Get<StageUnitStatus>()!.GetBaseHP() / 2)));
        }
        Kill(Red, Blue);
        Assert.That(State(Red), Is.EqualTo(ActorState.DEATH));
    }

    [Test]
    public void Destroyed_keg_is_removed_at_once()
    {
        var keg = Place(Keg, false, 12, 9);
        Seconds(FrameTime);
        Kill(keg, Blue);
        // Three seconds are the upper limit for the removal; no clip length is added as for
        // monsters and heroes.
        Seconds(3);
        Assert.That(keg == null);
    }

    [TestCase(203)]
    [TestCase(305)]
    [TestCase(12003)]
    public void Bomb_hurts_nearby_units_once(int id)
    {
        // The bomb stands 1.5 metres from Blue, who is at x = 8. The far unit at (3, 13) is almost
        // nine metres away and must keep its health.
        var bomb = Place(id, false, 9.5f, 7);
        Place(Mob, false, 20, 9); // Without another enemy the battle would be won.
        Seconds(FrameTime);
        var far = Place(Quixote, true, 3, 13);
        var blows = 0;
        // Each change of Blue's health counts as a blow, so a blast that struck twice would give 2
        // even if the total damage looked plausible.
        Blue.Get<StageUnitStatus>()!.UpdateCurrentHPEvent += () => blows++;
        int whole = HP(far);
        Kill(bomb, Blue);
        Seconds(1);
        Assert.That((blows, HP(far)), Is.EqualTo((1, whole)));
    }

    [Test]
    public void Summoned_keg_hurts_only_the_enemy()
    {
        Seconds(FrameTime);
        // The keg appears right where Red stands but belongs to Blue. Red destroys it, so the
        // result shows that the owner's side decides who is hurt, not who broke it.
        var keg =
            Field.placementmanager.InitSummonObject(203, Red.Transform.Position, Quaternion.Identity, Blue, Blue)!;
        Seconds(0.2f);
        // Health is read just before the kill, so that only the blast can make a difference.
        int before = HP(Red), own = HP(Blue);
        Kill(keg, Red);
        Seconds(1);
        Assert.That((HP(Red) < before, HP(Blue)), Is.EqualTo((true, own)));
    }

    [TestCase(Unit.KIND.OBJECT_DESTROY)]
    [TestCase(Unit.KIND.MOB)]
    public void Buff_from_a_chest_or_a_monster_goes_to_the_whole_team(Unit.KIND kind)
    {
        // The unit is looked up by its properties and not by a fixed id, so the test follows the
        // data. First throws if no unit of this kind carries a buff.
        var script = StageUnitScript.GET_LIST().First(one => one.kind == kind && one.IsHaveDropBuff());
        var friend = Place(Quixote, true, 6, 9);
        var given = Break(script.id, by: Blue, friend);
        // The order counts as well: Blue gets the buff before the friend. Red is watched too, so a
        // buff for the enemy would add an entry and fail the test.
        Assert.That(given, Is.EqualTo(new[] { (Blue, script.drop_buff), (friend, script.drop_buff) }));
        // Only a chest shows effects, and both must be at its own place (12, 0, 9). An effect that
        // isn't found yields null and fails the check.
        if (kind == Unit.KIND.OBJECT_DESTROY)
            Assert.That(
                ((string[])["item_buff00", "oakTong_ef00_00"]).Select(effect =>
                    Loop.Scenes.Find(effect)?.Transform.Position), Is.All.EqualTo(new Vector3(12, 0, 9)));
    }

    [Test]
    public void Buff_from_a_chest_for_one_hero_goes_to_the_one_who_breaks_it()
    {
        var script = StageUnitScript.GET_LIST().First(one => one.IsHaveSoloDropBuff());
        var friend = Place(Quixote, true, 6, 9);
        // The friend breaks the chest, not Blue, so a buff that went to the first hero or to the
        // whole team would be noticed.
        var given = Break(script.id, by: friend, friend);
        Assert.That(given, Is.EqualTo(new[] { (friend, script.solo_drop_buff) }));
    }

    [Test]
    public void Opening_a_supply_box_is_logged_as_a_command()
    {
        var box = Place(StageUnitScript.SUPPLY_BOX_UNIT_ID, false, 12, 9);
        Place(Mob, false, 20, 9);
        Seconds(FrameTime);
        // The id is read while the box still stands, because the log entry is matched by it after
        // the kill.
        string id = box.Get<CommandName>()!.id;
        Kill(box, Blue);
        Command.close();
        Assert.That(UIDataManager.Instance.battleLog, Does.Contain($",36&{id}:"));
    }

    [Test]
    public void Buff_for_deaths_counts_only_those_of_the_other_team()
    {
        var victim = Place(Mob, false, 12, 9);
        Place(Mob, false, 20, 9);
        Seconds(FrameTime);
        PauseAI(victim);
        // Both sides carry the same buff. The victim is on Red's side, so its death raises Blue's
        // attack by 10 and leaves Red's at 0.
        foreach (var unit in (SceneObject[])[Blue, Red])
            Give(unit, Row(Unit.BUFF_KIND.BUFF_DEATH_GET_ATK, 10, timer: -1));
        Kill(victim, Blue);
        Assert.That(
            new[] { Blue, Red }.Select(unit =>
                unit.Get<ConditionBuffManager>()!.GetConditionValues((int)HeroBattleData.ENCHANT_TYPE.ATK)),
                Is.EqualTo(new[] { 10f, 0 }));
    }

    [TestCase(0.1f, "death_sits")] // As the last enemy, it shows its face.
    [TestCase(0.4f, "death_sits_down")]
    [TestCase(0.8f, "death_sits")]
    public void Unit_that_dies_on_the_ground_stays_there(float shareOfFall, string clip)
    {
        KnockDown(Red, Blue);
        Seconds(FrameTime);
        // Moving the clip by hand lets death meet the fall at an exact point. With a clip of 2
        // seconds and a share of 0.4, the unit dies 0.8 seconds into its fall.
        AnimationHandler(Red).aniDown!.Time = shareOfFall * AnimationHandler(Red).aniDown!.Length;
        // Hit is used instead of Kill because the death clip is chosen during the blow, and Kill
        // would run another frame before the check.
        Hit(Red, Blue, HP(Red));
        Assert.That(AnimationHandler(Red).aniDeath!.Name, Is.EqualTo(clip));
    }

    [Test]
    public void Summoned_units_are_not_revived_and_nobody_is_after_the_battle()
    {
        int revivals = 0;
        Command.Sent += (_, type, _) => revivals += type == Command.Type.commandRevival ? 1 : 0;
        SceneObject[] summons = [Summon(Blue), Summon(Red)];
        Seconds(FrameTime);
        // Red must come last, as the battle is declared over in its round. The two summoned units
        // before it die while the battle still goes on, so for them only being summoned can
        // prevent the revival.
        foreach (var unit in (SceneObject[])[.. summons, Red])
        {
            Give(unit, Row(Unit.BUFF_KIND.BUFF_REVIVAL, 50, value2: 1));
            // This makes sure that the buff works in principle; otherwise a missing revival would
            // prove nothing.
            Assert.That(Buffs(unit).IsPossibleRevival());
            Controller.isOver = unit == Red;
            Kill(unit, unit);
        }
        Assert.That((revivals, State(Red)), Is.EqualTo((0, ActorState.DEATH)));

        SceneObject Summon(SceneObject owner) =>
            Field.placementmanager.InitSummonObject(Mob, new(9, 0, 9), Quaternion.Identity, owner, owner)!;
    }

    [TestCase(303, true)]
    [TestCase(Keg, false)]
    public void Only_a_fence_with_a_time_limit_falls_by_itself(int id, bool falls)
    {
        var fence = Place(id, false, 12, 9);
        Seconds(FrameTime);
        // The fall is requested for both kinds, and only the one with a time limit obeys. It still
        // stands after 2.9 seconds and has fallen after 3.1.
        AnimationHandler(fence).StartFenceDeath();
        Seconds(2.9f);
        Assert.That(HP(fence), Is.GreaterThan(0));
        Seconds(0.2f);
        // A fallen fence may be removed already or still be there with no health. The test for
        // null comes first, so that the health of a removed object isn't read.
        Assert.That(fence == null || HP(fence) == 0, Is.EqualTo(falls));
    }

    /// <summary>
    /// Lets a unit destroy something that carries a buff. Returns which buffs the heroes and the enemy get.
    /// </summary>
    List<(SceneObject Unit, int Buff)> Break(int carrier, SceneObject by, SceneObject friend)
    {
        var chest = Place(carrier, false, 12, 9);
        Place(Mob, false, 20, 9); // Without another enemy the battle would be won.
        var given = new List<(SceneObject, int)>();
        // The handlers are attached before the kill, since the buffs are handed out during it and
        // would otherwise be missed.
        foreach (var unit in (SceneObject[])[Blue, friend, Red])
            Buffs(unit).onAddBuffEvent += buff => given.Add((unit, buff.Script.ID));
        Seconds(FrameTime);
        Kill(chest, by);
        return given;
    }
}
