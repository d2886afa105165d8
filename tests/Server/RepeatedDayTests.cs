using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using Fablemarch.Tests;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server.Tests;

/// <summary>
/// Two players send the same requests on several days. The files in the folder "days" list the requests. Below each stands what it changed in all that
/// the server stores, on the first day and on each one that went differently. So a test fails if something can be had twice, if midnight or Monday
/// doesn't reset a count, or if an old value stays. After an intended change, or to add a request to a file, record it again:
/// <code>GOLDEN=new dotnet test tests/Server --filter RepeatedDayTests</code>
/// </summary>
public sealed class RepeatedDayTests : FightBed
{
    /// <summary>How often each request is sent a day, unless it is refused before.</summary>
    const int Times = 2;

    const string Me = "Aladdin", Friend = "Sindbad", Nothing = "nothing";

    /// <summary>Requests that this test can't repeat: they come before the login or end the session, or belong to the tutorial.</summary>
    static readonly string[] elsewhere = ["/Auth/", "/New", "/TestLogin", "/Game/Login", "/Game/GuestTo", "/Game/InitAccount", "/Game/Tutorial"];

    /// <summary>Requests that begin and end battles. <see cref="FightBed.Fight"/> sends them.</summary>
    static readonly string[] battles = ["Start", "End"];

    /// <summary>Lines that are no requests. They happen once a day.</summary>
    static readonly string[] once = ["provide", "sign in", "wait "];

    readonly Dictionary<Player, TestConnection> connections = [];
    TimeZoneOverride zone = null!;
    Player friend = null!;
    SqliteConnection database = null!;
    bool hasEvents;
    long version;
    Dictionary<string, object> stored = [];

    [OneTimeSetUp]
    public void SetTimeZone() => zone = new("UTC"); // Simulated players play at certain hours of the local time.

    [OneTimeTearDown]
    public void RestoreTimeZone() => zone.Dispose();

    [TearDown]
    public void Disconnect()
    {
        foreach (var connection in connections.Values) connection.Dispose();
        connections.Clear();
        version = 0;
        friend?.Dispose();
        database?.Dispose();
    }

    /// <param name="days">Days after the first Monday.</param>
    [TestCase("requests", 0, 1, 2, 3, 4, 7, 28)] // The last one is the first day of a month.
    [TestCase("events", 0, 1, 7, 8, 14, 21, 28, 35, 42, 49, 50)] // Another event begins in each week.
    public async Task Each_request_changes_on_every_day_what_is_recorded(string name, params int[] days)
    {
        friend = new Player(Server, "there") { Time = Time };
        friend.Register(Friend);
        Dice.FixedResult = 0;
        string file = System.IO.Path.Combine(Folder(), "days", $"{name}.txt");
        var recorded = Parse(File.ReadAllLines(file));
        var played = recorded.ConvertAll(one => new Entry(one.Request, []));
        string[] last = new string[played.Count];
        hasEvents = name == "events"; // Otherwise they would make nearly every day different.
        database = BackedUpDatabaseFile.Connect(Path);
        stored = Read();
        var first = Time.GetUtcNow().UtcDateTime;
        foreach (var day in days.Select(number => first.AddDays(number)))
        {
            Time.Reach(day);
            foreach (var (i, (request, lines)) in played.Index())
            {
                string outcome = await Repeat(request);
                if (outcome != last[i]) lines.Add(string.Create(CultureInfo.InvariantCulture, $"    {day:ddd d MMM}: {outcome}"));
                last[i] = outcome;
            }
        }
        if (Environment.GetEnvironmentVariable("GOLDEN") == "new") File.WriteAllLines(file, played.SelectMany(one => one.Lines.Prepend(one.Request)));
        else Assert.That(string.Concat(recorded.Zip(played).Select(Describe).Where(text => text != "").Take(5)), Is.Empty);

        // After a restart, the server must give the same replies from its database.
        string[] views = [.. played.Where((_, i) => last[i].StartsWith(Nothing, StringComparison.Ordinal)).Select(one => one.Request)];
        string[] before = await SeeAll();
        Player.Dispose();
        await Server.DisposeAsync();
        await StartServer();
        friend = new Player(Server, "there") { Time = Time };
        friend.SignIn();
        Assert.That(await SeeAll(), Is.EqualTo(before));

        async Task<string[]> SeeAll()
        {
            Player.SignIn();
            var all = new List<string>();
            foreach (string view in views) all.Add($"{view}: {await Send(view)}");
            return [.. all];
        }
    }

