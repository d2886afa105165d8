using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

public sealed partial class LineupManager
{
    /// <summary>The server hears of lineups every half second; a little more, lest two clocks disagree.</summary>
    const float SendInterval = 0.55f;

    /// <summary>What the server has not agreed to yet, the oldest first.</summary>
    readonly List<LineupChange> pendingChanges = [];

    bool isSending;
    Action<bool>? settled;

    /// <summary>Tells once the server knows all that the player wants, at once if it does already; false as soon as it refuses something.</summary>
    public void WhenSettled(Action<bool> tell)
    {
        if (pendingChanges.Count == 0) tell(true);
        else settled += tell;
    }

    /// <summary>How the player last wanted it, so that quick changes build on each other.</summary>
    LineupInfo LatestLineup(KIND kind, int slot)
    {
        var known = Known(kind, slot);
        return pendingChanges.FindLast(wish => wish.IsAbout(known, isChoice: false))?.Lineup ?? known;
    }

    /// <summary>Of changes that come faster than they may be sent only the newest goes out, and it answers for all.</summary>
    void ChangeLineup(LineupInfo lineup, bool isChoice, [Owned] Action succeed, [Owned] Action? failed)
    {
        var wish = pendingChanges.Find(wish => !wish.IsSent && wish.IsAbout(lineup, isChoice));
        if (wish == null) pendingChanges.Add(wish = new() { IsChoice = isChoice });
        wish.Lineup = lineup;
        wish.Succeeded += succeed;
        wish.Failed += failed;
        if (!isSending) Start(SendWishes());
    }

    IEnumerator<Wait> SendWishes()
    {
        isSending = true;
        while (pendingChanges.Find(wish => !wish.IsSent) is { } wish)
        {
            wish.IsSent = true;
            var (kind, lineup) = ((KIND)wish.Lineup.kind, wish.Lineup);
            if (wish.IsChoice) HeroSetLineupPos.Request(kind, lineup.slot, WhileAlive((HeroSetLineupPos reply) => HandleChangeReply(wish, reply)));
            else
                HeroSetLineup.Request(kind, Text(lineup.line_up), Text(lineup.chain_attack), Text(lineup.formation), lineup.slot,
                    WhileAlive((HeroSetLineup reply) => HandleChangeReply(wish, reply)));
            yield return Wait.RealSeconds(SendInterval);
        }
        isSending = false;
    }

    /// <summary>What was agreed stands in the lineups by now; what was refused never did.</summary>
    void HandleChangeReply(LineupChange wish, HttpHandler reply)
    {
        if (reply.E == ErrorCode.TooSoon)
        {
            wish.IsSent = false; // Somebody else has just sent one: this goes out next.
            return;
        }
        for (int i = pendingChanges.IndexOf(wish); i >= 0; i--) // Older ones too: their answers may have been lost.
            if (pendingChanges[i].IsAbout(wish.Lineup, wish.IsChoice)) pendingChanges.RemoveAt(i);
        (reply.IsSucceed() ? wish.Succeeded : wish.Failed)?.Invoke();
        if (reply.IsSucceed() && pendingChanges.Count > 0) return;
        (var tell, settled) = (settled, null);
        tell?.Invoke(reply.IsSucceed());
    }
}
