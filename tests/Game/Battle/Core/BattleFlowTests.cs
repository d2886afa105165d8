/*
 * Plays whole battles on a test field, from the entry of the heroes over the walk between sections
 * to the result. Most tests place units with Heroes and Mob, set up the stage, call Begin and then
 * wait with Until for a condition, killing units with Fell where the course of the battle requires
 * it. Sections are 24 wide along x and are counted from 0 by Controller.wave.
 * Controller.isAllArrive is false while the heroes walk to the next one, and Course.Result stays
 * null until the battle has been decided and closed.
 */
namespace Fablemarch.Game.Tests;

public sealed class BattleFlowTests : BattleBed
{
    const int Gingerbread = 211, Escort = 401;

    static MapJsonManager.StageData Stage => BattleContext.MapSettings.stage!;

    TestStageController Course => (TestStageController)Controller;

    [Test]
    public void Battle_with_three_sections_is_played_to_the_victory()
    {
        var camera = BattleContext.Camera.Transform;
        var heroes = Heroes(3);
        var scenery = new SceneObject("stage_1_things");
        // The number in the name ties each hut to a section. Six are needed, because the checks
        // look up to four sections ahead, and the last look is from section 1 to hut 5.
        SceneObject[] huts = [.. Enumerable.Range(0, 6).Select(section => new SceneObject($"hut_{section}", scenery))];
        Field.worldMapSettingManager = scenery.Add<WorldMapSettingManager>();
        for (int section = 0; section < 3; section++) Mob(section);
        Stage.WC = 3;
        Begin();
        Controller.SetStartSection();
        for (int section = 0; ; section++)
        {
            Assert.That((Controller.wave, camera.Position.X), Is.EqualTo((section, 24f * section)));
            // A won section shows itself by the heroes setting off, but after the last one there
            // is no walk, so only isOver ends the wait.
            Until(() => !Controller.isAllArrive || Controller.isOver, "the section is won");
            if (section == 2) break;
            double left = Loop.Clock.Now;
            // The camera must stop exactly at the start of the section, since a small deviation
            // would let the wait run out.
            Until(() => camera.Position.X == 24 * (section + 1), "the camera is there");
            Assert.That(Loop.Clock.Now - left, Is.EqualTo(2.67).Within(0.1));
            Until(() => Controller.isAllArrive, "everybody has arrived");
            Assert.That(heroes.Select(hero => hero.Transform.Position.X), Is.All.GreaterThan(24 * (section + 1)));
            Assert.That((huts[section + 1].Active, huts[section + 4].Active), Is.EqualTo((true, true)),
                "scenery around the heroes and far ahead");
        }
        Assert.That(huts[0].Active, Is.False, "the scenery behind them is hidden");
        // The result comes later than isOver, so it needs a wait of its own.
        Until(() => Course.Result != null, "the result");
        Assert.That((Course.Result, CommandManager.Instance.commandMode),
            Is.EqualTo(((bool?)true, CommandManager.Mode.CLIENT)), "the log is closed");
        Assert.That(heroes.Any(hero => hero.Active), Is.False, "the heroes have left");
    }

    [Test]
    public void Battle_is_lost_with_the_last_hero()
    {
        var heroes = Heroes(2);
        // This unit fights for the blue team without being a hero, and it is still alive when the
        // battle is lost.
        Place(Gingerbread, isBlue: true, 3, 3);
        Mob(0);
        Begin();
        Fell(heroes[0]);
        Seconds(1);
        Assert.That(Controller.isOver, Is.False);
        Fell(heroes[1]);
        Until(() => Course.Result != null, "the result");
        Assert.That(Course.Result, Is.False, "other units of the team don't count");
    }

    [Test]
    public void Heroes_who_die_between_two_sections_have_lost()
    {
        var heroes = Heroes(2);
        var mob = Mob(0);
        Mob(1);
        Stage.WC = 2;
        Begin();
        Fell(mob);
        // The deaths must fall into the walk, when the first section is already won and the second
        // hasn't begun.
        Until(() => !Controller.isAllArrive, "the heroes start to move");
        foreach (var hero in heroes) Fell(hero);
        Until(() => Course.Result != null, "the result");
        Assert.That(Course.Result, Is.False);
    }

    [Test]
    public void Escort_who_dies_between_two_sections_loses_the_battle()
    {
        Heroes(2);
        var escort = Place(Escort, isBlue: true, 3, 3);
        var mob = Mob(0);
        Mob(1);
        Stage.WC = 2;
        Begin();
        Fell(mob);
        Until(() => !Controller.isAllArrive, "the heroes start to move");
        // Both heroes are alive at this moment, so the defeat comes from the escort alone.
        Fell(escort);
        Until(() => Course.Result != null, "the result");
        Assert.That(Course.Result, Is.False);
    }

