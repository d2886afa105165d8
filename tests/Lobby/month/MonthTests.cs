using System.Diagnostics;
using System.Globalization;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Half an hour a day. A few short days are lived through each time; <c>MONTH=30 dotnet test tests/Lobby --filter MonthTests</c> lives
/// through so many whole ones, in several languages.
/// </summary>
public sealed class MonthTests : HabitBed
{
    static readonly int whole = int.Parse(Environment.GetEnvironmentVariable("MONTH") ?? "0", CultureInfo.InvariantCulture);

    /// <summary>How often he fights each day.</summary>
    static int Pages => whole > 0 ? 20 : 5;

    static int Matches => whole > 0 ? 5 : 1;

    static int Tries => whole > 0 ? 2 : 1;

    static IEnumerable<TestCaseData> Lives => whole > 0 ? [new("en", whole), new("ja", whole), new("ko", whole)] : [new("en", 3)];

    readonly long began = Stopwatch.GetTimestamp();

    [TestCaseSource(nameof(Lives))]
    public async Task Somebody_comes_back_each_day_and_does_what_he_sees(string language, int days)
    {
        Words.Of(Loop).Speak(language);
        await Arrive(seed: int.TryParse(Environment.GetEnvironmentVariable("SEED"), out int seed) ? seed : days + language[0]);
        if (int.TryParse(Environment.GetEnvironmentVariable("LOSE"), out int each)) Lose(each);
        for (; Day <= days; Sleep())
        {
            LookRound();
            VisitYarnHouse();
            Raise();
            Tell(Pages);
            LookRound();
            Raise();
            Fight(Matches, "League");
            Fight(Tries, "WarislandButton", "Entrances/Defence");
            Fight(Tries, "WarislandButton", "Entrances/Summon");
            LookRound();
            Raise();
            var user = UserData.Instance;
            Note($"{language} day {Day}: {HeroData.GET_HERO_DATAS().Count(hero => hero.IsOwn)} heroes, pages {string.Join(' ', StageDataScript.GET_LIST().Select(tale => user.GetStageNow(tale.ID) - 1))}, ranks {string.Join(' ', Five.Select(hero => $"{hero.Rank}/{hero.Tech}"))}, {user.Gold} gold, {user.Chip} buttons, {user.Ball} and {user.BallSuper} yarn, bond {user.GetSyncRate(user.Exp)}, {GC.GetTotalMemory(true) >> 20} MB, {Stopwatch.GetElapsedTime(began).TotalSeconds:0} s");
        }
        Assert.That(Complaints, Is.Empty);
    }
}
