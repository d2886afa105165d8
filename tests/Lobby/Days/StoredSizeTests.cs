using System.Collections;
using System.Reflection;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Fablemarch.Server;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Checks that the stored data of an account, a clan or a party doesn't grow without a limit. Each request reads and
/// writes all of it, while other requests wait. To store a list without a limit, use <see cref="EntryTable{T}"/>.
/// </summary>
public sealed class StoredSizeTests : DayBed
{
    /// <summary>How often a request is repeated that makes nothing longer.</summary>
    const int Quiet = 3;

    /// <summary>How often the same request can make something longer.</summary>
    const int MostGrowths = 300;

    /// <summary>Longest row of each table, in letters.</summary>
    static readonly (string Table, Type Type, int Longest)[] tables = [("account", typeof(Account), 40_000),
        ("company", typeof(Clan), 20_000), ("party", typeof(ConquestParty), 4_000)];

    /// <summary>Lists that these requests can't fill, and what limits them.</summary>
    static readonly Dictionary<string, string> unfilled = new()
    {
        ["account.Platforms"] = "only servers of developers fill it, with two entries",
        ["account.LastMessages"] = "the number of channels",
        ["account.Explained"] = "the groups of the tutorial",
        ["account.Fair.Words.w_c_l"] = "the three words of the event",
        ["account.Fair.Dug"] = "the three rewards of the treasure hunt",
        ["company.SentOff"] = "the number of simulated players",
    };

    /// <summary>Lengths to which texts are extended. The longest one is used that the server accepts.</summary>
    static readonly int[] lengths = [4000, 2000, 1000, 256, 128, 120, 100];

    /// <summary>Most entries of each list that were stored at a time, by the path of the list.</summary>
    readonly Dictionary<string, int> most = [];

    SqliteConnection database = null!;

    [TearDown]
    public void CloseDatabase() => database.Dispose();

    [Test]
    public async Task Nothing_grows_beyond_its_limit_whatever_is_asked()
    {
        Connect();
        foreach (string friend in Friends) Players[friend].Register(friend);
        database = BackedUpDatabaseFile.Connect(Path);
        var first = Time.GetUtcNow().UtcDateTime;
        // Some requests make others impossible on the same day: a player who has left a clan, for example, can't join
        // another one. Therefore the files are repeated on four days, each time beginning with another file.
        string[] files = ["friends", "limits", "requests", "events"];
        foreach (int day in (int[])[0, 1, 7, 28])
        {
            foreach (var open in Channels.Values) open.LeaveChat();
            Time.Reach(first.AddDays(day));
            foreach (string file in files)
                foreach (string line in new Recording($"{file}.txt").Steps)
                    await Repeat(char.IsDigit(line[0]) ? line[2..] : line);
            files = [.. files[1..], files[0]];
        }
        Assert.That(tables.SelectMany(one => ListsOf(one.Type, one.Table)).Except(most.Keys).Except(unfilled.Keys),
            Is.Empty, "add requests that fill these lists to the files");
    }

    [Test]
    public void Player_who_comes_every_other_week_for_years_keeps_a_short_account()
    {
        database = BackedUpDatabaseFile.Connect(Path);
        for (int visit = 0; visit < 60; visit++)
        {
            Player.SignIn();
            Fight("stage", "won");
            foreach (string page in (string[])["TimeUpdate", "LeagueMain", "WeeklyRewardTopUser"])
                Player.Ask($"Game/{page}", ("t", 1));
            Measure($"visit {visit}");
            Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(14));
        }
        Assert.That((most["account.Points"], most["account.Green.Stays"]), Is.LessThan((200, 30)));
    }

    /// <summary>Sends a request as often as it makes something longer.</summary>
    async Task Repeat(string line)
    {
        int before = Measure(line), length = 0, growths = 0;
        string[] tries = [.. lengths.Select(letters => Extend(line, letters)).Append(line).Distinct()];
        for (int quiet = 0; quiet < Quiet; quiet++)
        {
            while (!await TrySend(tries[length]))
                if (++length == tries.Length) return;
            int now = Measure(line);
            if (now > before) (quiet, growths) = (-1, growths + 1);
            Assert.That(growths, Is.LessThan(MostGrowths), $"each '{line}' makes something longer");
            before = Math.Max(before, now);
        }
    }

    async Task<bool> TrySend(string line)
    {
        // The server refuses a player who changes too much at once.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(0.5));
        try
        {
            await Send(line);
            return true;
        }
        catch (RequestRefusedException)
        {
            return false;
        }
    }

    /// <summary>Extends the texts in a request that a player has typed, but no names.</summary>
    static string Extend(string line, int length) =>
        string.Join(' ', line.Split(' ').Select(word => word.Split('=') is [var field, [>= 'A' and <= 'Z', ..] text]
            && !field.EndsWith("name", StringComparison.Ordinal) && !bool.TryParse(text, out _)
            ? $"{field}={text.PadRight(length, 'ä')}"
            : word));

    /// <summary>Reads everything that is stored, and checks its length.</summary>
    /// <returns>Number of entries in all lists, with the letters of all texts.</returns>
    int Measure(string line)
    {
        int size = 0;
        foreach (var (table, _, longest) in tables)
        {
            using var command = database.Command($"SELECT state FROM {table}");
            foreach (string state in command.Rows(static row => row.GetString(0)))
            {
                if (state.Length > longest)
                    Assert.Fail($"'{line}' has made a row of '{table}' longer than {longest} letters: {state}");
                most[table] = Math.Max(most.GetValueOrDefault(table), state.Length);
                size += Count(JsonNode.Parse(state), table);
            }
        }
        return size;
    }

    int Count(JsonNode? node, string path)
    {
        int entries = node switch { JsonArray list => list.Count, JsonObject members => members.Count, _ => 0 };
        if (entries > 0) most[path] = Math.Max(most.GetValueOrDefault(path), entries);
        return entries + node switch
        {
            JsonArray list => list.Sum(one => Count(one, path)),
            JsonObject members => members.Sum(one => Count(one.Value, $"{path}.{one.Key}")),
            JsonValue value when value.TryGetValue(out string? text) => text.Length,
            _ => 0,
        };
    }

    /// <summary>Paths of all lists in a stored type, as <see cref="Count"/> writes them.</summary>
    static IEnumerable<string> ListsOf(Type type, string path)
    {
        foreach (var property in type.GetProperties())
        {
            if (!property.CanWrite || property.IsDefined(typeof(JsonIgnoreAttribute))) continue;
            string name = $"{path}.{property.GetCustomAttribute<JsonPropertyNameAttribute>()?.Name ?? property.Name}";
            var kind = Nullable.GetUnderlyingType(property.PropertyType) ?? property.PropertyType;
            if (kind == typeof(string) || kind.IsPrimitive) continue;
            var inner = kind;
            if (kind.IsAssignableTo(typeof(IEnumerable)))
            {
                yield return name;
                inner = kind.IsArray ? kind.GetElementType()! : kind.GetGenericArguments().LastOrDefault(typeof(int));
            }
            if (inner.Namespace!.StartsWith(nameof(Fablemarch), StringComparison.Ordinal))
                foreach (string list in ListsOf(inner, name)) yield return list;
        }
    }
}
