using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

// Who is ready, and what happens when all are, or one is not for too long.
public sealed partial class ConquestPartyManager
{
    const int NON_ACTION_TIME = 120;

    Routine? coNonActionReady, counting;

    /// <summary>Seconds until the map unrolls; none while somebody is not ready.</summary>
    public int? StartCount { get; private set; }

    /// <summary>Seconds until the others go without him who is not ready; none for whoever is, and for the leader.</summary>
    public int? PatienceLeft { get; private set; }

    [Named] public bool isGameStartCounting => counting != null;

    void CheckReady()
    {
        bool isWaiting = HasParty && NowState != State.Game;
        Run(ref counting, isWaiting && UserList.Count > 1 && isAllReady(), CountDown);
        Run(ref coNonActionReady, isWaiting && !IsPartyMaster() && !isUserReady(), nonActionWait);
        if (counting == null) StartCount = null;
        if (coNonActionReady == null) PatienceLeft = null;
    }

    /// <summary>One at a time, and none that nobody needs any more.</summary>
    void Run(ref Routine? one, bool isWanted, Func<IEnumerator<Wait>> steps)
    {
        if (isWanted == (one != null)) return;
        one?.Stop();
        one = isWanted ? Start(steps()) : null;
    }

    IEnumerator<Wait> CountDown()
    {
        for (int left = MarchClasses.Countdown - 1; left >= 0; left--)
        {
            StartCount = left;
            yield return Wait.RealSeconds(1);
        }
        (counting, StartCount) = (null, null);
        Begin(MarchClasses.Length);
    }

    IEnumerator<Wait> nonActionWait()
    {
        for (int left = NON_ACTION_TIME; left > 0; left--)
        {
            PatienceLeft = left;
            yield return Wait.RealSeconds(1);
        }
        coNonActionReady = null;
        isLeaving = true;
        ConquestExit.REQ();
        Lose("CONQUEST", "CONQUEST_NO_READY_EXIT");
    }
}
