/*
 * Tests how the teams register units and which units each query returns, depending on side, wave,
 * health and state. Place already registers a unit, so a test that needs another wave or role
 * takes it out with RemoveDieUnit and adds it again with AddBlueTeam or AddRedTeam.
 * Controller.wave and Controller.isScroll then decide which waves count. The largest test gives
 * its units names and compares the lists as text, which covers the order as well as the content.
 */
namespace Fablemarch.Game.Tests;

public sealed class TeamTests : BattleBed
{
    [Test]
    public void Units_are_numbered_in_the_order_of_their_creation()
    {
        var hero = Place(1, isBlue: true, 5, 7);
        var foe = Place(2, isBlue: false, 9, 7);
        var friend = Place(3, isBlue: true, 5, 9);
        Assert.That(new[] { hero, foe, friend }.Select(unit => unit.Get<CommandName>()!.id),
            Is.EqualTo(new[] { "0", "1", "2" }));
        // The blue team comes first here, although the foe was created before the friend.
        Assert.That(Teams.getAll(true, []), Is.EqualTo(new[] { hero, friend, foe }));
        // findUnit takes the template, not the number of creation: 2 finds the foe, whose command
        // id is "1".
        Assert.That((Teams.IsBlueTeam(friend, false), Teams.IsRedTeam(friend), Teams.findUnit(2), Teams.findUnit(3)),
            Is.EqualTo((true, false, foe, friend)));
        // Both the word "null" and an id that no unit has lead to null instead of an exception.
        Assert.That(
            (CommandManager.Instance.getTarget("1"), CommandManager.Instance.getTarget("null"),
                CommandManager.Instance.getTarget("7")), Is.EqualTo((foe, (SceneObject?)null, (SceneObject?)null)));
    }

    [Test]
    public void Only_units_of_the_current_wave_count()
    {
        var (now, later) = (Place(2, isBlue: false, 9, 7), Place(2, isBlue: false, 9, 9));
        // Taking the unit out and adding it again moves it to wave 3.
        Teams.RemoveDieUnit(later);
        Teams.AddRedTeam(later, isSummon: false, isLinkUnit: false, 3);
        var mobs = new List<SceneObject>();
        Teams.getNextMobs(mobs);
        Assert.That(mobs, Is.EqualTo(new[] { now }));
        mobs.Clear();
        // Controller.wave counts from 0 and the waves of units from 1, so the index 2 lets the
        // unit of wave 3 in, while the one of wave 0 stays.
        Controller.wave = 2;
        Teams.getNextMobs(mobs);
        Assert.That(mobs, Is.EqualTo(new[] { now, later }), "wave 0 belongs to every wave, and wave 3 has the index 2");
    }

    [Test]
    public void Destroyed_units_do_not_count_as_alive()
    {
        var (hero, foe) = (Place(1, isBlue: true, 5, 7), Place(2, isBlue: false, 9, 7));
        Assert.That((Teams.IsBlueTeamAllDeath(), Teams.IsRedTeamAllDeath()), Is.EqualTo((false, false)));
        foe.DestroyNow();
        hero.Get<StageUnitStatus>()!.SetHP(0);
        // The hero with 0 health is still listed, the destroyed foe is not, which leaves a count
        // of 1.
        Assert.That((Teams.IsBlueTeamAllDeath(), Teams.IsRedTeamAllDeath(), Teams.getAll(true, []).Count),
            Is.EqualTo((true, true, 1)));
    }

    [Test]
    public void Bystander_can_be_seen_but_nobody_waits_for_its_defeat()
    {
        var (hero, bystander) = (Place(1, isBlue: true, 5, 7), Place(1001, isBlue: false, 9, 7));
        Assert.That((Teams.getMobsExceptObjCount(), Teams.IsRedTeamAllDeath()), Is.EqualTo((1, false)));
        Teams.RemoveDieUnit(bystander);
        // The mark is set while the unit is out of the team, so it is in place when the unit is
        // added again.
        bystander.Get<StageAIHandler>()!.isLineOut = true;
        Teams.AddRedTeam(bystander, isSummon: false, isLinkUnit: false, 0);
        var found = new List<SceneObject>();
        Teams.GetLineOutMobs(found);
        // The bystander no longer counts as an enemy to defeat, yet it stays in getAll beside the
        // hero, which makes 2.
        Assert.That(
            (Teams.getMobsExceptObjCount(), Teams.IsRedTeamAllDeath(), found.Count, Teams.getAll(true, []).Count),
            Is.EqualTo((0, true, 1, 2)));
        Assert.That((Teams.GetMoveUnits([]), Teams.GetCast([])), Is.EqualTo((new[] { hero }, new[] { hero })));
    }

