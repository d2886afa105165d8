/*
 * Compares what each kind of battle answers to the same questions: its name and ranking page,
 * handicaps, length of a series, price and question before the start. Most of these answers come
 * from a BattleMode, which BattleMode.Get looks up by scene type or by lineup. The modes read the
 * selected stage, boss, round or grade from the singletons of the game, so a test writes its state
 * there first and asks afterwards. Other tests cover the rules around a battle, such as chain
 * attacks, unlocked stages, the clocks of a defence and free places on the field.
 */
using static Fablemarch.Battle.GameMaster.SceneType;

namespace Fablemarch.Game.Tests;

/// <summary>What differs between the kinds of battle.</summary>
public sealed class BattleModeTests : BattleBed
{
    static GameMaster Master => GameMaster.Instance;

    /// <summary>
    /// Runs before each test, because the names of the modes below depend on these selections:
    /// grade 5 appears as "105%" in the name of a tombstone battle and round 30 as "30" in that of
    /// a defence.
    /// </summary>
    [SetUp]
    public void SelectBattles()
    {
        Master.SelectedBattle.StageID = 3;
        Master.SelectedBattle.SummonTarget = new(9420, Rank: 4, Health: []);
        LineupManager.Instance.tombstoneGrade = 5;
        DefenceManager.Instance.SetStartRound(30);
    }

    /// <summary>
    /// An empty level fits any name, because EndsWith("") is true. Those rows therefore check only
    /// the page.
    /// </summary>
    [TestCase(STAGE, "", 1, 2, 0)]
    [TestCase(LEAGUE, "", 2, 3, 0)]
    [TestCase(WARISLAND_SUMMON, "B", 4, 2, 3)]
    [TestCase(WARISLAND_DEFENCE, "30", 3, 2, 0)]
    [TestCase(FRIENDLY, "", 2, 0, 0)]
    [TestCase(TOMBSTONE, "105%", 1, 0, 0)]
    public void Result_names_its_battle_and_leads_to_the_lineups_of_other_players(GameMaster.SceneType type,
        string level, int book, int first, int second)
    {
        var mode = BattleMode.Get(type);
        Assert.That((mode.Name.EndsWith(level), mode.Page(new() { league_grade = "B" })),
            Is.EqualTo((true, new LineupRankingPage(book, first, second))), mode.Name);
    }

    /// <summary>
    /// The first three rows belong together: hero 3 is resting and has half the health in a league,
    /// hero 2 isn't resting, and a friendly match ignores the rest. In a defence, unit 2001 gets
    /// 0.4 of its attack and defence while 1004 keeps all.
    /// </summary>
    [TestCase(LEAGUE, 3, 0.5f, 1)]
    [TestCase(LEAGUE, 2, 1, 1)]
    [TestCase(FRIENDLY, 3, 1, 1)]
    [TestCase(WARISLAND_DEFENCE, 2001, 1, 0.4f)]
    [TestCase(WARISLAND_DEFENCE, 1004, 1, 1)]
    public void Some_modes_weaken_tired_heroes_or_the_many_monsters(GameMaster.SceneType type, int unit, float health,
        float strength)
    {
        LineupManager.Instance.SetLeagueRest("3");
        // The four factors are health, attack, defence and damage. The unit belongs to the other
        // side, so the rest that was set above also counts for opponents.
        Assert.That(BattleMode.Get(type).HandicapOf(new(unit, 1, 0) { IsOwn = false }, isBlue: false),
            Is.EqualTo(new Handicap(health, strength, strength, 1)));
    }

    /// <summary>
    /// The length includes the battle that is about to begin, so a length of 10 allows nine more.
    /// </summary>
    [TestCase(499, false, 10)]
    [TestCase(5999, false, 15)]
    [TestCase(6000, true, 30)]
    public void Series_is_longer_for_advanced_players_and_with_a_pass(int exp, bool hasPass, int length)
    {
        UserData.Instance.Exp = exp;
        if (hasPass) UserData.Instance.SuperPassTime = ServerTime.Now.AddHours(1);
        var (series, mode) = (new BattleSeries(), BattleMode.Get(STAGE));
        // At the limit, More returns nothing above zero but keeps the number that was reached;
        // otherwise Left couldn't equal the count of this loop.
        int more = 0;
        while (series.More(mode) > 0) more++;
        // The calls run from left to right, and Less must come after Left because it lowers the
        // number: for a length of 10, they give 9, 9 and 8. The league has its own number, which
        // is still 0.
        Assert.That((more, series.Left(mode), series.Less(mode), series.Left(BattleMode.Get(LEAGUE))),
            Is.EqualTo((length - 1, length - 1, length - 2, 0)));
        // The stored wish of 50 is above each limit in the cases. After Forget, the series reads
        // it again and cuts it to the limit, for example to 9 for a length of 10.
        SettingManager.Instance.SetLastRetryCount(LineupManager.KIND.WORLD, 50);
        series.Forget();
        Assert.That(series.Left(mode), Is.EqualTo(length - 1),
            "the length that the player chose before, within the limit");
    }

