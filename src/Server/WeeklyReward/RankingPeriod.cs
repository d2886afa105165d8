namespace Fablemarch.Server;

/// <summary>A week or month for which players are ranked. Both start at the same hour as a League season.</summary>
readonly record struct RankingPeriod(bool IsMonth, int Number)
{
    const int MonthsOfYear = 12;
    const int BeginHour = 1; // Hour at which a month's ranking begins on the first day of the month (UTC).

    /// <summary>All ranking tables below this number belong to weekly and monthly rankings.</summary>
    public const int Tables = -100_000;

    const int MonthTables = Tables * 10; // All ranking tables below this number belong to monthly rankings.
    const int TablesOfPeriod = 10; // Number of ranking tables that are reserved for a week or month.

    public DateTime Begin =>
        IsMonth
            ? new(Number / MonthsOfYear, Number % MonthsOfYear + 1, 1, BeginHour, 0, 0, DateTimeKind.Utc)
            : LeagueRanking.BeginOf(Number);

    public RankingPeriod Last => this with { Number = Number - 1 };

    public RankingPeriod Next => this with { Number = Number + 1 };

    /// <summary>The weeks or months to which ranking tables belong, newest first.</summary>
    public static IEnumerable<RankingPeriod> All(IEnumerable<int> tables, bool isMonth)
    {
        var ofKind = tables.Where(table => isMonth ? table <= MonthTables : table is <= Tables and > MonthTables);
        var numbers = ofKind.Select(table => (FirstTable(isMonth) - table) / TablesOfPeriod).Distinct();
        return numbers.OrderDescending().Select(number => new RankingPeriod(isMonth, number));
    }

    public static RankingPeriod At(DateTime time, bool isMonth)
    {
        if (!isMonth) return new(isMonth, LeagueRanking.SeasonAt(time));
        var day = time.AddHours(-BeginHour);
        return new(isMonth, day.Year * MonthsOfYear + day.Month - 1);
    }

    /// <summary>Number of the ranking table in <see cref="Account.Points"/>.</summary>
    public int TableOf(WeeklyRewardKind kind) => FirstTable(IsMonth) - Number * TablesOfPeriod - (int)kind;

    public bool Has(int table) => table <= TableOf(default) && table > TableOf(default) - TablesOfPeriod;

    static int FirstTable(bool isMonth) => isMonth ? MonthTables : Tables;
}
