namespace Fablemarch.Server;

/// <summary>Runs what nobody has asked for, such as an alarm, like a request: what it changes is kept together. When the server ends, it is over.</summary>
sealed class TransactionRunner(AccountStore accounts, Action<string> log)
{
    volatile bool ended;

    public void End() => ended = true;

    /// <param name="refused">Tells whoever asked why it may not be. An alarm asks for nobody: what can no longer be does not happen.</param>
    /// <param name="failed">Called after an exception that is a fault of the server. The log has it then.</param>
    public void Run(string about, Action take, Action<RequestRefusedException>? refused = null, Action? failed = null)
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
            log($"{about}: {fault}");
            failed?.Invoke();
        }
    }
}
