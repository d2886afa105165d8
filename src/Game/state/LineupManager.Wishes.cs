using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

public sealed partial class LineupManager
{
    /// <summary>The server hears of lineups every half second; a little more, lest two clocks disagree.</summary>
    const float SendInterval = 0.55f;

    /// <summary>What the server has not agreed to yet, the oldest first.</summary>
    readonly List<LineupWish> wishes = [];

    bool isSending;

    /// <summary>How the player last wanted it, so that quick changes build on each other.</summary>
    LineupInfo Wished(KIND kind, int slot) => wishes.FindLast(wish => wish.IsAbout((int)kind, slot))?.Lineup ?? Known(kind, slot);

    /// <summary>Of changes that come faster than they may be sent only the newest goes out, and it answers for all.</summary>
    void Wish(LineupInfo lineup, Action succeed, Action? failed)
    {
        var wish = wishes.Find(wish => !wish.IsSent && wish.IsAbout(lineup.kind, lineup.slot));
        if (wish == null) wishes.Add(wish = new());
        wish.Lineup = lineup;
        wish.Succeeded += Asker.WhileHere(succeed);
        wish.Failed += Asker.WhileHere(failed);
        if (!isSending) Start(SendWishes());
    }

    IEnumerator<Wait> SendWishes()
    {
        isSending = true;
        while (wishes.Find(wish => !wish.IsSent) is { } wish)
        {
            wish.IsSent = true;
            var lineup = wish.Lineup;
            HeroSetLineup.Request((KIND)lineup.kind, Text(lineup.line_up), Text(lineup.chain_attack), Text(lineup.formation), lineup.slot,
                [Lasting] (reply) => Answered(wish, reply.IsSucceed()));
            yield return Wait.RealSeconds(SendInterval);
        }
        isSending = false;
        static string Text(int[] numbers) => UIDefine.CONVERT_INT_ARR_TO_STRING(numbers);
    }

    /// <summary>What was agreed stands in the lineups by now; what was refused never did.</summary>
    void Answered(LineupWish wish, bool agreed)
    {
        for (int i = wishes.IndexOf(wish); i >= 0; i--) // Older ones too: their answers may have been lost.
            if (wishes[i].IsAbout(wish.Lineup.kind, wish.Lineup.slot)) wishes.RemoveAt(i);
        (agreed ? wish.Succeeded : wish.Failed)?.Invoke();
    }
}
