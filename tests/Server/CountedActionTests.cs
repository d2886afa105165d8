/*
 * Plays an account through a player's requests, then checks that the counts which lessons,
 * researches, missions and events ask for have grown. Both tests fill the account with Provide and
 * fight through FightEverywhere; Do, End and Secretly hand their replies to Done, which fails the
 * test on an error. The first test looks at the final account and lists what still counts zero,
 * with CountsDeeds and its Listener leaving out requirements that never consult the records. The
 * second walks the event schedule week by week and compares Grown before and after the requests.
 */
using System.Reflection;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>
/// Missions, lessons and researches ask for counted actions. Each of these counts must grow when a player sends the
/// requests for such actions; the tests set no count themselves.
/// </summary>
public sealed class CountedActionTests : ServerBed
{
    const int Learning = 1;

    [Test]
    public void Every_count_that_a_reward_asks_for_grows_by_requests()
    {
        Change(Provide);
        Do("TimeUpdate");
        foreach (int lesson in Content.ClickSchool.Where(pair => pair.Value.Sort == Learning).Select(pair => pair.Key))
            Do("ClickSchoolReward", ("click_school_id", lesson));
        FightEverywhere();
        Do("LeagueReward", ("box", 1));
        Do("BallOpen", ("super", 0), ("count", 1));
        Do("BallOpen", ("super", 1), ("count", 1));
        // One mod of each of the ranks 0 to 2 is broken up; rank 3 is left for the mix below,
        // which names the same mod four times, as in "7,7,7,7". Provide has put 90 of each mod
        // into the account.
        foreach (int rank in (int[])[0, 1, 2]) Do("ModToChip", ("mod_id", Mod(rank)), ("count", 1));
        string four = string.Join(',', Enumerable.Repeat(Mod(3), 4));
        Do("ModMix", ("mod_id", four));
        Do("ResearchReward",
            ("research_id",
                Content.Researches.First(pair => pair.Value is { Kind: 0 } research
                && research.Requirements.AreMet(new AccountRulesAdapter(ReadAccount(), Content),
                    new AccountRulesAdapter(ReadAccount(), Content))).Key));
        // Finds the hero that Provide added last with rank 30; the others were set to 50.
        Do("HeroExplorationStart", ("hero_id", ReadAccount().Heroes.First(hero => hero.r == 30).id), ("distance", 1));
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddHours(1));
        Do("HeroExplorationEnd", ("number", 1));
        // Repeats until a failure is recorded, as failures are counted too. Rank and tech are read
        // again for each attempt, since the request must name the rank after the present one,
        // first 51 for a hero at 50. The limit of 99 ends the loop if no attempt fails.
        for (int i = 0; i < 99 && ReadAccount().School.OverclockFail == 0; i++)
            Do("HeroOverclock", ("hero_id", ReadAccount().Heroes[0].id), ("new_rank", ReadAccount().Heroes[0].r + 1),
                ("new_tech", ReadAccount().Heroes[0].t));
        // The player was offline when this conquest ended.
        Change(account => account.Conquest = new(0, 0) { End = Time.GetUtcNow().UtcDateTime, Wins = [5] });
        Player.SignIn();

