using System.Globalization;
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Plays half an hour a day. A normal run plays a few short days.
/// <c>MONTH=30 dotnet test tests/Lobby --filter MonthTests</c> plays 30 full days, in several languages. <c>SEED=7</c>
/// changes the random numbers. <c>DRAWN=yes</c> opens a real window and reports slow frames. With <c>HAND=acts</c> the
/// player controls the battles: he sends heroes and starts chain attacks. In one of the runs requests are
/// disturbed, one of 20 with <c>LOSE=20</c>.
/// </summary>
public sealed class MonthTests : RoutineBed
{
    static readonly int whole = ReadOption("MONTH", 0), seed = ReadOption("SEED", 1),
        lost = ReadOption("LOSE", whole > 0 ? 100 : 30);

    /// <summary>
    /// MB by which the game may grow from the first evening on. This is a tenth of what the process takes in the main
    /// view on the first evening.
    /// </summary>
    const long MaxGrowth = 32;

    /// <summary>
    /// For this many evenings in a row the player may complete neither a new sub-stage nor a challenge level.
    /// </summary>
    const int MaxStuckEvenings = 3;

    long atFirst;
    double told;
    int held;

    /// <summary>Battles on the world map each day.</summary>
    static int Pages => whole > 0 ? 20 : 5;

    /// <summary>
    /// Battles that are left for the evening, when the heroes have been upgraded. On the first two days the player
    /// upgrades them before.
    /// </summary>
    int LastTries => Day < 3 ? 0 : 2;

    static int Matches => whole > 0 ? 5 : 1;

    static int Tries => whole > 0 ? 2 : 1;

    static IEnumerable<TestCaseData> Lives => whole > 0
        ? [new("eng", whole, seed, 0), new("jpn", whole, seed + 1, 0), new("kor", whole, seed + 2, lost)]
        : [new("eng", 3, seed, 0), new("jpn", 1, seed, lost)];

    /// <param name="each">One of this many requests is disturbed; 0 for none.</param>
    [TestCaseSource(nameof(Lives))]
    public async Task Player_can_follow_what_the_screen_shows_day_after_day(string language, int days, int seed,
        int each)
    {
        await StartTutorial(language, seed);
        if (each > 0) DisturbRequests(each);
        for (; Day <= days; ContinueNextDay())
        {
            FollowBadges();
            BuyHeroAndOpenBalls();
            if (Day < 3) UpgradeHeroes();
            Note($"   five: {Day} {LineupLogText.Write(LineupLogText.Of([.. Five]))}");
            PlayStages(Pages - LastTries);
            FollowBadges();
            CollectMapRewards();
            ContinueAt(Loop.Clock.Utc.Date.AddHours(19));
            FollowBadges();
            SendChatLine();
            Fight(Matches, "League");
            OpenTimeBoxes();
            Fight(Tries, "WarislandButton", "Entrances/Defence");
            Fight(Tries, "WarislandButton", "Entrances/Summon");
            FollowBadges();
            TakeSparesApart();
            UpgradeHeroes();
            PlayStages(LastTries);
            if (each > 0) RestartGame();
            ReturnToMainView();
            Compare(language, isOpenSince: each == 0);
        }
        Assert.That(ReportedFaults, Is.Empty);
    }

    /// <summary>Gold, chips, super balls and heroes gained today by source, the largest amount of gold first.</summary>
    string DescribeIncome() => string.Join(", ",
        from entry in RecordManager.Instance.History
        where entry.date.ToUniversalTime().Date == Loop.Clock.Utc.Date
        group entry.itemInfo by entry.place into place
        let gold = Sum(place, RecordManager.Kind.Gold)
        let buttons = Sum(place, RecordManager.Kind.Chip)
        let supers = Sum(place, RecordManager.Kind.BallSuper)
        let heroes = Sum(place, RecordManager.Kind.Hero)
        where gold + buttons + supers + heroes > 0
        orderby gold descending
        select $"{place.Key} {gold}/{buttons}/{supers}/{heroes}");

    /// <summary>The player's places in the weekly rankings in which he has points.</summary>
    string DescribePlaces()
    {
        RewardData[]? places = null;
        WeeklyRewardMyAward.Request(reply => places = reply.weekly_reward_list);
        Until(() => places != null, "the places in the rankings");
        return string.Join(", ", places!.Select(place => $"{WeeklyRewardScript.GET(place.id)!.name} {place.rank}"));
    }

    static int Sum(IEnumerable<RecordManager.ItemInfo[]> all, RecordManager.Kind kind) =>
        all.SelectMany(items => items).Where(item => item.kind == kind).Sum(item => item.count);

    static int ReadOption(string name, int usual) =>
        int.TryParse(Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out int number)
            ? number
            : usual;

    /// <summary>
    /// Compares the progress of the day with the table in economy.md if full days are played, and checks memory and
    /// stored account.
    /// </summary>
    /// <param name="isOpenSince">Whether the game has been running since the first evening.</param>
    void Compare(string language, bool isOpenSince)
    {
        var (user, stages) = (UserData.Instance, StageDataScript.GET_LIST());
        var now = new DayProgress(Day,
            stages.Sum(stage => Math.Min(user.GetStageNow(stage.ID) - 1, stage.SubStageCount)),
            Enumerable.Range(1, StageDataScript.CHALLENGE_MAX).Sum(user.GetCompleteChallengeLevelCount),
            Five.Average(hero => hero.Rank), Five.Average(hero => hero.Tech),
            HeroData.GET_HERO_DATAS().Count(hero => hero.IsOwn));
        foreach (string part in AccountComparison.Differences(AccountBed.Change(user.Nickname!, _ => { })))
            ReportFault(part);
        held = now.Pages + now.Again > told ? 0 : held + 1;
        told = now.Pages + now.Again;
        if (whole > 0 && held > MaxStuckEvenings)
            ReportFault($"no new sub-stage or challenge level for {held} evenings");
        long all = MeasureMemory() >> 20;
        long memory = GC.GetTotalMemory(true) >> 20;
        if (Day == 1) atFirst = memory;
        if (memory > atFirst + MaxGrowth)
        {
            Seconds(5); // Objects that are just being created are released until then.
            memory = Math.Min(memory, GC.GetTotalMemory(true) >> 20);
        }
        if (isOpenSince && memory > atFirst + MaxGrowth)
            ReportFault($"the main view takes {memory} MB, on the first evening {atFirst}");
        Note(
            $"{language} {now}, {user.Gold} gold, {user.Chip} buttons, {user.Ball} and {user.BallSuper} yarn, bond {user.GetSyncRate(user.Exp)} %, {memory} MB, {all} with all that belongs to it");
        Note($"   gold, buttons, golden yarn, heroes: {DescribeIncome()}");
        if (isOpenSince) Note($"   places of this week: {DescribePlaces()}");
        if (whole > 0 && DayProgress.Goals.FirstOrDefault(promise => promise.Day == Day) is { } promised)
            foreach (string miss in promised.FindShortfalls(now)) ReportFault(miss);
    }
}
