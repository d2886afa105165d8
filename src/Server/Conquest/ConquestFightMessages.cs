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
        var conquest = GetBegunConquest(context);
        int place = context.Int("place");
        string hash = TextHash.Compute(context.Text("result", int.MaxValue));
        if (conquest.Logs.Contains(hash) || IsTooLate(context, conquest)) return conquest.State;
        if (conquest.Logs.Count == MostFights) throw new RequestRefusedException(ErrorCode.TooFast);
        if (context.Log is not { } log || !context.Content.ConquestRows.TryGetValue(place, out var row)
            || conquest.Feet == 0 || conquest.HasWins(place, row.Wins))
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        bool isWon = row.IsWon(log);
        if (!IsPossible(context, conquest, log) || isWon && !row.IsFought(context.Content, log))
            throw new RequestRefusedException(ErrorCode.Unclear);

        int[] before = conquest.Left.ElementAtOrDefault(place - 1) ?? [],
            after = isWon ? [] : ReadHealthLeft(context) ?? before;
        var fight = FinishedBattle.Of(
            new() { Mode = CurrentBattle.Kind.Conquest, ConquestRank = conquest.Rank, Team = log.Team }, log, isWon);
        BattleLifecycle.Publish(context, row.WithLimits(fight, context.Content, conquest.Rank, before, after));
        conquest.Logs.Add(hash);
        conquest.Seconds += log.Seconds;
        if (!isWon)
        {
            conquest.Feet--;
            if (after.Length > 0) conquest.SetHealthLeft(place, after);
        }
        else if (conquest.CountWin(place, row.Wins))
        {
            if (row.IsHidden) context.Account.Records.TotalConquestHidden++;
            else context.Account.Records.TotalConquestMission++;
        }
        if (PartyAutomation.Find(context, context.Account.Id) is { } party)
            PartyChannel.Report(context, party, context.Account.Id, place, isWon);
        return conquest.State;
    }

    /// <summary>Whether the player's lineup has fought, and there was enough time for all fights until now.</summary>
    static bool IsPossible(RequestContext context, PaidConquest conquest, BattleLog log)
    {
        if (log.Team != BattleLog.TeamOf(context.Account.GetLineup(LineupKind.Conquest))) return false;
        return conquest.Seconds <= ConquestRanks.Length
            && conquest.Seconds + log.Seconds <= conquest.GetSecondsPassed(context) + ClockTolerance;
    }

    /// <summary>
    /// Whether a fight ended after the player was expelled. He fights on if his game can't receive the news. A wrong
    /// time wins little, because the fights can't last longer than he was in the party, see <see cref="IsPossible"/>.
    /// </summary>
    static bool IsTooLate(RequestContext context, PaidConquest conquest) =>
        conquest.ExpelledAfter is { } end && (!context.HasField("at") || context.Int("at") > end);

    /// <summary>Reads the boss's remaining health after a lost fight; null if the game hasn't reported it.</summary>
    static int[]? ReadHealthLeft(RequestContext context) =>
        context.HasField("left") && context.Text("left").Split(',').Length is <= MostNumbers and var count
            ? context.Ints("left", count)
            : null;

    /// <summary>Restores all action points for gold.</summary>
    public static object ConquestRest(RequestContext context)
    {
        var conquest = GetBegunConquest(context);
        if (PartyAutomation.Find(context, context.Account.Id) == null || conquest.End <= context.Now)
            throw new RequestRefusedException(ErrorCode.Over); // The player couldn't use them any more.
        int missing = ConquestRanks.MaxActionPoints - conquest.Feet;
        context.Account.Pay(ConquestRanks.ActionPointPrices[conquest.Rank] * missing);
        conquest.Feet = ConquestRanks.MaxActionPoints;
        return context.WithTotals(conquest.State);
    }

    /// <summary>
    /// Returns the player's conquest once it has begun. He may have lost his place in the party while the connection
    /// was broken. Until he is paid, his fights still count.
    /// </summary>
    static PaidConquest GetBegunConquest(RequestContext context)
    {
        PartyAutomation.FindParty(context, context.Account.Id); // The conquest may begin now.
        return context.Account.Conquest is { End: not null } conquest
            ? conquest
            : throw new RequestRefusedException(ErrorCode.Unclear);
    }
}
