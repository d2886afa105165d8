using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

public sealed partial class LineupManager
{
    /// <summary>
    /// Seconds between two requests that change a lineup. A request within half a second after the previous one is not
    /// sent; the rest is a reserve, because another clock measures the half second.
    /// </summary>
    const float SendInterval = 0.55f;

    /// <summary>Lineup changes that the server has not confirmed yet, oldest first.</summary>
    readonly List<LineupChange> pendingChanges = [];

    bool isSending;
    Action<bool>? settled;

    /// <summary>
    /// Calls the function with true when the server has confirmed all changes, immediately if there are none, or with
    /// false if it refuses one.
    /// </summary>
    public void WhenSettled(Action<bool> tell)
    {
        if (pendingChanges.Count == 0) tell(true);
        else settled += tell;
    }

    /// <summary>Lineup including its unconfirmed changes, so that a further change builds on them.</summary>
    LineupInfo LatestLineup(KIND kind, int slot)
    {
        var known = GetExisting(kind, slot);
        return pendingChanges.FindLast(wish => wish.IsAbout(known, isChoice: false))?.Lineup ?? known;
    }

    /// <summary>
    /// Adds a lineup change to the queue. It replaces an older unsent change of the same lineup, and also calls that
    /// one's callbacks.
    /// </summary>
    void ChangeLineup(LineupInfo lineup, bool isChoice, [Owned] Action succeed, [Owned] Action? failed)
    {
        var wish = pendingChanges.Find(wish => !wish.IsSent && wish.IsAbout(lineup, isChoice));
        if (wish == null) pendingChanges.Add(wish = new() { IsChoice = isChoice });
        wish.Lineup = lineup;
        wish.Succeeded += succeed;
        wish.Failed += failed;
        if (!isSending) Start(SendChanges());
    }

    IEnumerator<Wait> SendChanges()
    {
        isSending = true;
        while (pendingChanges.Find(wish => !wish.IsSent) is { } wish)
        {
            wish.IsSent = true;
            var (kind, lineup) = ((KIND)wish.Lineup.kind, wish.Lineup);
            if (wish.IsChoice)
                HeroSetLineupPos.Request(kind, lineup.slot,
                    WhileAlive((HeroSetLineupPos reply) => HandleChangeReply(wish, reply)));
            else
                HeroSetLineup.Request(kind, Text(lineup.line_up), Text(lineup.chain_attack), Text(lineup.formation),
                    lineup.slot, WhileAlive((HeroSetLineup reply) => HandleChangeReply(wish, reply)));
            yield return Wait.RealSeconds(SendInterval);
        }
        isSending = false;
    }

    /// <summary>Handles the server's reply to a lineup change.</summary>
    void HandleChangeReply(LineupChange wish, HttpHandler reply)
    {
        if (reply.E == ErrorCode.TooSoon)
        {
            wish.IsSent = false; // Another change was sent too recently: this one is sent again.
            return;
        }
        for (int i = pendingChanges.IndexOf(wish); i >= 0; i--) // Also older ones: their answers may have been lost.
            if (pendingChanges[i].IsAbout(wish.Lineup, wish.IsChoice)) pendingChanges.RemoveAt(i);
        (reply.IsSucceed() ? wish.Succeeded : wish.Failed)?.Invoke();
        if (reply.IsSucceed() && pendingChanges.Count > 0) return;
        (var tell, settled) = (settled, null);
        tell?.Invoke(reply.IsSucceed());
    }
}
