using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>Base of tests in which three players send the requests that the files in this folder list.</summary>
[InTimeZone("UTC")] // Simulated players play at certain hours of the local time.
public abstract class DayBed : FightBed
{
    private protected const string Me = "Aladdin";

    private protected static readonly string[] Friends = ["Sindbad", "Uta"];

    /// <summary>Clans that the players found in the files.</summary>
    static readonly string[] clans = ["OddSocks", "TeaCups"];

    int fights;

    private protected Dictionary<string, Player> Players { get; } = [];
    private protected Dictionary<string, PlayerChannels> Channels { get; } = [];

    [TearDown]
    public void EndSessions()
    {
        Disconnect();
        foreach (string name in Friends)
            if (Players.Remove(name, out var friend)) friend.Dispose();
    }

    private protected void Disconnect()
    {
        foreach (var open in Channels.Values) open.Dispose();
        Channels.Clear();
    }

    /// <summary>Sends a request or message, as a line in the files describes it.</summary>
    private protected async Task Send(string line)
    {
        string name = NameIn(line);
        var player = Players[name];
        string[] words = (name == Me ? line : line[(name.Length + 2)..]).Split(' ');
        switch (words)
        {
            case ["provide"]: Provide(); break;
            case ["letters"]: WriteLetters(); break;
            case ["pass"]: Change(account => account.AddPass(2, Time.GetUtcNow().UtcDateTime)); break;
            case ["sign", "in"]:
                if (Channels.Remove(name, out var earlier)) earlier.Dispose();
                var login = player.SignIn();
                Channels[name] = await PlayerChannels.Open(login);
                HandleLogin(name, login);
                break;
            case ["message", var message, .. var fields]:
                await Channels[name].Send(message, new(Fields(fields)));
                await Listen(name);
                break;
            case ["wait", var seconds, "s"]: Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(Number(seconds)));
                break;
            case ["fight", var kind, var end]: Fight(kind, end, 1); break;
            case ["fight", var kind, var end, var rank]: Fight(kind, end, Number(rank)); break;
            case [var request, .. var fields]:
                (string, object)[] sent = [.. Fields(fields).Select(field => (field.Key, (object)field.Value))];
                if (name == Me) Ask(request, sent);
                else Learn(player.Ask($"Game/{request}", sent));
                break;
        }
    }

    /// <summary>Creates the connections to a server that has just started.</summary>
    private protected void Connect()
    {
        Players[Me] = Player;
        foreach (string name in Friends) Players[name] = new(Server, $"{name}'s") { Time = Time };
    }

    /// <summary>Reads the messages that have come since the last call.</summary>
    /// <param name="first">The player who has sent a message. The others hear of it when the server has handled
    /// it.</param>
    private protected virtual async Task Listen(string first = Me)
    {
        foreach (var open in Channels.Values) await open.Receive();
    }

    /// <summary>The player who sends a request. Requests of others than <see cref="Me"/> begin with the name.</summary>
    private protected static string NameIn(string request) =>
        Friends.FirstOrDefault(name => request.StartsWith($"{name}: ", StringComparison.Ordinal), Me);

    private protected override JsonNode Take(string request, JsonNode reply,
        params (string Name, object Value)[] sent) =>
        Learn(reply);

    /// <summary>Called with each reply.</summary>
    /// <exception cref="RequestRefusedException">The server has refused the request.</exception>
    private protected virtual JsonNode Learn(JsonNode reply) =>
        (string?)reply["E"] is { } code ? throw new RequestRefusedException((ErrorCode)Number(code)) : reply;

    private protected virtual void HandleLogin(string name, JsonNode reply) { }

    static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    IEnumerable<KeyValuePair<string, string>> Fields(IEnumerable<string> words) =>
        words.Select(word => word.Split('=', 2)).Select(field => KeyValuePair.Create(field[0], Value(field[1])));

    /// <summary>Replaces a name in braces by the number that it has today.</summary>
    string Value(string text) => text switch
    {
        "{clan}" =>
            $"{clans.Select(name => Player.Ask("Game/ClanIntroduce", ("name", name))["clan"]?["seq"]).FirstOrDefault(number => number != null) ?? 0}",
        "{letter}" => $"{ReadMail().FirstOrDefault()?.seq}",
        "{guest}" => $"{ReadAccount().Today.Hero}",
        "{midnight}" => $"{(ReadAccount().Today.End - DateTime.UnixEpoch).TotalSeconds}",
        "{trade}" => $"{ReadAccount().TreasureShip.Mod(Content)}",
        "{notice}" => $"{Player.Ask("Game/NoticeList")["numbers"]![0]}",
        "{note}" =>
            $"{Player.Ask("Game/AnalyticsHeroReviewMyList", ("page", 1), ("sort", 0))["list"]!.AsArray().FirstOrDefault()?["seq"] ?? 0}",
        "{victory}" => WriteConquest(isWon: true),
        "{defeat}" => WriteConquest(isWon: false),
        _ => text,
    };

    /// <summary>The log of a fight at the first place of a conquest.</summary>
    string WriteConquest(bool isWon)
    {
        var stage = Content.Stages[Content.ConquestRows[1].Stage];
        int[] foes = [.. Content.EnemiesOf(stage, stage.Pages + 2)];
        string fall = isWon
            ? string.Concat(foes.Select((_, i) => $"0,500,{i + 5},11:0,500,0,6&11,1:")) + "0,1200,run,13&0:"
            : "0,2000,0,11:";
        return CompressedText.Pack(
            BattleLogText.WriteBattle(Lineup(LineupKind.Conquest), foes, $"0,{++fights},0,39&1,0,0,0:{fall}"));
    }

    /// <summary>Writes the player a letter with each thing that a letter can contain.</summary>
    void WriteLetters() => Change(account =>
    {
        var now = Time.GetUtcNow().UtcDateTime;
        account.AddAdminLetter("second", Content, now);
        foreach (var (kind, ids) in new[] { ("mod", new[] { 1, 2, 3, 101 }), ("item", [1101, 2011, 2013, 2014]),
            ("spray", [1]) })
            foreach (var (rank, id) in ids.Index())
                account.AddLetter(new(RewardPlace.MessageAdmin, "second"), now).Attach(kind, rank, id, rank + 2);
        account.AddLetter(new(RewardPlace.MessageAdmin, "second"), now).hero_id = 19;
        account.AddLetter(new(RewardPlace.MessageAdmin, "second"), now).skin_id = 1;
    });

    /// <summary>
    /// Gives the player enough of everything that requests cost, and completes what takes longer than a day.
    /// </summary>
    private protected virtual void Provide()
    {
        using var store = new AccountStore(Path);
        store.RunTransaction(() =>
        {
            foreach (var friend in Friends.Select(name => store.ByNickname(name)!))
            {
                friend.Gold = 1_000_000;
                foreach (var hero in friend.Heroes) (hero.r, hero.t) = (50, 50);
            }
            var account = store.ByNickname(Me)!;
            account.Gold = 1_000_000;
            account.Chip = 100_000;
            account.Ball = 10_000;
            account.BallSuper = 1000;
            account.Exp = 5000;
            foreach (int id in (int[])[2, 3, 4, 5, 10, 11, 13, 16]) account.AddHero(id, Content);
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (50, 50);
            foreach (int id in Content.ModRanks.Keys) account.Mods[id] = 50;
            foreach (int id in Content.Items.Keys) account.Items[id] = 50;
            foreach (int id in Content.SprayRanks.Keys) account.Sprays[id] = 50;
            foreach (var stage in account.Stages) stage.stage_now = Content.Stages[stage.id].Pages + 1;
            // The next victory brings the highest grade.
            account.Points[LeagueRanking.TableOf(account.League.Season)] = 995;
            account.Records.TotalWorld = Math.Max(500, account.Records.TotalWorld);
            account.TreasureShip.Points = TreasureShipPrices.Points;
            account.Today.Missions = [1, 11, 21, 31]; // Balls, stages, League, Defence.
            foreach (var mission in account.Today.WorldMissions)
                mission.c = Content.Goals.world_missions.First(one => one.id == mission.i).count;
            if (store.Clans.Find(one => one.Find(account.Id) != null) is { } clan)
                (clan.Attendance.Answers, clan.Mission.Done) = (Math.Max(48, clan.Attendance.Answers), 9999);
            return true;
        });
    }
}