    /// <summary>
    /// Only the world lineup is shared by two modes, so the flag decides there. The league row sets
    /// the flag, too, and shows that it has no effect on that lineup. MAX is no real lineup and
    /// ends in UIFLOW.
    /// </summary>
    [TestCase(LineupManager.KIND.WORLD, false, STAGE)]
    [TestCase(LineupManager.KIND.WORLD, true, TOMBSTONE)]
    [TestCase(LineupManager.KIND.LEAGUE, true, LEAGUE)]
    [TestCase(LineupManager.KIND.DEFENCE, false, WARISLAND_DEFENCE)]
    [TestCase(LineupManager.KIND.MAX, false, UIFLOW)]
    public void Lineup_belongs_to_a_mode(LineupManager.KIND lineup, bool isTombstone, GameMaster.SceneType type) =>
        Assert.That(BattleMode.Get(lineup, isTombstone).Type, Is.EqualTo(type));

    /// <summary>
    /// With two more battles, the text names three, because the first one counts. Three league
    /// battles cost 1,800 and not 3 × 400 = 1,200, so the price of a battle isn't constant within a
    /// series.
    /// </summary>
    [TestCase(STAGE, 0, "INVALID_LINEUP", "")]
    [TestCase(STAGE, 2, "PLAY_AUTO_BATTLE", "")]
    [TestCase(LEAGUE, 0, "LEAGUE_START_QUESTION_DESC", "400")]
    [TestCase(LEAGUE, 2, "PLAY_AUTO_BATTLE", "1,800")]
    public void Player_confirms_prices_and_series_before_a_battle(GameMaster.SceneType type, int more, string text,
        string price)
    {
        (UserRecord.Instance.LeagueTry, UserData.Instance.Gold) = (2, 5000);
        Master.Series.Set(BattleMode.Get(type), more);
        Master.AskToBegin(type);
        var box = Loop.Scenes.Get<PopupMessage>()!;
        // The box is asked for a price only if the case expects one. Without a series, the price
        // itself fills the text.
        Assert.That((box.Desc!.Text, price == "" ? "" : box.ResourcePrice[0].Text),
            Is.EqualTo((Lang.Format(text, more > 0 ? more + 1 : price), price)));
    }

    [Test]
    public void Chain_attack_of_a_match_needs_heroes_of_the_same_side()
    {
        // Joan fights on both sides, so her ID alone doesn't tell which object is meant.
        const int Joan = 3, Siegfried = 2, Quixote = 5;
        var match = new SceneObject("Match").Add<LeagueHeroManager>();
        match.init();
        SceneObject Enter(int id, int place)
        {
            // The place decides the side: 0 and 1 are blue here, 5 and 6 are red. It also moves
            // each hero along the field, so that no two stand on the same spot.
            var hero = Place(id, isBlue: place < LineupManager.MEMBEM_MAX, 4 + place, 7);
            match.setHeros(hero, place);
            return hero;
        }
        var joan = Enter(Joan, 0);
        var siegfried = Enter(Siegfried, 1);
        var other = Enter(Joan, 5);
        var quixote = Enter(Quixote, 6);
        // The answer keeps the order of the requested IDs, not that of the places, and a zero
        // leaves a null in its slot.
        Assert.That(match.GetChainAttackers([Siegfried, 0, Joan], isBlue: true, LineupManager.ENEMY.LEAGUE),
            Is.EqualTo(new[] { siegfried, null, joan }));
        Assert.That(match.GetChainAttackers([Joan, 0, Quixote], isBlue: false, LineupManager.ENEMY.LEAGUE),
            Is.EqualTo(new[] { other, null, quixote }));
        // The chain choice "0,0,0" of this opponent is empty, so the match itself must find
        // attackers for the red side.
        LineupManager.Instance.SetEnemyLineup(LineupManager.ENEMY.LEAGUE, "Momo",
            [new() { id = Joan, r = 30 }, new() { id = Quixote, r = 30 }], [0, 1], "0,0,0");
        // OfType drops the null slots. The subset rules out the blue Joan, who has the same ID as
        // a red hero.
        Assert.That(match.GetChainAttackers([0, 0, 0], isBlue: false, LineupManager.ENEMY.LEAGUE).OfType<SceneObject>(),
            Is.Not.Empty.And.SubsetOf(new[] { other, quixote }),
            "an opponent without a choice gets the first possible chain attack");
        // The own side gets no such replacement: without a choice, its three slots stay empty.
        Assert.That(match.GetChainAttackers([0, 0, 0], isBlue: true, LineupManager.ENEMY.LEAGUE),
            Is.EqualTo(new SceneObject?[] { null, null, null }));
    }

