namespace Fablemarch.Lobby;

/// <summary>
/// Shows the countdown to the conquest when all members of the party are ready. Removes the player from the party if he
/// isn't ready for too long.
/// </summary>
/// <param name="patience">Seconds after which the player is removed.</param>
sealed class ConquestReadiness(ConquestPartyManager party, int patience)
{
    Coroutine? startCountdown, removalCountdown;

    /// <summary>
    /// Seconds until the conquest starts. Null while a member isn't ready, or the party waits for other players. It can
    /// stay 0 for a moment, because the server starts the conquest.
    /// </summary>
    public int? SecondsUntilStart { get; private set; }

    /// <summary>
    /// Seconds until the player is removed from the party because he isn't ready. Null if he is ready or the party's
    /// master.
    /// </summary>
    public int? SecondsUntilRemoval { get; private set; }

    /// <summary>Starts and stops the countdowns. Call this after each change of the party.</summary>
    public void Update()
    {
        bool isWaiting = party.HasParty && party.NowState != ConquestPartyManager.State.Game;
        bool isComplete = party.UserList.Count > 1 && party.Asked.Count == 0 && !party.IsWaitingForFriends;
        Run(ref startCountdown, isWaiting && isComplete && party.isAllReady(), CountDownToStart);
        Run(ref removalCountdown, isWaiting && !party.IsPartyMaster() && !party.isUserReady(), CountDownToRemoval);
        if (startCountdown == null) SecondsUntilStart = null;
        if (removalCountdown == null) SecondsUntilRemoval = null;
    }

    /// <summary>Starts or stops a coroutine so that it runs exactly while it is wanted.</summary>
    void Run(ref Coroutine? routine, bool isWanted, Func<IEnumerator<Wait>> steps)
    {
        if (isWanted == (routine != null)) return;
        routine?.Stop();
        routine = isWanted ? party.Start(steps()) : null;
    }

    IEnumerator<Wait> CountDownToStart()
    {
        for (int left = ConquestRanks.Countdown - 1; left >= 0; left--)
        {
            SecondsUntilStart = left;
            yield return Wait.RealSeconds(1);
        }
    }

    IEnumerator<Wait> CountDownToRemoval()
    {
        for (int left = patience; left > 0; left--)
        {
            SecondsUntilRemoval = left;
            yield return Wait.RealSeconds(1);
        }
        removalCountdown = null;
        party.LeaveIdle();
    }
}
