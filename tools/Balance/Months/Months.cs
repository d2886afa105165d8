using System.Globalization;
using System.Text.Json;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// Plays the first days of three kinds of players in averages, with the prices and rewards of the game. Takes a second,
/// and tells after a change of numbers how far players get by which day.
/// </summary>
static class Months
{
    const int DaysOfMonth = 30;

    /// <summary>Players for whom each day of the first month must bring something new.</summary>
    const int WatchedPlayers = 2;

    /// <summary>
    /// Prints each day of each player. Returns whether every day of the first month brings something new to those who
    /// play up to half an hour a day.
    /// </summary>
    public static bool Play(int days, TextWriter output)
    {
        var content = GameContent.Find();
        bool isAlwaysNew = true;
        foreach (var (i, habits) in ReadHabits().Index())
        {
            output.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"\n{habits.name} a day: {habits.world} battles in stages, {habits.league} in the league, "
                + $"{habits.defence} defences, {habits.summon} super monsters"));
            output.WriteLine(" day  page again rank craft heroes     gold   chips yarn  sync  new");
            var empty = PlayDays(content, habits, days, output);
            if (i >= WatchedPlayers || empty.Count == 0) continue;
            isAlwaysNew = false;
            output.WriteLine($"days without anything new: {string.Join(", ", empty)}");
        }
        return isAlwaysNew;
    }

    /// <summary>Returns the days of the first month that bring nothing new.</summary>
    static List<int> PlayDays(GameContent content, PlayerHabits habits, int days, TextWriter output)
    {
        var start = content.Economy.start;
        var account = new AverageAccount
        {
            Gold = start.gold, Chip = start.chip, Ball = start.ball, BallSuper = start.ball_super,
        };
        var income = new DailyIncome(content, habits, account);
        var spending = new DailySpending(content, habits, account, income);
        var empty = new List<int>();
        for (int day = 1; day <= days; day++)
        {
            var news = new List<string>();
            CountBattles(account.Records, habits, day);
            income.Add(day, news);
            spending.Spend(day, news);
            if (news.Count == 0 && day <= DaysOfMonth) empty.Add(day);
            output.WriteLine(Describe(day, account, news));
        }
        return empty;
    }

    static void CountBattles(RecordInfo records, PlayerHabits habits, int day)
    {
        records.TotalWorld = habits.world * day;
        records.TotalLeague = habits.league * day;
        records.TotalDefence = habits.defence * day;
        records.TotalSummon = habits.summon * day;
    }

    static string Describe(int day, AverageAccount account, List<string> news)
    {
        string page = DailySpending.NameOfPage(account.ClearedPages);
        return string.Create(CultureInfo.InvariantCulture,
            $"{day,4} {page,5} {account.ClearedChallenges,5} {account.Ranks.Min(),4} {account.Techs.Min(),5} "
            + $"{account.HeroCount,6} {(int)account.Gold,8} {(int)account.Chip,7} {(int)account.BallSuper,4} "
            + $"{(int)account.Exp,5}  {string.Join(", ", news)}");
    }

    static PlayerHabits[] ReadHabits()
    {
        string file = Path.Combine(FolderFiles.Find("content"), "world", "economy.json");
        using var economy = JsonDocument.Parse(File.ReadAllText(file));
        return economy.RootElement.GetProperty("players").Deserialize<PlayerHabits[]>()!;
    }
}