    [Test]
    public void Every_request_is_sent()
    {
        string[] sent = [.. Directory.GetFiles(System.IO.Path.Combine(Folder(), "days")).SelectMany(File.ReadLines).SelectMany(line => line.Split(' '))];
        Assert.That(RequestRoutes.All.Keys.Where(route => !elsewhere.Any(route.StartsWith) && !battles.Any(route.EndsWith) && !sent.Contains(route[6..])),
            Is.Empty, "add these requests to a file in the folder 'days'");
    }

    /// <summary>Sends a request several times: as often as its line says, or else twice.</summary>
    /// <returns>What it changed each time.</returns>
    async Task<string> Repeat(string request)
    {
        var outcomes = new List<(string What, int Times)>();
        string player = request.StartsWith($"{Friend}: ", StringComparison.Ordinal) ? Friend : Me;
        int times = Times;
        if (char.IsDigit(request[0])) (times, request) = (request[0] - '0', request[2..]);
        for (int i = 0; i < times; i++)
        {
            string outcome;
            bool isRefused = false;
            try
            {
                var reply = await Send(request);
                var now = Read();
                outcome = StoredValues.DescribeChanges(stored, now, player, Time.GetUtcNow().UtcDateTime);
                if (outcome == "") outcome = Nothing;
                if (reply is JsonArray heard) outcome += $" and hears {string.Join(", ", heard)}";
                stored = now;
            }
            catch (RequestRefusedException refusal)
            {
                (outcome, isRefused) = ($"refused: {refusal.Code}", true);
            }
            if (outcomes is [.., var same] && same.What == outcome) outcomes[^1] = (outcome, same.Times + 1);
            else outcomes.Add((outcome, 1));
            if (isRefused || once.Any(request.Contains)) break;
        }
        return string.Join(" | ", outcomes.Select(one => one.Times == 1 ? one.What : $"{one.Times} x {one.What}"));
    }