    [Test]
    public void Heroes_walk_on_through_an_empty_section()
    {
        Heroes(2);
        var mob = Mob(0);
        // Section 1 stays empty. The test kills only the first enemy; the heroes have to pass the
        // empty section and beat the last enemy by themselves.
        Mob(2);
        Stage.WC = 3;
        Begin();
        Fell(mob);
        Until(() => Course.Result != null, "the result");
        Assert.That((Course.Result, Controller.wave), Is.EqualTo(((bool?)true, 2)));
    }

    [Test]
    public void Early_victory_over_the_last_wave_counts_when_the_wave_is_due()
    {
        Heroes(1);
        var mob = Mob(0);
        Stage.WC = 2;
        Stage.WT = 5;
        Course.IsInWaves = true;
        Begin();
        Seconds(3);
        Fell(mob);
        // No enemy is left now, but the last wave hasn't come yet, so the battle must not be over;
        // the victory is given only when wave has reached 1.
        Seconds(1);
        Assert.That(Controller.isOver, Is.False);
        Until(() => Course.Result != null, "the result");
        Assert.That((Course.Result, Controller.wave), Is.EqualTo(((bool?)true, 1)));
    }

    [Test]
    public void Heroes_enter_and_the_clock_starts_after_one_and_a_half_seconds()
    {
        var heroes = Heroes(2);
        foreach (var hero in heroes)
        {
            // The heroes begin hidden and with 1 health, so that the scene has to show them and to
            // heal them.
            hero.Active = false;
            hero.Get<StageUnitStatus>()!.SetHP(1);
        }
        BattleContext.Heroes.playHeroScene();
        // The battle counts as started at once, whereas the clock follows only between 1.4 and 1.6
        // seconds later.
        Assert.That((heroes.All(hero => hero.Active), Controller.isStart), Is.EqualTo((true, true)));
        Seconds(1.4f);
        Assert.That(Field.gameTimeManager.IsBattleStart(), Is.False);
        Seconds(0.2f);
        Assert.That(Field.gameTimeManager.IsBattleStart());
        Seconds(1);
        Assert.That(heroes.Select(hero => hero.Get<StageUnitStatus>()!.curHp),
            Is.EqualTo(heroes.Select(hero => hero.Get<StageUnitStatus>()!.GetBaseHP())));
    }

    [Test]
    public void Hero_who_leaves_returns_to_a_free_place()
    {
        var roster = BattleContext.Heroes;
        var hero = Heroes(1)[0];
        Mob(0);
        Begin();
        Seconds(0.5f);
        roster.ChangeHero(hero, isIn: false, isCenter: false);
        Assert.That(hero.Active, Is.False);
        Seconds(1);
        // Set while the hero is away, so the hero can only get the pause by taking it over on
        // return.
        roster.isAllPause = true;
        roster.ChangeHero(hero, isIn: true, isCenter: false);
        Assert.That((hero.Active, Controller.IsInSectionRange(hero.Transform.Position)), Is.EqualTo((true, true)));
        Seconds(3);
        Assert.That(hero.Get<StageAIHandler>()!.isPause, "the AI is paused like that of all others");
        // After the end of the battle the request to leave is ignored and the hero stays.
        Controller.isOver = true;
        roster.ChangeHero(hero, isIn: false, isCenter: false);
        Assert.That(hero.Active);
    }

    [Test]
    public void New_unit_never_appears_where_another_stands()
    {
        var hero = Heroes(1)[0];
        // The first place is taken by the hero, the second is free, and the third is refused
        // because x = 30 lies beyond the section, which ends at 24.
        Assert.That(
            (Controller.IsEmptyPosition(hero.Transform.Position, 0.5f), Controller.IsEmptyPosition(new(20, 0, 3), 0.5f),
                Controller.IsEmptyPosition(new(30, 0, 3), 0.5f)),
            Is.EqualTo((false, true, false)));
        // A collider this large covers the whole section, so no place is free, and the middle of
        // the section, 12 and 7.5, is returned instead.
        var full = new SceneObject("Full").Add<Collider>();
        full.Size = new(100, 100);
        Assert.That(Controller.GetRandomPosition(hero, isIn: true, isCenter: false),
            Is.EqualTo(new Vector3(12, 0, 7.5f)));
    }

