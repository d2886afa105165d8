namespace Fablemarch.Server;

/// <summary>
/// Reads the logs with which battles end. This can take a tenth of a second, so it is done before the transaction, and
/// only for players who are in a battle.
/// </summary>
sealed class BattleLogReader(AccountStore accounts)
{
    /// <summary>
    /// Queues in which players wait. Each player always waits in the same one, so only one log of a player is read at a
    /// time.
    /// </summary>
    readonly SemaphoreSlim[] queues = [.. Enumerable.Range(0, 4).Select(_ => new SemaphoreSlim(1))];

    /// <param name="account">ID of the player's account; 0 if the request belongs to no signed-in player.</param>
    /// <param name="packed">The log as the game sends it.</param>
    /// <returns>Null if the player is in no battle, or the log can't be read.</returns>
    public async Task<BattleLog?> Read(long account, string packed)
    {
        if (account == 0) return null;
        var queue = queues[account % queues.Length];
        await queue.WaitAsync();
        try
        {
            bool isInBattle = accounts.RunTransaction(() => accounts.Summaries.Find(account)?.IsInBattle == true);
            return isInBattle ? BattleLog.Unpack(packed) : null;
        }
        finally
        {
            queue.Release();
        }
    }
}