    [Test]
    public void Dead_units_are_listed_until_they_revive()
    {
        var one = Place(1, isBlue: true, 5, 7);
        var two = Place(3, isBlue: true, 5, 9);
        var foe = Place(2, isBlue: false, 9, 7);
        Assert.That(Teams.getBlueLastDie(), Is.Null);
        // The foe is added last, but the next check expects two, because units of the red team do
        // not enter this list.
        foreach (var unit in new[] { one, two, foe }) Teams.addBlueDie(unit);
        Assert.That(Teams.getBlueLastDie(), Is.EqualTo(two));
        Teams.removeBlueDie(two);
        Assert.That(Teams.getBlueLastDie(), Is.EqualTo(one));
    }

    /// <summary>
    /// Places units in each state that decides whether one of the lists contains them, and checks all lists.
    /// </summary>
    [Test]
    public void Each_list_contains_exactly_its_units()
    {
        const int Hero = 3, Foe = 1001, Boss = 1004, Box = 301, Window = 9370, Bell = 14001, Ally = 401, Helper = 211;
        var names = new Dictionary<SceneObject, string>();
        var hero = Put("hero", Hero, isBlue: true);
        Put("dead", Hero, isBlue: true).Get<StageUnitStatus>()!.SetHP(0);
        Put("away", Hero, isBlue: true).Active = false;
        Put("pet", Foe, isBlue: true, isSummon: true);
        // Stands at x = 40, far from the others at 8. It differs from the pet in its place alone,
        // and is therefore missing from the targets and the cast.
        Put("stray", Foe, isBlue: true, x: 40, isSummon: true);
        Put("ally", Ally, isBlue: true, isLinkUnit: true);
        Put("helper", Helper, isBlue: true, wave: 1, isStarted: false, prepare: mind => mind.SetMobItem());
        Put("companion", Helper, isBlue: true, wave: 3, prepare: mind => mind.SetMobItem());
        Put("foe", Foe, wave: 1);
        Put("waiting", Foe, wave: 1, isStarted: false);
        // The state is set after Put, because Put ends with playIdle, which would replace it.
        Put("entering", Foe, wave: 1).Get<StageAnimationHandler>()!.SetState(ActorState.COME, []);
        Put("fallen", Foe, wave: 1).Get<StageUnitStatus>()!.SetHP(0);
        Put("bystander", Foe, wave: 1, prepare: mind => mind.isLineOut = true);
        Put("bell", Bell, wave: 1);
        Put("box", Box, wave: 1);
        Put("window", Window, wave: 1);
        Put("boss", Boss, wave: 1, isStarted: false);
        Put("later", Foe, wave: 2, isStarted: false);
        // Differs from the unit before it in the early spawn alone, which is what puts it in the
        // list of prepared units.
        Put("early", Foe, wave: 2, isStarted: false, prepare: mind => mind.Spawn.Set(1, 0, 0, isEarly: true));
        // Destroyed at once, so it must not turn up in any list below.
        Put("gone", Foe, wave: 1).DestroyNow();

        Assert.Multiple(() =>
        {
            Check("blue team", "hero dead ally helper companion", list => Teams.GetBlueTeam(false, list));
            // Units of later waves and dead ones are included here, while the inactive one, the
            // window and the destroyed one are not.
            Check("everybody",
                "hero dead pet stray ally helper companion foe waiting entering fallen bystander bell box boss later early", list => Teams.getAll(true, list));
            // The inactive hero counts as living here, although the two lists before leave it out.
            Check("living of the blue team", "hero away pet stray ally helper companion",
                list => Teams.GetBlueTeamPassiveTarget(true, list));
            Check("targets in the blue team", "hero pet ally companion",
                list => Teams.GetBlueTeamTarget(null, true, true, list));
            Check("targets in the red team", "foe bell", list => Teams.GetRedTeamTarget(null, false, true, list));
            Check("boxes for a hero", "box", list => list.AddRange(Teams.getTargetBoxs(hero)));
            Check("wave", "foe waiting entering fallen bystander bell box window boss", Teams.GetRedTeamWaveStart);
            // Compared with the list before, just the fallen unit is gone; those that have not
            // started yet remain.
            Check("living of the wave", "foe waiting entering bystander bell box window boss", Teams.getNextMobs);
            Check("in the picture", "hero dead ally helper companion foe entering fallen bystander bell",
                Teams.getAllInCameraOut);
            Check("cast", "hero pet ally helper companion foe waiting entering bell boss", list => Teams.GetCast(list));
            Check("fallen", "dead fallen", list => Teams.GetFallen(list));
            Check("who walks on", "hero pet stray helper companion", list => Teams.GetMoveUnits(list));
            Check("bystanders", "bystander", Teams.GetLineOutMobs);
            Check("clockwork", "bell", Teams.GetAutoSkillMobs);
            Check("left behind", "bell box", Teams.GetRemainObjects);
            // The helper is on the blue side but belongs to wave 1, so it enters together with the
            // enemies; the companion of wave 3 does not.
            Check("who enters", "foe waiting entering bystander bell box helper",
                list => Teams.getInvisibleMobs(list, isOnlyPreloading: false));
            Check("who is prepared", "early", list => Teams.getInvisibleMobs(list, isOnlyPreloading: true));
        });

        // Fills a new list and compares the names in order. A unit that did not come from Put has
        // no name and makes the lookup throw.
        void Check(string what, string expected, Action<List<SceneObject>> fill)
        {
            var list = new List<SceneObject>();
            fill(list);
            Assert.That(string.Join(' ', list.Select(unit => names[unit])), Is.EqualTo(expected), what);
        }

        // Places a unit and registers it anew with the given wave and role. The caller may change
        // the returned unit further, for instance its health, after all steps here are done.
        SceneObject Put(string name, int id, bool isBlue = false, float x = 8, int wave = 0, bool isSummon = false,
            bool isLinkUnit = false, bool isStarted = true, Action<StageAIHandler>? prepare = null)
        {
            var unit = Place(id, isBlue, x, 7);
            Loop.Advance(0);
            var mind = unit.Get<StageAIHandler>()!;
            // Runs before the unit is added to its team, so that the team sees the marks that it
            // sets.
            prepare?.Invoke(mind);
            Teams.RemoveDieUnit(unit);
            if (isBlue) Teams.AddBlueTeam(unit, isSummon, isLinkUnit, wave);
            else Teams.AddRedTeam(unit, isSummon, isLinkUnit, wave);
            // A started unit gets its AI switched on and paused at once, so it counts as started
            // but does not act by itself. The others keep the state that Place left them in.
            if (isStarted)
            {
                mind.startAI();
                mind.isPause = true;
                unit.Get<StageAnimationHandler>()!.playIdle();
            }
            names[unit] = name;
            return unit;
        }
    }

