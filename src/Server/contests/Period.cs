namespace Fablemarch.Server;

/// <summary>A week or a month of contests. Both begin at the hour at which a season on the Long Green does.</summary>
readonly record struct Period(bool IsMonth, int Number)
{
    const int Year = 12, Hour = 1;

    /// <summary>All tables below are those of contests.</summary>
    public const int Tables = -100_000;

    public DateTime Begin => IsMonth ? new(Number / Year, Number % Year + 1, 1, Hour, 0, 0, DateTimeKind.Utc) : GreenTable.BeginOf(Number);

    public Period Last => this with { Number = Number - 1 };

    public Period Next => this with { Number = Number + 1 };

    public static Period At(DateTime time, bool isMonth) =>
        new(isMonth, isMonth ? time.AddHours(-Hour) is var day ? day.Year * Year + day.Month - 1 : 0 : GreenTable.SeasonAt(time));

    /// <summary>Where its points are kept beside those of the tales.</summary>
    public int TableOf(Contest contest) => Tables * (IsMonth ? 10 : 1) - Number * 10 - (int)contest;

    public bool Has(int table) => table <= TableOf(default) && table > TableOf(default) - 10;
}