    /// <summary>
    /// GetStartSection has no parameter and takes the stage from LineupManager, which must be set
    /// before the call.
    /// </summary>
    [TestCase(1, 5)]
    [TestCase(2, 2)]
    [TestCase(15, 2)]
    [TestCase(99, 5)]
    public void Tombstone_battle_takes_place_where_its_stage_has_most_room(int stage, int section)
    {
        LineupManager.Instance.tombstoneWorldStage = stage;
        Assert.That(TombstonePlayController.GetStartSection(), Is.EqualTo(section));
    }

    [Test]
    public void Stage_opens_when_the_one_before_it_is_complete()
    {
        // The array holds the answers from before the change, because the next line alters what
        // IsUnlockStage returns.
        bool[] before = [Master.IsUnlockStage(1), Master.IsUnlockStage(2), Master.IsUnlockStage(3)];
        // One more than the number of substages means that the last one is won. This opens stage
        // 2, but not stage 3, whose predecessor is still incomplete.
        UserData.Instance.SetStageNow(1, StageDataScript.GET(1)!.SubStageCount + 1);
        Assert.That(before.Append(Master.IsUnlockStage(2)).Append(Master.IsUnlockStage(3)),
            Is.EqualTo(new[] { true, false, false, true, false }));
    }

    /// <summary>
    /// 1 of 1000 is 0.1 percent and would be cut to 0, which is kept for a dead colossal; so it
    /// becomes 1.
    /// </summary>
    [TestCase(0, 0)]
    [TestCase(1, 1)]
    [TestCase(500, 50)]
    public void Living_colossal_has_at_least_one_percent_of_its_health(int health, int percent) =>
        Assert.That(Master.GetSummonHPRate(health, 1000), Is.EqualTo(percent));

    [Test]
    public void Battle_belongs_to_a_series_if_it_follows_another_or_another_will_follow()
    {
        // The second flag of Begin tells whether the player started this battle. The steps are a
        // single battle (no series), a first battle with one to follow, and the last one, which
        // has none left but follows another.
        var (series, mode) = (Master.Series, BattleMode.Get(STAGE));
        var auto = new List<bool>();
        foreach (var (left, isStart) in (ReadOnlySpan<(int, bool)>)[(0, true), (1, true), (0, false)])
        {
            series.Set(mode, left);
            series.Begin(mode, isStart);
            auto.Add(Master.isAutoPlaying);
        }
        // Last still gives 1, although the number was set to 0 for the final battle.
        Assert.That((string.Join(' ', auto), series.Last(mode)), Is.EqualTo(("False True True", 1)));
    }

    /// <summary>
    /// Hero 3 is feared by 9400 but not by 9420, so the answer depends on the pair and not on the
    /// hero alone.
    /// </summary>
    [TestCase(9400, 3, true)]
    [TestCase(9400, 2, false)]
    [TestCase(9410, 2, true)]
    [TestCase(9420, 5, true)]
    [TestCase(9420, 3, false)]
    public void Each_colossal_fears_heroes_of_one_kind(int monster, int hero, bool fears) =>
        Assert.That(new SummonTarget(monster, 1, []).Fears(StageUnitScript.GET(hero)!), Is.EqualTo(fears));

    [Test]
    public void Experience_and_gold_of_a_battle_are_what_the_reply_adds()
    {
        // The reply holds the total experience, so the old value is subtracted: 130 - 100 = 30.
        // Gold comes as two gains, which are added: 40 + 5 = 45.
        var result = new ResultUIData();
        result.Fill(new SummonEnd { user_exp = 130, r_gold = 40, loot_gold = 5, r_ball = 2, r_mod_id = 7 },
            before: 100);
        Assert.That((result.exp, result.gold, result.ball, result.mod_id), Is.EqualTo((30, 45, 2, 7)));
    }

