using System.Collections;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Server;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Reads what the server stores about players, their clans and their parties, and describes what has changed between
/// two readings.
/// </summary>
static class StoredValues
{
    /// <summary>
    /// Values that differ from run to run or say only up to when something was simulated, and the open battle, whose
    /// result counts.
    /// </summary>
    static readonly string[] ignored = ["Id", "Guest", "ConnectionKeyHash", "LastLogin", "Seen", "Until", "Visited",
        "Stays", "Stamp", "Battle", "LeftDays", "Left",
        "LastLetter", "seq", "kind", "Kind", "Time", "Rivals", "Matches", "Season", "Week", "Month"];

    /// <summary>
    /// The values by their path, such as "Aladdin.Records.DailyWorld". Lists are described by the number of their items
    /// and the sum of each number in them.
    /// </summary>
    public static Dictionary<string, object> Read(SqliteConnection file, DateTime now, bool hasEvents)
    {
        var all = new Dictionary<string, object>();
        foreach (var account in Rows<Account>("account"))
        {
            Add(account.Nickname, account);
            Add($"{account.Nickname}.Mail", Rows<MessageData>($"letter WHERE account = {account.Id} ORDER BY seq"));
            Add($"{account.Nickname}.Questions", Rows<Question>($"question WHERE account = {account.Id} ORDER BY seq"));
        }
        // Without those of bots.
        foreach (var clan in Rows<Clan>("company WHERE json_extract(state, '$.Members[0].Id') > 0")) Add("Clan", clan);
        foreach (var party in Rows<ConquestParty>("party")) Add("Party", party);
        foreach (string table in (string[])["note", "vote"])
            all[$"Rows of '{table}'"] = file.Ask($"SELECT count(*) FROM {table}")!;
        return all;

        IEnumerable<T> Rows<T>(string table)
        {
            using var command = file.Command($"SELECT state FROM {table}");
            return command.Rows(static row => JsonSerializer.Deserialize<T>(row.GetString(0))!);
        }

        void Add(string path, object? value, bool isListed = false)
        {
            switch (value)
            {
                case null or JsonNode: break;
                case string or DateTime
                    or DateOnly when isListed && !path.Contains(nameof(Account.Lineups), StringComparison.Ordinal):
                    break;
                case bool or int or short or long or double or Enum:
                    all[path] = (all.TryGetValue(path, out object? sum) ? (long)sum : 0)
                        + Convert.ToInt64(value, CultureInfo.InvariantCulture);
                    break;
                case string or ValueType:
                    all[path] = all.TryGetValue(path, out object? others) ? $"{others}; {value}" : value;
                    break;
                case IDictionary pairs:
                    foreach (DictionaryEntry pair in pairs)
                        Add($"{path}.{(pair.Key is int and < 0 and var table ? NameOf(table, now) : pair.Key)}",
                            pair.Value, isListed);
                    break;
                case IEnumerable items:
                    foreach (object item in items) Add(path, item, isListed: true);
                    break;
                default:
                    if (isListed) Add(path, 1);
                    foreach (var property in value.GetType().GetProperties())
                        if (property.CanWrite && !ignored.Contains(property.Name)
                            && (hasEvents || property.Name != nameof(Account.Events)))
                        {
                            Add($"{path}.{property.Name}", property.GetValue(value), isListed);
                        }
                    break;
            }
        }
    }

    /// <summary>
    /// Describes the changes in the order of their paths, such as "BallSuper -5, Records.SummonTry +1".
    /// </summary>
    /// <param name="player">Nickname that is left out of the paths.</param>
    public static string DescribeChanges(Dictionary<string, object> before, Dictionary<string, object> after,
        string player, DateTime now) => string.Join(", ",
        from path in before.Keys.Union(after.Keys).Order(StringComparer.Ordinal)
        let was = before.GetValueOrDefault(path)
        let value = after.GetValueOrDefault(path)
        where !Equals(was ?? 0L, value ?? 0L)
        select $"{(path.StartsWith($"{player}.", StringComparison.Ordinal) ? path[(player.Length + 1)..] : path)} {Describe(was, value, now)}");

    static string Describe(object? was, object? value, DateTime now) => (was ?? 0L, value ?? 0L) switch
    {
        (long before, long number) => $"{number - before:+0;-0}",
        (_, DateTime time) => string.Create(CultureInfo.InvariantCulture, $"in {(time - now).TotalHours:0.##} h"),
        (_, string text) => $"'{text}'",
        _ => "changed",
    };

    /// <summary>Name of a ranking table that belongs to a season, a week or a month, without its number.</summary>
    static string NameOf(int table, DateTime now)
    {
        if (table > RankingPeriod.Tables) return -table == LeagueRanking.SeasonAt(now) ? "season" : "earlier season";
        foreach (bool isMonth in (ReadOnlySpan<bool>)[false, true])
        {
            var period = RankingPeriod.At(now, isMonth);
            for (int ago = 0; ago < 3; ago++, period = period.Last)
                if (period.Has(table))
                    return $"{(isMonth ? "month" : "week")}{(ago > 0 ? $" -{ago}" : "")}.{(WeeklyRewardKind)(period.TableOf(default) - table)}";
        }
        return "earlier";
    }
}