        // Must be read after the last request, or the newest counts would be absent.
        var adapter = new AccountRulesAdapter(ReadAccount(), Content);
        var asked = Content.ClickSchool.Values.Select(lesson => lesson.Requirements)
            .Concat(Content.Researches.Values.Select(research => research.Requirements))
            .SelectMany(requirements => requirements.All);
        // Collects the names of counts that did not move. A column is missing only if all of its
        // requirements count 0, so one that grew is enough. World missions are paired with the
        // account's by position, which works because Provide creates them in the order of the
        // content; types without a WorldMissionCounter of that name are skipped.
        string[] missing =
        [
            .. asked.Where(CountsDeeds).GroupBy(requirement => requirement.Column)
            .Where(column => column.All(requirement => requirement.Count(adapter, adapter) == 0))
                .Select(column => column.Key),
            .. Content.Goals.missions.Where(errand => DailyMissions.CountOf(errand.kind, 1, adapter.Records) < 1)
                .Select(errand => $"errand {errand.id}"),
            .. Content.Goals.world_missions.Zip(ReadAccount().Today.WorldMissions)
                .Where(one => Enum.IsDefined(typeof(WorldMissionCounter), one.First.type_value) && one.Second.c == 0)
                .Select(one => one.First.type_value),
        ];
        Assert.That(missing.Distinct(), Is.Empty);
    }

    /// <summary>Tests each event on its second day.</summary>
    [Test]
    public void Every_count_that_an_event_asks_for_grows_by_requests()
    {
        Change(Provide);
        var begun = ReadAccount().Begun.Date;
        var still = new List<EVENT_KIND>();
        foreach (var week in Content.Events.schedule.GroupBy(one => one.week, one => (EVENT_KIND)one.@event)
            .OrderBy(one => one.Key))
        {
            // Week 1 gives 7 * 1 - 6 = 1, the day after the account began, and week 2 gives day 8.
            // The weeks are sorted so that the clock moves forward.
            Time.Reach(begun.AddDays(7 * week.Key - 6).AddHours(10));
            Do("TimeUpdate");
            // Taken after the day's first request, so that what the visit itself adds does not
            // pass for growth. The order is that of the week's events, which the index below
            // relies on.
            long[] before = [.. week.Select(Grown)];
            // Time online is one of the counts, so some minutes must pass between two requests.
            Time.Reach(Time.GetUtcNow().UtcDateTime.AddMinutes(10));
            FightEverywhere();
            if (week.Contains(EVENT_KIND.JPN_WORLD_CLEAR)) Do("EventWorldClearPresent", ("id", 1));
            // The mission to trade balls, see DailyMissions.Trade.
            if (week.Contains(EVENT_KIND.BINGO)) Do("MissionReward", ("number", 1));
            // Follows the paid mission, because paid missions give points for the card.
            if (week.Contains(EVENT_KIND.BINGO)) Do("EventBingoMain");
            still.AddRange(week.Where((kind, i) => Grown(kind) <= before[i]));
        }
        // STRATEGY has no case in Grown and stays at 0, so it is expected here exactly once.
        // Another kind in the list means that its count did not grow.
        Assert.That(still, Is.EqualTo((EVENT_KIND[])[EVENT_KIND.STRATEGY]),
            "this event only lets every player write reviews");
    }

    /// <summary>
    /// Reads the account anew on each call and picks the number by which progress in that event
    /// shows. Kinds without a case give 0, and therefore look as if they never grew.
    /// </summary>
    long Grown(EVENT_KIND kind) => ReadAccount() is { Events: var eventProgress } account ? kind switch
    {
        EVENT_KIND.WORD => eventProgress.Words.WorldToday,
        EVENT_KIND.JPN_WORD => eventProgress.JpnWords.WorldToday,
        EVENT_KIND.APRIL_FOOL => eventProgress.FoolsDay.Battles.Played,
        EVENT_KIND.JPN_DAZO_PRESENT => eventProgress.DrumPresent.Played,
        EVENT_KIND.JPN_WORLD_CLEAR => eventProgress.RewardedStages.Count,
        EVENT_KIND.TRESURE_HUNT => account.Today.TreasurePoints,
        EVENT_KIND.BINGO => eventProgress.Bingo.Patches,
        EVENT_KIND.JOE_TRADE => eventProgress.JoeTrade.Spent,
        EVENT_KIND.MONITORING_ROBOT => (long)eventProgress.MonitoringRobot.Seconds,
        _ => 0,
    } : 0;

    /// <summary>Gives the account everything that the requests need.</summary>
    void Provide(Account account)
    {
        account.Gold = 50_000_000;
        account.Chip = 500_000;
        account.Ball = 5000;
        account.BallSuper = 50;
        account.Exp = 5000;
        foreach (var stage in account.Stages) stage.stage_now = Content.Stages[stage.id].Pages + (stage.id == 1 ? 2
            : 1); // The first stage is at its first challenge.
        foreach (var hero in account.Heroes) (hero.r, hero.t) = (50, 50);
        // Added after the loop that sets all heroes to 50, so that it keeps its own rank of 30, by
        // which the exploration request finds it. It must be a hero that the account lacks.
        var rambler =
            account.AddHero(Content.Heroes.Keys.First(id => account.Heroes.TrueForAll(hero => hero.id != id)), Content);
        (rambler.r, rambler.t) = (30, 30);
        foreach (int mod in Content.ModRanks.Keys) account.Mods[mod] = 90;
        foreach (int item in Content.Items.Keys) account.Items[item] = 90;
        account.Today.WorldMissions = [.. Content.Goals.world_missions.Select(mission =>
            new WorldMission { i = mission.id })];
    }

    void FightEverywhere()
    {
        foreach (int stage in (int[])[1, 2])
        {
            // The battle has to be started first: the reply says at which page the stage stands,
            // and the foes in the log are built from that page.
            var foes = Content.EnemiesOf(Content.Stages[stage],
                (int)Secretly("StageStart", new { stage_id = stage })["stage_now"]!);
            // Foe numbers in the log begin at 5, so three foes get the entries 5, 6 and 7.
            string falls = string.Concat(foes.Select((_, i) => $"0,2000,{i + 5},11&0:"));
            End("StageEnd",
                BattleLogText.WriteBattle(Five(LineupKind.World), foes, $"0,100,box,36&1:{falls}0,3000,pc,13&0:"));
        }
        var rival = Secretly("LeagueStart", new { auto = 1 })["enemy_hero_info"]!;
        End("LeagueEnd",
            BattleLogText.WriteVictory(Five(LineupKind.League), rival,
                happens: $"0,0,0,39&{Five(LineupKind.League).First().id},1,0,0:0,100,0,6&11,2:"
                    + string.Concat(Enumerable.Range(1, 4).Select(hero => $"0,200,{hero},11&0:"))));
        Secretly("DefenceStart", new { last_round = 0, auto = 1 });
        End("DefenceEnd", BattleLogText.WriteBattle(Five(3), Content.WarIsland.FoesOf(1), "0,3000,run,13&1,False:"),
            ("point", "1"));
        Do("SummonInit", ("summon_rank", 0)); // Selects another summon, in case this one is defeated.
        Do("SummonInit", ("summon_rank", 1));
        Secretly("SummonStart", new { summon_id = ReadAccount().Records.SummonID, auto = 1 });
        // Splits the summon's health into one number for each part. With "300,200" the log below
        // gets an entry of 300 for number 5 and one of 200 for number 6, so each part loses all it
        // has.
        int[] whole =
            RequestContext.Numbers(ReadAccount().Records.SummonHP, ReadAccount().Records.SummonHP.Split(',').Length);
        End("SummonEnd",
            BattleLogText.WriteBattle(Five(4),
                Content.WarIsland.SuperMonsters[ReadAccount().Records.SummonID].Body.Select(piece => piece.Unit),
                string.Concat(whole.Select((health, piece) => $"0,100,{piece + 5},7&0,{health},0,0,0,0,0:"))
                    + "0,3000,run,13&1:"));
    }

    IEnumerable<HeroInfo> Five(int kind) => ReadAccount().GetLineup(kind);

    int Mod(int rank) => Content.ModRanks.First(pair => pair.Value == rank).Key;

    /// <summary>
    /// Fails at the request that was refused and names it, instead of letting a count be missing
    /// much later.
    /// </summary>
    static JsonNode Done(string what, JsonNode reply)
    {
        Assert.That((string?)reply["E"], Is.Null, what);
        return reply;
    }

    JsonNode Secretly(string what, object parameters) => Done(what, Player.AskEncrypted($"Game/{what}", parameters));

    void End(string what, string log, params (string, object)[] fields) =>
        Done(what, Player.EndBattle($"Game/{what}", log, fields: fields));

    void Do(string what, params (string, object)[] fields) => Done(what, Player.Ask($"Game/{what}", fields));

    /// <summary>Whether a requirement depends on the player's records, not on what the account contains.</summary>
    bool CountsDeeds(Requirement requirement)
    {
        // The proxy stands in for the records while the account is the real one. The number that
        // Count returns is ignored; it matters only whether the records were consulted on the way.
        var done = DispatchProxy.Create<IPlayerRecords, Listener>();
        requirement.Count(new AccountRulesAdapter(ReadAccount(), Content), done);
        return ((Listener)(object)done).IsAsked;
    }

    public class Listener : DispatchProxy
    {
        public bool IsAsked { get; private set; }

        protected override object? Invoke(MethodInfo? targetMethod, object?[]? args)
        {
            IsAsked = true;
            // Gives the default of a value type, such as 0 for an int, so that the requirement can
            // finish its calculation. A return type without a parameterless constructor, such as
            // string, would throw here.
            return Activator.CreateInstance(targetMethod!.ReturnType);
        }
    }
}
