namespace Fablemarch.Server;

/// <summary>
/// Limits how many requests of a session wait at the same time, so that a single player can't hold up all others.
/// </summary>
sealed class WaitingRequests
{
    /// <summary>Maximum number of waiting requests of a session. A game never sends as many.</summary>
    public const int MostOfSession = 8;

    /// <summary>
    /// Time after which a request above the limit is refused. Otherwise its sender would ask again at once.
    /// </summary>
    static readonly TimeSpan penalty = TimeSpan.FromSeconds(1);

    readonly Lock turn = new();
    readonly Dictionary<string, int> counts = [];

    /// <summary>Counts a request, or refuses it after some time.</summary>
    /// <param name="session">ID of the session; empty before the key exchange, when nothing is limited.</param>
    /// <returns>False if too many requests of the session are waiting. Otherwise call <see cref="End"/> after the
    /// reply.</returns>
    public async Task<bool> TryBegin(string session)
    {
        lock (turn)
        {
            int count = counts.GetValueOrDefault(session);
            if (session == "" || count < MostOfSession)
            {
                counts[session] = count + 1;
                return true;
            }
        }
        await Task.Delay(penalty);
        return false;
    }

    public void End(string session)
    {
        lock (turn)
            if (--counts[session] == 0) counts.Remove(session);
    }
}
