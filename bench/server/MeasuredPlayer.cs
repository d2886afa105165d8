using System.Diagnostics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using Fablemarch.Server.Tests;

namespace Fablemarch.Bench;

/// <summary>
/// Sends the requests of an evening one after another: a battle in a stage, then screens of the lobby.
/// </summary>
sealed class MeasuredPlayer : IDisposable
{
    /// <summary>
    /// Numbers of the requests that begin and end a battle. 20 seconds pass between them if the player asks every four
    /// seconds.
    /// </summary>
    public const int BattleStart = 0, BattleEnd = 5;

    /// <summary>Number of different requests.</summary>
    public const int Requests = 15;

    const int Stage = 1;

    /// <summary>Entries that make the log of a battle as long as an average one, about 30,000 letters.</summary>
    static readonly string blows = string.Concat(Enumerable.Repeat("0,900,0,6&2,1:", 2_000));

    readonly Player player;
    readonly HeroInfo[] lineup;
    readonly (string Name, Func<JsonNode> Send)[] requests;
    string log = "";

    /// <summary>The last clan of the page that the player has seen; 0 before the first page.</summary>
    int lastClan;

    public MeasuredPlayer(Player player, string guest)
    {
        this.player = player;
        lineup = Lineup(player.SignIn(guest));
        requests =
        [
            ("StageStart", BeginBattle), Plain("TimeUpdate"), Plain("MessageList", ("num", 0)), Plain("ClanInfo"),
            Plain("BannerIdInfo", ("banner_id", 1)),
            ("StageEnd", EndBattle), Plain("BallOpen", ("super", 0), ("count", 1)), Plain("LeagueMain", ("t", 1)),
            Plain("SummonMain"),
            Plain("BallOpen", ("super", 0), ("count", 1)), Plain("DefenceMain"), Plain("ClanHistoryList"),
            Plain("WeeklyRewardTopUser"), ("ClanList", ListClans),
            Plain("HeroRecord"),
        ];
    }

    /// <summary>Time for which the player has waited for the last reply.</summary>
    public TimeSpan Wait { get; private set; }

    /// <summary>Sends one of the requests, and returns its name.</summary>
    public string Send(int number)
    {
        var (name, send) = requests[number % requests.Length];
        return send()["E"] is { } refusal ? $"{name}, refused: {refusal}" : name;
    }

    public void Dispose() => player.Dispose();

    static HeroInfo[] Lineup(JsonNode login)
    {
        int[] ids = [.. $"{login["l_world"]!["line_up"]![0]}".Split(',').Select(int.Parse)];
        HeroInfo[] heroes = [.. login["hero_info"]!.AsArray()
            .Select(hero => JsonSerializer.Deserialize<HeroInfo>(hero)!)];
        return [.. ids.Select(id => heroes.First(hero => hero.id == id))];
    }

    (string, Func<JsonNode>) Plain(string name, params (string, object)[] fields) =>
        (name, () => Measure(() => player.Ask($"Game/{name}", fields)));

    JsonNode Measure(Func<JsonNode> ask)
    {
        long asked = Stopwatch.GetTimestamp();
        var reply = ask();
        Wait = Stopwatch.GetElapsedTime(asked);
        return reply;
    }

    /// <summary>Asks for the next page of the list, so that clans come that nobody has seen for a long time.</summary>
    JsonNode ListClans()
    {
        var reply = Measure(() => player.Ask("Game/ClanList", ("num", lastClan)));
        lastClan = (int?)reply["list"]?.AsArray().LastOrDefault()?["seq"] ?? 0;
        return reply;
    }

    JsonNode BeginBattle()
    {
        var reply = Measure(() => player.AskEncrypted("Game/StageStart", new { stage_id = Stage }));
        var foes = ServerWorld.Content.EnemiesOf(ServerWorld.Content.Stages[Stage], (int)reply["stage_now"]!);
        string falls = string.Concat(foes.Select((_, i) => $"0,1500,{i + 5},11&0:"));
        log = CompressedText.Pack(BattleLogText.WriteBattle(lineup, foes, $"{blows}{falls}0,1600,pc,13&0:"));
        return reply;
    }

    /// <summary>Ends the battle. A player who has begun his evening with a later request has none yet.</summary>
    JsonNode EndBattle() =>
        Measure(() =>
            log == ""
                ? player.Ask("Game/TimeUpdate")
                : player.AskEncrypted("Game/StageEnd", new { value = 0 }, ("result", log)));
}
