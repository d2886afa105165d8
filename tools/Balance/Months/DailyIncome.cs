using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// What a player gets on an average day before he spends anything: from battles, missions, boxes and mails.
/// </summary>
sealed class DailyIncome(GameContent content, PlayerHabits habits, AverageAccount account)
{
    /// <summary>Shares of the battles that a player wins.</summary>
    const double WorldWins = 0.9, LeagueWins = 0.55;

    const int Ordinary = 0; // Lowest rank of mods and items.

    /// <summary>Share of the mods and items found that the player takes apart.</summary>
    public const double TakenApart = 0.8;

    /// <summary>
    /// A defence lasts five rounds after the round in which it starts. Each day this is one round later, up to
    /// LastStart.
    /// </summary>
    const int RoundsOfDefence = 5, LastStart = 46;

    /// <summary>
    /// Days after which a player reaches the next grade of the league, and the next rank of super monsters.
    /// </summary>
    const int DaysOfGrade = 12, DaysOfSummonRank = 15;

    /// <summary>Sync points that each mode can bring in a day.</summary>
    const int SyncLimit = 10;

    const int DaysOfWeek = 7;

    /// <summary>Stage after which the league opens, and stages after which the War Island does.</summary>
    const int LeagueStage = 1, WarIslandStage = 3;

    readonly Economy economy = content.Economy;
    int superMonsters; // Number of super monsters that the player has defeated for a lesson.

    bool HasWarIsland => account.HasCleared(WarIslandStage);

    int LeagueMatches => account.HasCleared(LeagueStage) ? habits.league : 0;

    /// <summary>Adds the income of a day.</summary>
    /// <param name="day">From 1.</param>
    /// <param name="news">Takes rewards that are worth a visit, such as a hero.</param>
    public void Add(int day, List<string> news)
    {
        double worldWins = habits.world * WorldWins, leagueWins = LeagueMatches * LeagueWins;
        AddWorld(worldWins);
        AddLeague(day, leagueWins);
        if (HasWarIsland) AddWarIsland(day);
        AddTimeBoxes();
        AddMissions(worldWins, leagueWins);
        AddSync(worldWins, leagueWins);
        TradeBalls();
        AddAttendance(day, news);
        AddMail(content.Events.letters.GetValueOrDefault(day == 2 ? "second" : ""));
        AddLessons(day);
    }

    void AddWorld(double wins)
    {
        var world = economy.world;
        account.Gold += wins * world.gold_win[account.Stage] * world.challenge_gold[account.ChallengeLevel];
        account.Ball += wins * (world.balls_win[account.Stage] + world.challenge_balls[account.ChallengeLevel]);
        account.Chip += habits.world * ChipsOfFinds(world.drop);
    }

    static double ChipsOfFinds(Economy.Drop drop)
    {
        // Chances of a rare mod and a rare item in a stage's list of finds.
        const double RareMod = 0.005, RareItem = 0.098;
        return TakenApart * (drop.mod * Chips(ToChipYield.Kind.Mod, Ordinary)
            + drop.item * Chips(ToChipYield.Kind.Item, Ordinary)
            + drop.legendary_mod * Chips(ToChipYield.Kind.Mod, Rarity.Legendary)
            + RareMod * Chips(ToChipYield.Kind.Mod, Rarity.Rare)
            + RareItem * Chips(ToChipYield.Kind.Item, Rarity.Rare));
    }

    static int Chips(ToChipYield.Kind kind, int rank) => ToChipYield.ChipsFor(kind, rank);

    void AddLeague(int day, double wins)
    {
        const int ChipsOfFind = 2; // Chips for the item or mod in a box.
        var league = economy.league;
        string grade = LeagueGrades.Letters[Math.Min(day / DaysOfGrade, LeagueGrades.Letters.Length - 1)].ToString();
        account.Gold += wins * league.win.gold * league.grade_gold[grade]
            + (LeagueMatches - wins) * league.loss.gold - BattlePrices.League(0, LeagueMatches, 1);
        account.Ball += wins * league.win.balls;
        account.Gold += wins * Middle(league.box.gold);
        account.Chip += wins * (Middle(league.box.chip) + ChipsOfFind);
        account.School.LeagueBoxOpen += (int)Math.Round(wins);
    }

    void AddWarIsland(int day)
    {
        int start = Math.Min(LastStart, day), rounds = RoundsOfDefence * habits.defence;
        account.Gold += rounds * DefencePayout.GoldOf(start);
        account.Ball += rounds * DefencePayout.BallsOf(DefencePayout.BlockOf(start));

        int rank = Math.Min(SummonRanks.HighestRank, 1 + day / DaysOfSummonRank);
        account.Gold += habits.summon * economy.summon.gold[rank - 1] - BattlePrices.Summon(rank, 0, habits.summon, 1);
        account.Ball += habits.summon * economy.summon.balls;
        account.Chip += habits.summon;
    }