    [Test]
    public void Clocks_of_a_defence_stand_still_before_it_begins_and_between_two_rounds()
    {
        var run = DefenceManager.Instance;
        run.SetStartRound(1);
        var held = new List<bool> { run.IsTimeHeld };
        // A new run is held until this flag is cleared; only then do the waves decide.
        run.isRoundTimePause = false;
        foreach (int wave in (int[])[1, 3])
        {
            run.setNextWave(wave);
            held.Add(run.IsTimeHeld);
        }
        // Waiting for the last monsters to die lets the clocks run again, even though the last
        // wave has come.
        run.isRedTeamDieWait = true;
        held.Add(run.IsTimeHeld);
        Assert.That(held, Is.EqualTo(new[] { true, false, true, false }),
            "before the start, in the first wave, after the last wave, until its monsters are dead");
    }

    /// <summary>
    /// Width and depth are half the size of the field, measured from its middle. The first field
    /// thus reaches from 1.5 to 22.5 in x and from 1.5 to 13.5 in z.
    /// </summary>
    [TestCase(false, 12, 7.5f, 10.5f, 6)]
    [TestCase(true, 0, 0, 11.5f, 13.9f)]
    public void Hero_returns_to_any_free_place_of_the_field(bool isMatch, float x, float z, float width, float depth)
    {
        var hero = Place(3, isBlue: true, 5, 5);
        var field = isMatch ? new SceneObject("Match").Add<LeaguePlayController>() : Controller;
        var middle = new Vector3(x, 0, z);
        Vector3[] places = [.. Enumerable.Range(0, 50)
            .Select(_ => field.GetRandomPosition(hero, isIn: true, isCenter: false) - middle)];
        // Fifty different results show that the place is random, while isCenter gives exactly the
        // middle.
        Assert.That((places.Distinct().Count(), field.GetRandomPosition(hero, isIn: true, isCenter: true)),
            Is.EqualTo((50, middle)));
        // The upper limit keeps heroes inside the field, and the lower one proves that places near
        // its edge are used, too.
        Assert.That(places.Max(place => MathF.Abs(place.X)), Is.InRange(width - 1.5f, width));
        Assert.That(places.Max(place => MathF.Abs(place.Z)), Is.InRange(depth - 1.5f, depth));
    }

    [Test]
    public void Clan_research_lengthens_a_series()
    {
        const int ThreeMore = 202;
        // A new series on each call starts at zero, so both counts are independent and differ only
        // by the research.
        int Most()
        {
            var series = new BattleSeries();
            int more = 0;
            while (series.More(BattleMode.Get(STAGE)) > 0) more++;
            return more;
        }
        int usual = Most();
        ClanData.Instance.passiveBuffs.Add(ThreeMore);
        // Time passes before the second count, so the research needn't take effect within the same
        // frame.
        Seconds(2);
        Assert.That(Most() - usual, Is.EqualTo(ClanResearchScript.GET(ThreeMore)!.RewardValue));
    }

    [Test]
    public void Preview_of_a_match_shows_the_first_hero_large()
    {
        const int Joan = 3, Siegfried = 2;
        // The player owns only Joan, so the two heroes in the preview can come only from the list
        // of the opponent. The captain counts among them.
        OfflinePlayer.Enter([Joan], rank: 30);
        var side =
            BattlePreview.OfDuel(BattleMode.Get(LEAGUE), "", "",
                [new() { id = Joan, r = 30 }, new() { id = Siegfried, r = 30 }]).Other!;
        Assert.That((side.Captain?.ID, side.Heroes.Count), Is.EqualTo(((int?)Joan, 2)));
    }

    [Test]
    public void Card_that_revives_a_hero_is_offered_only_after_a_death()
    {
        var card = new DefenceBuffScript(Cells.Blank) { target = DefenceBuffScript.Target.LAST_DEATH };
        var hero = Place(3, isBlue: true, 5, 5);
        var state = new BattleState();
        // Asked before the death, since the same state looks for its target anew on each call.
        bool before = state.HasTarget(card);
        Teams.addBlueDie(hero);
        Assert.That((before, state.HasTarget(card), state.IsLobby), Is.EqualTo((false, true, false)));
    }
}
