namespace Fablemarch.Server;

/// <summary>Runs what nobody has asked for, such as an alarm, like a request: what it changes is kept together. When the server ends, it is over.</summary>
sealed class Turns(AccountStore accounts, Action<string> log)
{
    volatile bool ended;

    public void End() => ended = true;

    /// <param name="refused">Tells whoever asked why it may not be. An alarm asks for nobody: what can no longer be does not happen.</param>
    public void Take(string about, Action take, Action<Refusal>? refused = null)
    {
        try
        {
            if (ended) return;
            accounts.Together(() =>
            {
                take();
                return true;
            });
        }
        catch (Refusal refusal)
        {
            refused?.Invoke(refusal);
        }
        catch (Exception fault)
        {
            if (!ended) log($"{about}: {fault}");
        }
    }
}