    [Test]
    public void Points_of_a_battle_are_returned_as_a_formula()
    {
        GameMaster.Instance.SelectedBattle.IsChallenge = true;
        GameMaster.Instance.SelectedBattle.StageNow = 3;
        StageUnitStatus[] heroes = [.. Heroes(5).Append(Place(7, isBlue: true, 8, 7))
            .Select(hero => hero.Get<StageUnitStatus>()!)];
        // The fifth hero is dead: it is missing from the count of survivors, but its kills and
        // damage still count.
        heroes[4].SetHP(0);
        foreach (var hero in heroes[3..])
        {
            hero.UpdateStat(UnitStat.KILL_COUNT, 2);
            hero.UpdateStat(UnitStat.SKILL_GIVE_DAMAGE, 600);
            hero.UpdateStat(UnitStat.COMMON_GIVE_DAMAGE, 17);
            hero.UpdateStat(UnitStat.SKILL_GET_DAMAGE, 50);
            hero.UpdateStat(UnitStat.COMMON_GET_DAMAGE, 3);
        }
        Field.gameTimeManager.SetTimeLimit(12.01f);
        // 12.01 seconds are rounded up to 13, and four of the five heroes live. Two of them have 2
        // kills each, which gives 4, and damage of 2 × (600 + 17) = 1234 given and 2 × (50 + 3) =
        // 106 taken. With the sixth unit there would be 6 kills.
        Assert.That(Controller.calculationResultPoint(), Is.EqualTo("(13*100+4*10000+4*100+1234+106)*1.2"),
            "the sixth hero belongs to the other lineup");
    }

    [Test]
    public void Heroes_lose_when_the_time_is_over_even_if_they_are_alive()
    {
        var heroes = Heroes(2);
        // So much health keeps the heroes from winning before the time is over.
        Mob(0).Get<StageUnitStatus>()!.herodata.Hp = 10_000_000;
        Field.gameTimeManager.UpdateTimeEvent += Field.gameTimeManager.UpdateTime;
        Field.gameTimeManager.SetTimeLimit(2);
        Begin();
        Seconds(1.9f);
        Assert.That(Controller.isOver, Is.False);
        Until(() => Controller.isOver, "the time is over");
        // Nobody has killed the heroes; the end of the time itself must put them into the state of
        // death.
        Seconds(0.5f);
        Assert.That(heroes.Select(hero => hero.Get<StageAnimationHandler>()!.GetNowState()),
            Is.All.EqualTo(ActorState.DEATH));
        Until(() => Course.Result != null, "the result");
        Assert.That((Course.Result, BattleContext.Display!.Object.Get<Group>()?.Touchable),
            Is.EqualTo(((bool?)false, (bool?)false)), "no control reacts any more");
    }

    [Test]
    public void Boss_is_introduced_when_the_heroes_reach_it()
    {
        const int Oven = 1004;
        Heroes(2);
        var mob = Mob(0);
        var boss = Place(Oven, isBlue: false, 42, 7);
        // Place has already put the boss into a team, so it is taken out and added again for the
        // second section, whose number is 2 here because AddRedTeam counts from 1.
        Teams.RemoveDieUnit(boss);
        Teams.AddRedTeam(boss, isSummon: false, isLinkUnit: false, 2);
        (Teams.boss, Stage.WC) = (boss, 2);
        Begin();
        Fell(mob);
        Assert.That(Controller.IsBossToCome, Is.False, "there is no boss in the first section");
        Until(() => Field.bossAppearUI!.Active, "the banner of the boss");
        Assert.That(Controller.IsBossToCome);
        // During the introduction the battle interface is switched off, and it must return
        // together with the end of the banner.
        Assert.That((Controller.wave, Controller.isPlayingBossDirection, Field.BattleUICanvas.Enabled),
            Is.EqualTo((1, true, false)));
        Assert.That(Field.bossAppearUI!.FindInChildrenWithName<Label>("Name")!.Text,
            Is.EqualTo(boss.Get<StageUnitStatus>()!.getUnit().name));
        Until(() => !Field.bossAppearUI!.Active, "the banner of the boss disappears");
        Assert.That((Controller.isPlayingBossDirection, Field.BattleUICanvas.Enabled), Is.EqualTo((false, true)));
        Assert.That(Controller.IsBossToCome, Is.False);
        // The boss may begin to fight only some time after its banner has gone, so this is awaited
        // separately.
        Until(() => boss.Get<StageAIHandler>()!.isAIStart, "the boss fights");
    }