    [Test]
    public void Next_section_counts_while_the_heroes_walk_there_and_the_next_round_in_a_defence()
    {
        const int Boss = 1004;
        foreach (int wave in (int[])[2, 3])
        {
            var boss = Place(Boss, isBlue: false, 9, 7);
            Teams.RemoveDieUnit(boss);
            Teams.AddRedTeam(boss, isSummon: false, isLinkUnit: false, wave);
        }
        Assert.That((Teams.isExistBoss(), Teams.getBossCount()), Is.EqualTo((false, 0)));
        // While the heroes walk on, a boss ahead is reported as existing, but it is not yet
        // counted.
        Controller.isScroll = true;
        Assert.That((Teams.isExistBoss(), Teams.getBossCount()), Is.EqualTo((true, 0)));

        GameMaster.Instance.LoadedScene = GameMaster.SceneType.WARISLAND_DEFENCE;
        var last = Place(1, isBlue: false, 12, 7);
        Teams.RemoveDieUnit(last);
        // The bosses of waves 2 and 3 are still registered, and isScroll is still true, yet in a
        // defence they do not keep the round going.
        Assert.That(Teams.IsRedTeamAllDeath(), Is.True, "these enemies belong to later rounds");
        Teams.AddRedTeam(last, isSummon: false, isLinkUnit: false, 1);
        Assert.That(Teams.IsRedTeamAllDeath(), Is.False);
    }
}