    async Task<JsonNode> Send(string line)
    {
        var player = Player;
        if (line.StartsWith($"{Friend}: ", StringComparison.Ordinal)) (player, line) = (friend, line[(Friend.Length + 2)..]);
        string[] words = line.Split(' ');
        switch (words)
        {
            case ["provide"]: Provide(); return "";
            case ["sign", "in"]:
                if (connections.Remove(player, out var earlier)) earlier.Dispose();
                connections[player] = await TestConnection.Open(player.SignIn(), "ConquestLogin");
                return "";
            case ["message", var name, .. var fields]: return await Tell(connections[player], name, fields);
            case ["wait", var seconds, "s"]: Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(Number(seconds))); return "";
            case ["fight", var kind, var end]: Fight(kind, end, 1); return "";
            case ["fight", var kind, var end, var rank]: Fight(kind, end, Number(rank)); return "";
        }
        return Granted(player.Ask($"Game/{words[0]}", [.. Fields(words.Skip(1)).Select(field => (field.Key, (object)field.Value))]));
    }

    /// <summary>Sends a message about a conquest.</summary>
    /// <returns>Names and errors of all messages that have come since the last one.</returns>
    async Task<JsonNode> Tell(TestConnection connection, string name, string[] fields)
    {
        const string Last = "ConquestMacroChat"; // Without a valid phrase it is always refused, after the message has been handled.
        await connection.SendMessage(name, new Dictionary<string, string>(Fields(fields)));
        await connection.SendMessage(Last, new { msg = -1 });
        var heard = new JsonArray();
        while (JsonNode.Parse(await connection.Receive())! is var message && (string?)message["H"] != Last)
            heard.Add($"{message["H"]} {message["E"]}".TrimEnd());
        return heard;
    }

    private protected override JsonNode Granted(JsonNode reply) =>
        (string?)reply["E"] is { } code ? throw new RequestRefusedException((ErrorCode)Number(code)) : reply;

    static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    IEnumerable<KeyValuePair<string, string>> Fields(IEnumerable<string> words) =>
        words.Select(word => word.Split('=', 2)).Select(field => KeyValuePair.Create(field[0], Value(field[1])));

    /// <summary>Replaces a name in braces by the number that it has today.</summary>
    string Value(string text) => text switch
    {
        "{clan}" => $"{Player.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]}",
        "{letter}" => $"{ReadAccount().Mail.FirstOrDefault()?.seq}",
        "{guest}" => $"{ReadAccount().Today.Hero}",
        "{trade}" => $"{ReadAccount().TreasureShip.Mod(Content)}",
        "{notice}" => $"{Player.Ask("Game/NoticeList")["numbers"]![0]}",
        _ => text,
    };

    /// <summary>Gives the player enough of everything that requests cost, and completes what takes longer than a day.</summary>
    void Provide()
    {
        using var store = new AccountStore(Path);
        store.RunTransaction(() =>
        {
            var (account, guest) = (store.ByNickname(Me)!, store.ByNickname(Friend)!);
            guest.Gold = 1_000_000;
            foreach (var hero in guest.Heroes) (hero.r, hero.t) = (50, 50);
            (account.Gold, account.Chip, account.Ball, account.BallSuper, account.Exp) = (1_000_000, 100_000, 10_000, 1000, 5000);
            foreach (int id in (int[])[2, 3, 4, 5, 10, 11, 13, 16]) account.Join(id, Content);
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (50, 50);
            foreach (int id in Content.ModRanks.Keys) account.Mods[id] = 50;
            foreach (int id in Content.Items.Keys) account.Items[id] = 50;
            foreach (int id in Content.SprayRanks.Keys) account.Sprays[id] = 50;
            foreach (var stage in account.Stages) stage.stage_now = Content.Stages[stage.id].Pages + 1;
            account.Points[LeagueRanking.TableOf(account.League.Season)] = 400;
            account.TreasureShip.Points = TreasureShipPrices.Points;
            account.Today.Missions = [1, 11, 21, 31]; // Balls, stages, League, Defence.
            foreach (var mission in account.Today.WorldMissions) mission.c = Content.Goals.world_missions.First(one => one.id == mission.i).count;
            if (store.Clans.All.FirstOrDefault(one => one.Find(account.Id) != null) is { } clan)
                (clan.Attendance.Answers, clan.Mission.Done) = (Math.Max(48, clan.Attendance.Answers), 9999);
            return true;
        });
        stored = Read();
    }

    Dictionary<string, object> Read()
    {
        long now = (long)database.Ask("PRAGMA data_version")!;
        if (now == version) return stored; // Nothing was written since the last reading.
        version = now;
        return StoredValues.Read(database, Time.GetUtcNow().UtcDateTime, hasEvents);
    }

    /// <summary>Reads requests and the indented lines below each.</summary>
    static List<Entry> Parse(string[] lines)
    {
        var all = new List<Entry>();
        foreach (string line in lines)
            if (line.StartsWith(' ')) all[^1].Lines.Add(line);
            else all.Add(new(line, []));
        return all;
    }

    static string Describe((Entry Recorded, Entry Played) one) => one.Recorded.Lines.SequenceEqual(one.Played.Lines) ? "" :
        $"\n{one.Recorded.Request}\n  recorded:\n{Others(one.Recorded, one.Played)}\n  now:\n{Others(one.Played, one.Recorded)}\n";

    static string Others(Entry one, Entry other) => string.Join('\n', one.Lines.Except(other.Lines));

    static string Folder([CallerFilePath] string here = "") => System.IO.Path.GetDirectoryName(here)!;

    sealed record Entry(string Request, List<string> Lines);
}
