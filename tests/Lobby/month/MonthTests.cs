using System.Globalization;
using static Fablemarch.Game.LineupManager;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Half an hour a day. A few short days are lived through each time; <c>MONTH=30 dotnet test tests/Lobby --filter MonthTests</c> lives
/// through so many whole ones, in several languages.
/// </summary>
public sealed class MonthTests : MonthBed
{
    static readonly int whole = int.Parse(Environment.GetEnvironmentVariable("MONTH") ?? "0", CultureInfo.InvariantCulture);

    /// <summary>How often he fights each day.</summary>
    static int Pages => whole > 0 ? 20 : 5;

    static int Matches => whole > 0 ? 5 : 1;

    static int Tries => whole > 0 ? 2 : 1;

    static IEnumerable<TestCaseData> Lives => whole > 0 ? [new("en", whole), new("ja", whole), new("ko", whole)] : [new("en", 3)];

    /// <remarks>Each life has dice of its own, and about one in thirty meets something rare: then he lives it once more. <c>MONTH</c> is there to look for that.</remarks>
    [Retry(2)]
    [TestCaseSource(nameof(Lives))]
    public async Task Somebody_comes_back_each_day_and_does_what_he_sees(string language, int days)
    {
        Words.Of(Loop).Speak(language);
        await Arrive();
        for (; Day <= days; Sleep())
        {
            LookRound();
            Raise();
            Tell(Pages);
            LookRound();
            Raise();
            Fight(Matches, "League");
            Fight(Tries, "WarislandButton", "Entrances/Defence");
            Fight(Tries, "WarislandButton", "Entrances/Summon");
            Unroll();
            LookRound();
            Raise();
            Note($"{language} day {Day}: {HeroData.GET_HERO_DATAS().Count(hero => hero.IsOwn)} heroes, pages {string.Join(' ', StageDataScript.GET_LIST().Select(tale => UserData.Instance.GetStageNow(tale.ID) - 1))}, ranks {string.Join(' ', Team.Select(hero => $"{hero.Rank}/{hero.Tech}"))}, {UserData.Instance.Gold} gold, {UserData.Instance.Ball} and {UserData.Instance.BallSuper} yarn, {GC.GetTotalMemory(true) >> 20} MB");
        }
        Assert.That(Complaints, Is.Empty);
    }

    static IEnumerable<HeroData> Team => LineupManager.Instance.GetLineupInfo(KIND.WORLD)!.line_up.Select(id => HeroData.GET(id)!);

    /// <summary>Follows each mark in the square, and does there what is lit. A lesson that takes a while may go on calling.</summary>
    void LookRound()
    {
        GoHome();
        var seen = new HashSet<string>();
        while (Eye.Controls().Find(control => control.IsMarked && !seen.Contains(control.Object.Name)) is { } marked)
        {
            string name = marked.Object.Name;
            seen.Add(name);
            Press(marked);
            if (StandsInSquare && Eye.Controls().Exists(control => control.IsMarked && control.Object.IsBelow(marked.Object) && control.Object != marked.Object)) continue; // It has rolled out a strip.
            Enjoy();
            GoHome();
            if (name != "School" && Eye.Find(name) is { IsMarked: true }) Complain($"the mark at {name} stays");
        }
    }

    /// <summary>Presses whatever is lit or marked here, for as long as something comes of it.</summary>
    void Enjoy()
    {
        var done = new HashSet<string>();
        for (int presses = 0; presses < 80 && !StandsInSquare; presses++)
        {
            var all = Eye.Controls().FindAll(control => (control.IsLit || control.IsMarked) && !done.Contains(control.Place) && control.Object.Name is not ("BattleButton" or "BattleStartButton"));
            if ((all.Find(control => control.IsLit) ?? all.FirstOrDefault()) is not { } next) return;
            if (!next.IsLit) done.Add(next.Place);
            string before = Eye.Read();
            Press(next);
            if (next.IsLit && Eye.Read() == before) done.Add(next.Place);
        }
    }

    /// <summary>Tells so many pages, and takes what advice there is when one is lost.</summary>
    void Tell(int pages)
    {
        for (int told = 0; told < pages;)
        {
            GoHome();
            Press("Middle/World");
            var flag = Eye.Controls().FindLast(control => control.Object.Get<WorldStage>() is { Flag.Sprite.Name: "icons/tale/flag_open" });
            if (flag != null) Press(flag);
            told += Battles(pages - told);
        }
    }

    void Fight(int times, params string[] way)
    {
        GoHome();
        if (!way.All(Press)) return; // It is not open yet.
        Press("Wake/Button");
        if (Eye.Find("BattleButton") is { IsUsable: true }) Battles(times);
    }

    /// <summary>Sets out, and goes on for as long as he wins. Answers how often he fought.</summary>
    int Battles(int most)
    {
        Press("BattleButton");
        for (int fought = 1; ; fought++)
        {
            if (!Battle.IsOpen) return most; // Enough for today.
            Until(IsDecided, $"the end of a battle of {GameMaster.Instance.LoadedScene} {GameMaster.Instance.SelectedStageID}", step: 0.5f);
            Rest();
            for (int i = 0; i < 9 && Press("ResultUI/Unfinished"); i++) Seconds(1);
            if (Eye.Find("Campfire/Advice/Buttons/AutoEquipButton") is { } advice)
            {
                Press(advice);
                Enjoy();
                return fought;
            }
            if (fought >= most || UserData.Instance.IsCompletedStage(GameMaster.Instance.SelectedStageID) || Eye.Find("Buttons/Start") is not { IsUsable: true } next) return fought;
            Press(next);
        }
    }

    /// <summary>Meanwhile he hears whoever speaks, and picks a card where some lie on the table.</summary>
    bool IsDecided()
    {
        if (IsResultShown) return Eye.Controls().Count > 0;
        if (!Listen() && Eye.Controls().Find(control => control.IsUsable && control.Object.Get<DefenceBuffCard>() != null) is { } card) Tap(card);
        return false;
    }

    /// <summary>Spends his gold and buttons on his five, the weakest first.</summary>
    void Raise()
    {
        GoHome();
        Press("Shelf/Row/Heroes");
        foreach (var hero in Team.OrderBy(hero => hero.Rank).ToList())
        {
            if (Eye.Controls().Find(control => control.Object.Get<HeroFace>() is { } face && face.heroData == hero) is not { } face) continue;
            Press(face);
            Press("Upgrade");
            for (int steps = 0; steps < 9; steps++)
            {
                string before = Eye.Read();
                Press("RankUp");
                Press("TechUp");
                if (Eye.Find("Apply") is not { IsUsable: true } apply) break;
                Press(apply);
                if (Eye.Read() == before) break;
            }
        }
    }

    void Unroll()
    {
        GoHome();
        Press("Station");
        foreach (string basket in (string[])["SuperBall/Basket", "NormalBall/Basket"])
        {
            Press(basket);
            for (int i = 0; i < 20 && Eye.Find("OpenButton") is { IsUsable: true } open; i++) Press(open);
        }
    }
}
