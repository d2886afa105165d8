namespace Fablemarch.Server;

/// <summary>
/// Lets players watch the battles of others. The server keeps a battle only while its player is connected, and sends it
/// only to players who ask for it.
/// </summary>
static class SpectatorMessages
{
    /// <summary>
    /// Maximum length in characters of a battle's log for spectators, and of the logs of all current battles together.
    /// Battles beyond it are no longer sent.
    /// </summary>
    const int Longest = 1 << 19, LongestOfAll = 1 << 25;

    public static object? BattleLog(RequestContext context) =>
        context.HasField("host") ? Watch(context) : AppendToLog(context);

    static object? Watch(RequestContext context)
    {
        var host = context.Find(context.Text("host")) ?? throw new RequestRefusedException(ErrorCode.NobodyFound);
        context.Connection!.WatchedAccount = host.Id;
        var from = context.Int("known");
        var battle = context.Connections.GetConnections(ChannelKind.Talk)
            .FirstOrDefault(connection => connection.Account == host.Id)?.Battle;
        if (from < 0) throw new RequestRefusedException(ErrorCode.Unclear);
        return battle?.Length > from
            ? new { nickname = host.Nickname, from, battle_log = battle.ToString(from, battle.Length - from) }
            : null;
    }

    static object? AppendToLog(RequestContext context)
    {
        var connection = context.Connection!;
        string battle_log = context.Text("battle_log", Longest);
        if (context.Flag("begins")) connection.Battle = new();
        if (connection.Battle is not { } battle) return null;
        int from = battle.Length;
        var connections = context.Connections.GetConnections(ChannelKind.Talk).ToList();
        long lengthOfAll = battle_log.Length + connections.Sum(one => (long)(one.Battle?.Length ?? 0));
        if (from + battle_log.Length > Longest || lengthOfAll > LongestOfAll)
        {
            connection.Battle = null;
            return null;
        }
        battle.Append(battle_log);
        var spectators = connections.Where(one => one.WatchedAccount == context.Account.Id).Select(one => one.Account);
        context.Connections.Send(ChannelKind.Talk, nameof(BattleLog),
            new { nickname = context.Account.Nickname, from, battle_log }, spectators);
        return null;
    }
}
