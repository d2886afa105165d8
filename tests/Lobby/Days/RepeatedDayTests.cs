using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Fablemarch.Server;
using Fablemarch.Server.Tests;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Three players send the same requests on several days. The files in the folder "Days" list the requests. Below each
/// stands what it changed in all that the server stores, on the first day and on each one that went differently. "says"
/// stands before the differences of the reply, and of the messages to all players, from those of the day before; "game"
/// before the changes in the data of the first player's game. So a test fails if something can be had twice, if
/// midnight or Monday doesn't reset a count, if an old value stays, or if a player isn't told. <see cref="Recording"/>
/// tells how to record them again.
/// </summary>
public sealed class RepeatedDayTests : DayBed
{
    /// <summary>How often each request is sent a day, unless it is refused before.</summary>
    const int Times = 2;

    const string Nothing = "nothing";

    /// <summary>
    /// Requests that this test can't repeat: they come before the login or end the session, or belong to the tutorial.
    /// </summary>
    static readonly string[] elsewhere = ["/Auth/", "/New", "/TestLogin", "/Game/Login", "/Game/GuestTo",
        "/Game/InitAccount", "/Game/Tutorial"];

    /// <summary>Requests that begin and end battles. <see cref="FightBed.Fight"/> sends them.</summary>
    static readonly string[] battles = ["Start", "End"];

    /// <summary>Lines that are no requests. They happen once a day.</summary>
    static readonly string[] once = ["provide", "letters", "pass", "sign in", "wait "];

    HashSet<string?> bots = [];
    SqliteConnection database = null!;
    bool hasEvents;
    long version;
    Dictionary<string, object> stored = [];

    /// <summary>
    /// Contents of the last request's reply and of the messages to all players, see <see cref="ReplyValues"/>.
    /// </summary>
    Dictionary<string, object> learned = [];

    /// <summary>The game of <see cref="DayBed.Me"/>.</summary>
    GameCopy game = null!;

    [TearDown]
    public void CloseDatabase()
    {
        version = 0;
        database?.Dispose();
    }

    /// <param name="days">Days after the first Monday.</param>
    [TestCase("requests", 0, 1, 4, 7, 28)] // The last one is the first day of a month.
    [TestCase("friends", 0, 1, 2, 7)]
    [TestCase("limits", 0, 1, 9)] // After the second day, the players stay away for a week.
    [TestCase("events", 0, 1, 7, 8, 14, 21, 28, 35, 42, 49, 50)] // Another event begins in each week.
    public async Task Each_request_changes_on_every_day_what_is_recorded(string name, params int[] days)
    {
        game = new(
            Directory.CreateDirectory(System.IO.Path.Combine(System.IO.Path.GetDirectoryName(Path)!, "game")).FullName);
        bots = [.. Content.Bots.All.Select(bot => bot.nickname)];
        Connect();
        foreach (string friend in Friends) Players[friend].Register(friend);
        Dice.FixedResult = name == "friends" ? 0.6 : 0; // With 0, simulated players never attack in the league.
        var recording = new Recording($"{name}.txt");
        (string Request, List<string> Lines)[] played = [.. recording.Steps.Select(request =>
            (request, new List<string>()))];
        var earlier = new Outcome?[played.Length];
        var data = GameCopy.Read();
        hasEvents = name == "events"; // Otherwise they would make nearly every day different.
        database = BackedUpDatabaseFile.Connect(Path);
        stored = Read();
        var first = Time.GetUtcNow().UtcDateTime;
        foreach (var day in days.Select(number => first.AddDays(number)))
        {
            foreach (var open in Channels.Values) open.LeaveChat();
            Time.Reach(day);
            foreach (var (i, (request, lines)) in played.Index())
            {
                var last = earlier[i] ?? new("", [], "");
                string changes = await Repeat(request);
                var newData = GameCopy.Read();
                var now = earlier[i] = new(changes, learned, StoredValues.DescribeChanges(data, newData, "", day));
                data = newData;
                string date = day.ToString("    ddd d MMM", CultureInfo.InvariantCulture);
                if (now.Stored != last.Stored) lines.Add($"{date}: {now.Stored}");
                if (StoredValues.DescribeChanges(last.Said, now.Said, "", day) is not "" and var said)
                    lines.Add($"{date} says: {said}");
                if (now.Game != last.Game) lines.Add($"{date} game: {now.Game}");
            }
        }
        recording.Check(played.Select(one => one.Lines), most: 5);

        await CheckRestart(
            [.. from one in played.Zip(earlier) where one.Second!.Stored == $"{Times} x {Nothing}"
                select one.First.Request]);
    }

