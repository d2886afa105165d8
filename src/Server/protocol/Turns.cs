namespace Fablemarch.Server;

/// <summary>Runs what nobody has asked for, such as an alarm, like a request: what it changes is kept together. When the server ends, it is over.</summary>
sealed class Turns(AccountStore accounts, Action<string> log)
{
    volatile bool ended;

    public void End() => ended = true;

    /// <exception cref="Refusal">It may not be.</exception>
    public void Take(string about, Action take)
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
        catch (Exception fault) when (fault is not Refusal)
        {
            if (!ended) log($"{about}: {fault}");
        }
    }
}
