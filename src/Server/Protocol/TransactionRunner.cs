namespace Fablemarch.Server;

/// <summary>
/// Runs actions of timers and WebSocket messages in transactions. Once the server is shutting down, it runs nothing
/// more.
/// </summary>
sealed class TransactionRunner(AccountStore accounts, LimitedLog log)
{
    volatile bool ended;

    public void End() => ended = true;

    /// <summary>Runs an action in a transaction, and logs its faults.</summary>
    /// <param name="account">ID of the player whose message it is; null for a timer.</param>
    /// <param name="refused">Called when it was refused. Timers don't need it: what is no longer allowed just doesn't
    /// happen.</param>
    /// <param name="failed">Called after an exception that is a fault of the server, when it has been logged.</param>
    public void Run(string about, Action take, Action<RequestRefusedException>? refused = null, Action? failed = null,
        long? account = null)
    {
        try
        {
            if (ended) return;
            accounts.RunTransaction(() =>
            {
                take();
                return true;
            });
        }
        catch (RequestRefusedException exception)
        {
            refused?.Invoke(exception);
        }
        catch (Exception fault)
        {
            if (ended) return;
            log.WriteFault(about, fault, account);
            failed?.Invoke();
        }
    }
}
