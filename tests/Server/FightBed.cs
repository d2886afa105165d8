using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Lets <see cref="Player"/> fight battles of each kind, with invented logs.</summary>
public abstract class FightBed : ServerBed
{
    /// <summary>
    /// Events for the log of a battle: heroes kill two enemies, one hero dies, and one box is opened, all within 30
    /// seconds.
    /// </summary>
    const string Deeds = "0,100,0,6&2,1234:0,200,0,6&11,2:0,300,4,11&0:0,400,box,36&1:";

    /// <param name="kind">"stage", "challenge", "league", "defence", "summon", "tombstone" or "friendly" (against
    /// Sindbad, a member of the clan).</param>
    /// <param name="end">
    /// "won", "held" (a round of a defence), "finished" (the last rounds of a defence), "lost", "left" (only "league")
    /// or "healed" (only "summon").
    /// </param>
    /// <param name="rank">Rank of the super monster, only for "summon".</param>
    private protected void Fight(string kind, string end, int rank = 1)
    {
        bool isWon = end == "won";
        switch (kind)
        {
            case "stage" or "challenge":
                var foes =
                    Content.EnemiesOf(Content.Stages[1], (int)Start("StageStart", new { stage_id = 1 })["stage_now"]!);
                string fall = string.Concat(foes.Select((_, i) => $"0,2000,{i + 5},11&0:"));
                End("StageEnd",
                    BattleLogText.WriteBattle(Lineup(LineupKind.World), foes,
                        Deeds + fall + (isWon ? "0,3000,pc,13&0:" : "0,3000,0,11&0:")));
                break;
            case "league":
                var rivals = Start("LeagueStart", new { auto = 1 })["enemy_hero_info"]!;
                if (end == "left")
                {
                    Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(Player.BattleSeconds));
                    Ask("LeagueMain", ("t", 1));
                }
                else End("LeagueEnd", Duel(LineupKind.League, rivals, isWon));
                break;
            case "defence":
                if (end == "finished")
                    Change(account => account.Records.TotalDefenceRound = DefenceRounds.LastRound - 1);
                int round = (int)Start("DefenceStart", new { last_round = 0, auto = 1 })["start_round"]!,
                    last = end == "finished" ? DefenceRounds.LastRound : round;
                for (; round <= last; round++)
                    End("DefenceEnd",
                        BattleLogText.WriteBattle(Lineup(LineupKind.Defence), Content.WarIsland.FoesOf(round),
                            $"{Deeds}0,2000,5,11&0:0,2000,6,11&0:0,3000,run,13&{(end == "lost" ? 0 : 1)},{end == "lost" || round == DefenceRounds.LastRound}:"),
                            ("point", $"{5000 + 2000 * ReadAccount().Records.DailyDefence}"));
                break;
            case "summon":
                foreach (int chosen in (int[])[0, rank]) Ask("SummonInit", ("summon_rank", chosen));
                int monster = ReadAccount().Records.SummonID;
                int[] health = [.. ReadAccount().Records.SummonHP.Split(',').Select(int.Parse)];
                if (end == "healed")
                    Change(account => account.Records.SummonHP = string.Join(',', health.Select(piece => piece / 2)));
                Start("SummonStart", new { summon_id = monster, auto = 1 });
                string wounds = end == "healed" ? $"0,500,5,6&4,{health[0]}:"
                    : $"0,500,5,7&0,{(isWon ? health[0] : health[0] / 2)},0,0,0,0,0:0,500,7,7&0,{health[2]},0,0,0,0,0:";
                End("SummonEnd",
                    BattleLogText.WriteBattle(Lineup(LineupKind.Summon),
                        Content.WarIsland.SuperMonsters[monster].Body.Select(piece => piece.Unit),
                        $"{Deeds}{wounds}0,600,5,11&0:0,600,7,11&0:0,3000,run,13&{(isWon ? 1 : 0)}:"));
                break;
            case "tombstone":
                var march = Ask("TombstoneUserList", ("stageLevel", 0), ("level", 2))["list"]![0]!;
                Start("TombstoneStart",
                    new { auto = 1, line_up_info = march["hero_info"], target_nickname = (string)march["nickname"]!,
                        stageLevel = 0,
                        stageId = (int)march["stage_id"]!, level = 2 });
                End("TombstoneEnd", Duel(LineupKind.World, march["hero_info"]!, isWon));
                break;
            case "friendly":
                var friend = Ask("FriendlyStart", ("nickname", "Sindbad"));
                End("FriendlyEnd", Duel(LineupKind.Friendly, friend["enemy_hero_info"]!, isWon));
                break;
        }
    }

    string Duel(int lineup, JsonNode rivals, bool isWon)
    {
        string log = BattleLogText.WriteVictory(Lineup(lineup), rivals, beaten: isWon ? 5 : 2, happens: Deeds);
        return isWon ? log : log.Replace("13&1:", "13&0:", StringComparison.Ordinal);
    }

    private protected IEnumerable<HeroInfo> Lineup(int kind) => ReadAccount().GetLineup(kind);

    private protected JsonNode Ask(string request, params (string, object)[] fields) =>
        Take(request, Player.Ask($"Game/{request}", fields), fields);

    JsonNode Start(string request, object parameters) =>
        Take(request, Player.AskEncrypted($"Game/{request}", parameters));

    void End(string request, string log, params (string, object)[] fields) =>
        Take(request, Player.EndBattle($"Game/{request}", log, fields: fields), fields);

    /// <summary>Called with each reply to the player. A refusal makes the test fail.</summary>
    /// <param name="sent">Fields of the request that aren't encrypted.</param>
    private protected virtual JsonNode Take(string request, JsonNode reply, params (string Name, object Value)[] sent)
    {
        Assert.That((string?)reply["E"], Is.Null);
        return reply;
    }
}
