using System.Globalization;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Half an hour a day. A few short days are lived through each time; <c>MONTH=30 dotnet test tests/Lobby --filter MonthTests</c> lives
/// through so many whole ones, in several languages, and <c>SEED=7</c> through other lives; with <c>DRAWN=yes</c> in a real window, and
/// whatever a player waits for is told. <c>HAND=acts</c> is somebody who leads his fights: he sends heroes, and has endings told.
/// In one of them answers get lost: <c>LOSE=20</c> says how many.
/// </summary>
public sealed class MonthTests : HabitBed
{
    static readonly int whole = Told("MONTH", 0), seed = Told("SEED", 1), lost = Told("LOSE", whole > 0 ? 100 : 30);

    /// <summary>A tenth of the MB that the game takes in the square on the first evening, its window and the system's libraries with it.</summary>
    const long MoreMemory = 32;

    /// <summary>So many evenings in a row one page may hold him up.</summary>
    const int Held = 3;

    long atFirst;
    double told;
    int held;

    /// <summary>How often he fights each day.</summary>
    static int Pages => whole > 0 ? 20 : 5;

    /// <summary>Of these, so many are left for the evening: whoever has raised his five wants to see whether
    /// it is enough now. On the first two days he raises them before.</summary>
    int LastTries => Day < 3 ? 0 : 2;

    static int Matches => whole > 0 ? 5 : 1;

    static int Tries => whole > 0 ? 2 : 1;

    static IEnumerable<TestCaseData> Lives => whole > 0
        ? [new("eng", whole, seed, 0), new("jpn", whole, seed + 1, 0), new("kor", whole, seed + 2, lost)]
        : [new("eng", 3, seed, 0), new("jpn", 1, seed, lost)];

    /// <param name="each">Of so many answers one gets lost; 0 for none.</param>
    [TestCaseSource(nameof(Lives))]
    public async Task Somebody_comes_back_each_day_and_does_what_he_sees(string language, int days, int seed, int each)
    {
        await Arrive(language, seed);
        if (each > 0) Lose(each);
        for (; Day <= days; Sleep())
        {
            LookRound();
            VisitYarnHouse();
            if (Day < 3) Raise();
            Tell(Pages - LastTries);
            LookRound();
            Stroll();
            ComeBack(Loop.Clock.Utc.Date.AddHours(19));
            LookRound();
            Talk();
            Fight(Matches, "League");
            OpenBoxes();
            Fight(Tries, "WarislandButton", "Entrances/Defence");
            Fight(Tries, "WarislandButton", "Entrances/Summon");
            LookRound();
            Raise();
            Tell(LastTries);
            if (each > 0) BeginAnew();
            GoHome();
            Compare(language, isOpenSince: each == 0);
        }
        Assert.That(Complaints, Is.Empty);
    }

    /// <summary>Since the morning, by where it came from, the most first.</summary>
    string Brought() => string.Join(", ",
        from entry in RecordManager.Instance.History
        where entry.date.ToUniversalTime().Date == Loop.Clock.Utc.Date
        group entry.itemInfo by entry.place into place
        let gold = Sum(place, RecordManager.Kind.Gold)
        let buttons = Sum(place, RecordManager.Kind.Chip)
        where gold + buttons > 0
        orderby gold descending
        select $"{place.Key} {gold}/{buttons}");

    static int Sum(IEnumerable<RecordManager.ItemInfo[]> all, RecordManager.Kind kind) =>
        all.SelectMany(items => items).Where(item => item.kind == kind).Sum(item => item.count);

    static int Told(string name, int usual) =>
        int.TryParse(Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out int number) ? number : usual;

    /// <summary>With what is promised to whoever plays whole days.</summary>
    /// <param name="isOpenSince">The game runs since the first evening.</param>
    void Compare(string language, bool isOpenSince)
    {
        var (user, stages) = (UserData.Instance, StageDataScript.GET_LIST());
        var now = new Promise(Day, stages.Sum(stage => Math.Min(user.GetStageNow(stage.ID) - 1, stage.SubStageCount)),
            Enumerable.Range(1, StageDataScript.CHALLENGE_MAX).Sum(user.GetCompleteChallengeLevelCount),
            Five.Average(hero => hero.Rank), Five.Average(hero => hero.Tech), HeroData.GET_HERO_DATAS().Count(hero => hero.IsOwn));
        foreach (string part in Agreement.Differences(KeptBed.Change(user.Nickname!, _ => { }))) Complain(part);
        held = now.Pages > told || now.Again > 0 ? 0 : held + 1;
        told = now.Pages;
        if (whole > 0 && held > Held) Complain($"no new page for {held} evenings");
        long all = Pause() >> 20;
        long memory = GC.GetTotalMemory(true) >> 20;
        if (Day == 1) atFirst = memory;
        if (memory > atFirst + MoreMemory)
        {
            Seconds(5); // What is being made just now is not kept.
            memory = Math.Min(memory, GC.GetTotalMemory(true) >> 20);
        }
        if (isOpenSince && memory > atFirst + MoreMemory) Complain($"the square takes {memory} MB, on the first evening {atFirst}");
        Note(
            $"{language} {now}, {user.Gold} gold, {user.Chip} buttons, {user.Ball} and {user.BallSuper} yarn, bond {user.GetSyncRate(user.Exp)} %, {memory} MB, {all} with all that belongs to it");
        Note($"   gold and buttons: {Brought()}");
        if (whole > 0 && Promise.All.FirstOrDefault(promise => promise.Day == Day) is { } promised)
            foreach (string miss in promised.Misses(now)) Complain(miss);
    }
}