    [Test]
    public void Everybody_walks_steadily_to_the_next_section_and_stays_there()
    {
        const int Wolf = 1001;
        const float Speed = 6;
        var units = Heroes(3);
        // This hero looks backwards at first and has to turn round without walking the wrong way.
        units[1].Transform.LocalEuler = new(0, 270, 0);
        var first = Mob(0);
        // The enemy in the second section must survive, or the battle would end while the places
        // are still being watched.
        Mob(1).Get<StageUnitStatus>()!.herodata.Hp = 10_000_000;
        Stage.WC = 2;
        Begin();
        // A summoned unit that joins after the start has to walk along like the heroes.
        units.Add(
            Field.placementmanager.InitSummonObject(Wolf, new(5, 0, 9), Quaternion.Identity, units[0], units[0])!);
        Fell(first);
        Until(() => !Controller.isAllArrive, "the heroes start to move");
        // Compares the places frame by frame: nobody may go back by more than 0.05 or advance by
        // more than a tenth above the speed of 6, which would be a jump.
        for (var before = Places(); !Controller.isAllArrive; before = Places())
        {
            Loop.Advance(FrameTime);
            Assert.That(Places().Zip(before, (now, then) => now - then),
                Is.All.InRange(-0.05f, Speed * 1.1f * FrameTime));
        }
        for (int i = 0; i < 5; i++)
        {
            // The second section reaches from 24 to 48, less half a metre at each edge. The places
            // are checked five times over two seconds.
            Assert.That(Places(), Is.All.InRange(24.5f, 47.5f));
            Seconds(0.5f);
        }

        // The order is that of units, so Zip compares each unit with itself.
        float[] Places() => [.. units.Select(unit => unit.Transform.Position.X)];
    }

    /// <summary>
    /// The inside reaches from 0.5 to 23.5 along x and from 0.5 to 14.5 along z. The same point 24
    /// further on must be outside, because only the current section counts.
    /// </summary>
    [TestCase(0.4f, 7, false)]
    [TestCase(0.6f, 7, true)]
    [TestCase(23.4f, 7, true)]
    [TestCase(23.6f, 7, false)]
    [TestCase(12, 0.4f, false)]
    [TestCase(12, 0.6f, true)]
    [TestCase(12, 14.4f, true)]
    [TestCase(12, 14.6f, false)]
    public void Section_ends_half_a_metre_before_its_edges(float x, float z, bool isInside) =>
        Assert.That((Controller.IsInSectionRange(new(x, 0, z)), Controller.IsInSectionRange(new(x + 24, 0, z))),
            Is.EqualTo((isInside, false)));

    /// <summary>
    /// Places heroes with the IDs 1, 2 and so on in a row at x = 4, three apart along z, and
    /// registers each place under the index of its hero.
    /// </summary>
    List<SceneObject> Heroes(int count)
    {
        var heroes = new List<SceneObject>();
        for (int i = 0; i < count; i++)
        {
            heroes.Add(Place(1 + i, isBlue: true, 4, 4 + i * 3, rank: 200));
            Field.placementmanager.SetHeroVecs(heroes[i].Transform.LocalPosition, i);
        }
        return heroes;
    }

    /// <summary>
    /// Places an enemy at x = 14 within the section and moves it to that section's list. Mob(1)
    /// stands at x = 38 and is registered under 2, as the teams count sections from 1.
    /// </summary>
    SceneObject Mob(int section)
    {
        var mob = Place(Gingerbread, isBlue: false, 24 * section + 14, 7);
        Teams.RemoveDieUnit(mob);
        Teams.AddRedTeam(mob, isSummon: false, isLinkUnit: false, section + 1);
        return mob;
    }

    /// <summary>
    /// Lets one frame pass for the units placed before, then starts the clock and the first
    /// section. Tests prepare units and stage settings before this call.
    /// </summary>
    void Begin()
    {
        Loop.Advance(FrameTime);
        Field.gameTimeManager.StartBattle();
        Controller.StartPlay(0);
    }

    /// <summary>
    /// Takes more health than the units killed here have, and then asks the handler to check for
    /// death, which starts the dying.
    /// </summary>
    static void Fell(SceneObject unit)
    {
        unit.Get<StageUnitStatus>()!.updateCurrentHP(1_000_000);
        unit.Get<StageAnimationHandler>()!.checkDie(null);
    }

    /// <summary>
    /// Advances frame by frame until the condition holds, and not at all if it already does. After
    /// 60 seconds of frames the test fails with the given text, so a battle that hangs can't block
    /// the run.
    /// </summary>
    void Until(Func<bool> holds, string what)
    {
        for (float t = 0; !holds(); t += FrameTime)
        {
            if (t > 60) Assert.Fail($"after a minute this hasn't happened: {what}");
            Loop.Advance(FrameTime);
        }
    }
}