    /// <summary>After a restart, the server must give the same replies from its database.</summary>
    /// <param name="requests">Requests that change nothing. Messages and battles are left out.</param>
    async Task CheckRestart(string[] requests)
    {
        string[] before = await SeeAll();
        Player.Dispose();
        await Server.DisposeAsync();
        await StartServer();
        Connect();
        Assert.That(await SeeAll(), Is.EqualTo(before));

        async Task<string[]> SeeAll()
        {
            Disconnect();
            foreach (var player in Players.Values) player.SignIn();
            stored = Read();
            var all = new List<string>();
            foreach (string request in requests)
                if (!request.Contains("message ", StringComparison.Ordinal)
                    && !request.Contains("fight ", StringComparison.Ordinal))
                {
                    all.Add(
                        $"{request}: {await Repeat(request)}, {StoredValues.DescribeChanges([], learned, "", default)}");
                }
            return [.. all];
        }
    }

    [Test]
    public void Every_request_is_sent()
    {
        string[] sent = [.. Directory.GetFiles(Folder(), "*.txt").SelectMany(File.ReadLines)
            .SelectMany(line => line.Split(' '))];
        Assert.That(
            RequestRoutes.All.Keys.Where(route =>
                !elsewhere.Any(route.StartsWith) && !battles.Any(route.EndsWith) && !sent.Contains(route[6..])),
                Is.Empty, "add these requests to a file in the folder 'days'");
    }

    /// <summary>Sends a request several times: as often as its line says, or else twice.</summary>
    /// <returns>What it changed each time.</returns>
    async Task<string> Repeat(string request)
    {
        var outcomes = new List<(string What, int Times)>();
        int times = Times;
        if (char.IsDigit(request[0])) (times, request) = (request[0] - '0', request[2..]);
        string player = NameIn(request);
        learned = [];
        for (int i = 0; i < times; i++)
        {
            string outcome;
            bool isRefused = false;
            try
            {
                await Send(request);
                var now = Read();
                outcome = StoredValues.DescribeChanges(stored, now, player, Time.GetUtcNow().UtcDateTime);
                if (outcome == "") outcome = Nothing;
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
        await Listen();
        return string.Join(" | ", outcomes.Select(one => one.Times == 1 ? one.What : $"{one.Times} x {one.What}"));
    }

    /// <summary>
    /// Adds the messages that have come since the last call to <see cref="learned"/>, without what bots say.
    /// </summary>
    /// <param name="first">The player who has sent a message. The others hear of it when the server has handled
    /// it.</param>
    private protected override async Task Listen(string first = Me)
    {
        var now = Time.GetUtcNow().UtcDateTime;
        foreach (var (name, open) in Channels.OrderBy(one => one.Key != first))
            foreach (var message in await open.Receive())
            {
                var content = (string?)message["C"] is { } text ? JsonNode.Parse(text)! : message["E"]!;
                if (content is JsonObject && bots.Contains((string?)content["nickname"])) continue;
                string path = $"{name} hears {message["H"]}";
                ReplyValues.Add(learned, path, 1, now);
                ReplyValues.Add(learned, path, content, now);
                if (name == Me) GameCopy.Take(message);
            }
    }

    private protected override JsonNode Take(string request, JsonNode reply, params (string Name, object Value)[] sent)
    {
        game.SetTime(Time.GetUtcNow().UtcDateTime);
        GameCopy.Take(request, reply, new(sent.Select(field => KeyValuePair.Create(field.Name, $"{field.Value}"))));
        return Learn(reply);
    }

    private protected override JsonNode Learn(JsonNode reply)
    {
        ReplyValues.Add(learned, "", base.Learn(reply), Time.GetUtcNow().UtcDateTime);
        return reply;
    }

    private protected override void HandleLogin(string name, JsonNode reply)
    {
        ReplyValues.Add(learned, "", reply, Time.GetUtcNow().UtcDateTime);
        if (name == Me) GameCopy.TakeLogin(reply);
    }

    private protected override void Provide()
    {
        base.Provide();
        stored = Read();
    }


    Dictionary<string, object> Read()
    {
        long now = (long)database.Ask("PRAGMA data_version")!;
        if (now == version) return stored; // Nothing was written since the last reading.
        version = now;
        return StoredValues.Read(database, Time.GetUtcNow().UtcDateTime, hasEvents);
    }

    static string Folder([CallerFilePath] string here = "") => System.IO.Path.GetDirectoryName(here)!;

    /// <param name="Stored">What a request has changed on the server each time.</param>
    /// <param name="Said">What its replies and the messages to all players have said.</param>
    /// <param name="Game">What it has changed in the game's data.</param>
    sealed record Outcome(string Stored, Dictionary<string, object> Said, string Game);
}