    void AddTimeBoxes()
    {
        var box = economy.time_box.normal;
        account.Gold += habits.time_box * box.gold;
        account.Chip += habits.time_box * (box.chip + Chips(ToChipYield.Kind.Mod, Ordinary));
    }

    /// <summary>
    /// Adds the average reward of the missions that can be drawn for each place. Some ask for too much.
    /// </summary>
    void AddMissions(double worldWins, double leagueWins)
    {
        var today = new RecordInfo
        {
            DailyWorld = habits.world, DailyWorldWin = (int)worldWins,
            DailyLeague = LeagueMatches, DailyLeagueWin = (int)leagueWins,
            DailyDefence = habits.defence, DailySummon = habits.summon, DailySummonWin = habits.summon / 2,
        };
        var drawn = content.Goals.missions
            .Where(mission => mission.kind != DailyMissions.Trade && mission.from_stage <= account.Stage + 1)
            .GroupBy(mission => mission.slot);
        foreach (var place in drawn)
            account.Gold += place.Average(mission =>
                DailyMissions.CountOf(mission.kind, 0, today) >= mission.goal ? mission.gold : 0);
    }

    void AddSync(double worldWins, double leagueWins)
    {
        const int OfMissions = 3, OfWarIsland = 2;
        account.Exp += Math.Min(SyncLimit, worldWins) + Math.Min(SyncLimit, leagueWins) + OfMissions;
        if (HasWarIsland) account.Exp += Math.Min(SyncLimit, RoundsOfDefence * habits.defence) + OfWarIsland;
    }

    /// <summary>Completes the daily mission that gives a BallSuper for balls.</summary>
    void TradeBalls()
    {
        int price = Array.Find(content.Goals.missions, mission => mission.kind == DailyMissions.Trade)!.goal;
        if (account.Ball < price) return;
        account.Ball -= price;
        account.BallSuper += DailyMissions.TradeBrings;
    }

    void AddAttendance(int day, List<string> news)
    {
        var rewards = content.Events.attendance;
        var today = rewards.days[(day - 1) % DaysOfWeek];
        switch (today.kind)
        {
            case "gold": account.Gold += today.value; break;
            case "chip": account.Chip += today.value; break;
            case "ball": account.Ball += today.value; break;
            case "ball_super": account.BallSuper += today.value; break;
        }
        if (day % DaysOfWeek != 0) return;
        AddWeek(rewards.weeks[(day / DaysOfWeek - 1) % rewards.weeks.Length], news);
    }

    /// <summary>Adds the reward for a full week of attendance, and those of the weekly missions.</summary>
    void AddWeek(AttendaceWeekReward week, List<string> news)
    {
        const int Guides = 6, BattlesOfMission = 10;
        if (week.kind == "super_ball") account.BallSuper += week.value;
        else news.Add($"attendance: {week.kind}");
        if (week.kind == "hero") account.HeroCount = Math.Min(account.HeroCount + 1, content.Heroes.Count);

        int missions = Math.Min(Guides, 2 + habits.world / BattlesOfMission);
        account.Gold += missions * ChallengeLevels.MissionGold;
        account.Chip += missions * ChallengeLevels.MissionChip;
    }

    public void AddMail(MessageData? mail)
    {
        if (mail == null) return;
        account.Gold += mail.gold;
        account.Chip += mail.chip;
    }

    /// <summary>Finishes the lessons that the player's usual day completes.</summary>
    void AddLessons(int day)
    {
        const int LastGuideLesson = 1999, LeagueBoxes = 4007, BoxesOfLesson = 20;
        var guided = content.ClickSchool.Keys.Where(id => id <= LastGuideLesson).Order().Take(habits.world * day);
        foreach (int id in guided.Concat(lessonsByDay.GetValueOrDefault(day, []))) account.Finish(id, content);
        if (account.School.LeagueBoxOpen > BoxesOfLesson) account.Finish(LeagueBoxes, content);
        if (HasWarIsland) AddWarIslandLessons(day);
    }

    void AddWarIslandLessons(int day)
    {
        const int FirstSummon = 2070, BetweenSummons = 20, SuperMonsters = 5, FirstDefence = 2400, DefenceLessons = 20;
        account.Finish(FirstSummon + BetweenSummons * Math.Min(SuperMonsters - 1, superMonsters++), content);
        int lastRound = Math.Min(LastStart, day) + RoundsOfDefence;
        for (int i = 0; i < DefenceLessons; i++)
            if (lastRound > RoundsOfDefence * (i + 1)) account.Finish(FirstDefence + i, content);
    }

    /// <summary>Lessons that every player finishes without looking for them, by day.</summary>
    static readonly Dictionary<int, int[]> lessonsByDay = new()
    {
        [1] = [2300, 3005, 3009, 4001, 4004, 4006], [2] = [4011, 4012], [3] = [4008], [4] = [3006, 3010],
        [6] = [3013, 4014], [14] = [4009], [30] = [4010],
    };

    public static double Middle(int[] range) => (range[0] + range[1]) / 2.0;
}
