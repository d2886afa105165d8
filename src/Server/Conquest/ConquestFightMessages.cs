using System.Security.Cryptography;
using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Handles reports about fights in a conquest. The map exists only in the games, so each game reports a fight after its
/// end, and the server checks the log.
/// </summary>
static class ConquestFightMessages
{
    /// <summary>Maximum difference between the clocks of game and server that is tolerated, in seconds.</summary>
    const int ClockTolerance = 10;

    /// <summary>
    /// Maximum length of the list in which a game reports a boss's remaining health: stage, core and parts.
    /// </summary>
    const int MostNumbers = 8;

    /// <summary>
    /// Maximum number of fights of a player in a conquest. It lasts 20 minutes, so nobody can fight half as many.
    /// </summary>
    const int MostFights = 100;

    /// <summary>Counts a finished fight. A log that is sent twice counts once.</summary>
    public static object ConquestFight(RequestContext context)
    {
        var (conquest, place) = (GetRunningConquest(context), context.Int("place"));
        string mark =
            Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(context.Text("result", int.MaxValue))));
        if (conquest.Logs.Contains(mark)) return conquest.State;
        if (conquest.Logs.Count == MostFights) throw new RequestRefusedException(ErrorCode.TooFast);

        if (context.Log is not { } log || !context.Content.ConquestRows.TryGetValue(place, out var where)
            || conquest.Feet == 0 || conquest.HasWins(place, where.Wins))
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        double passed = (context.Now - conquest.End!.Value).TotalSeconds + ConquestRanks.Length;
        string team = BattleLog.TeamOf(context.Account.GetLineup(LineupKind.Conquest));
        bool isWon = where.IsWon(log);
        bool isTooLong = conquest.Seconds > ConquestRanks.Length
            || conquest.Seconds + log.Seconds > passed + ClockTolerance;
        if (log.Team != team || isTooLong || isWon && !where.IsFought(context.Content, log))
            throw new RequestRefusedException(ErrorCode.Unclear);

        int[] before = conquest.Left.ElementAtOrDefault(place - 1) ?? [],
            after = isWon ? [] : ReadHealthLeft(context) ?? before;
        var fight = FinishedBattle.Of(
            new() { Mode = CurrentBattle.Kind.Conquest, ConquestRank = conquest.Rank, Team = team }, log, isWon);
        BattleLifecycle.Publish(context, where.WithLimits(fight, context.Content, conquest.Rank, before, after));
        conquest.Logs.Add(mark);
        conquest.Seconds += log.Seconds;
        if (!isWon)
        {
            conquest.Feet--;
            if (after.Length > 0) conquest.SetHealthLeft(place, after);
        }
        else if (conquest.CountWin(place, where.Wins))
        {
            if (where.IsHidden) context.Account.Records.TotalConquestHidden++;
            else context.Account.Records.TotalConquestMission++;
        }
        PartyChannel.Report(context, ConquestPartyMessages.GetOwnParty(context), context.Account.Id, place, isWon);
        return conquest.State;
    }

    /// <summary>Reads the boss's remaining health after a lost fight; null if the game hasn't reported it.</summary>
    static int[]? ReadHealthLeft(RequestContext context) =>
        context.HasField("left") && context.Text("left").Split(',').Length is <= MostNumbers and var count
            ? context.Ints("left", count)
            : null;

    /// <summary>Restores all action points for gold.</summary>
    public static object ConquestRest(RequestContext context)
    {
        var conquest = GetRunningConquest(context);
        int missing = ConquestRanks.MaxActionPoints - conquest.Feet;
        context.Account.Pay(ConquestRanks.ActionPointPrices[conquest.Rank] * missing);
        conquest.Feet = ConquestRanks.MaxActionPoints;
        return context.WithTotals(conquest.State);
    }

    static PaidConquest GetRunningConquest(RequestContext context) =>
        ConquestPartyMessages.GetOwnParty(context).Begun != null && context.Account.Conquest is { End: not null } conquest
            ? conquest
            : throw new RequestRefusedException(ErrorCode.Unclear);
}
