using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using ICSharpCode.SharpZipLib.BZip2;

namespace Fablemarch.Server;

/// <summary>How a battle of any kind begins and ends. The game fights it; here it is judged by its log.</summary>
static class Battles
{
    /// <summary>No battle has as much to tell. In letters.</summary>
    const int LongestLog = 16_000_000;

    /// <param name="lineup">With whom it is fought, by kind.</param>
    /// <param name="foes">Another player's heroes.</param>
    public static OpenBattle Begin(Account account, OpenBattle.Kind mode, int lineup, int place, int step, IEnumerable<HeroInfo>? foes = null) => account.Battle = new()
    {
        Mode = mode,
        Place = place,
        Step = step,
        Seed = RandomNumberGenerator.GetHexString(16, lowercase: true),
        Team = BattleLog.TeamOf(account.Lineup(lineup)),
        Foes = BattleLog.TeamOf(foes ?? []),
    };

    /// <summary>Finds what is open, and that the log tells of it. The same log brings the same reply, however often it comes.</summary>
    /// <param name="settle">Refuses what cannot have happened, counts the rest, and says what the game is told.</param>
    public static JsonObject End(Call call, OpenBattle.Kind mode, Func<OpenBattle, BattleLog, JsonObject> settle)
    {
        string result = call.Text("result"), mark = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(result)));
        if (call.Account.Battle is not { } battle || battle.Mode != mode) throw new Refusal(ErrorCode.Unclear);
        if (battle.Log == mark) return battle.Reply!;

        call.Session.CheckPacket(call.Parameters<Packet>().value);
        var log = Read(result);
        if (battle is { Log: not null, GoesOn: false } || log.Team != battle.Team || log.Foes != battle.Foes) throw new Refusal(ErrorCode.Unclear);
        battle.Reply = settle(battle, log);
        battle.Log = mark;
        call.Account.Fair.Count(EventBattles.OfLineup((int)mode + 1), call.Account.Records.d_d);
        return battle.Reply;
    }

    static BattleLog Read(string result)
    {
        try
        {
            return new BattleLog(SmallText.Unpack(result, LongestLog));
        }
        catch (Exception fault) when (fault is FormatException or OverflowException or BZip2Exception or IOException)
        {
            throw new Refusal(ErrorCode.Unclear);
        }
    }

    sealed record Packet(int value);
}
