namespace Fablemarch.Server;

/// <summary>
/// Limits how many accounts are created, and deletes those that were never used. So strangers can't fill the disk.
/// </summary>
/// <param name="most">Maximum number of new accounts in a minute; 0 for none. Null for no limit. With 0 and null,
/// unused accounts stay.</param>
sealed class NewAccounts(int? most)
{
    /// <summary>The limit for a single address is that for all addresses divided by this number.</summary>
    const int AddressLimitDivisor = 4;

    /// <summary>Number of accounts that are checked each minute.</summary>
    const int BatchSize = 200;

    /// <summary>
    /// Time without a visit after which an account is deleted: one that has never been played with, and one without a
    /// finished tutorial.
    /// </summary>
    static readonly TimeSpan unusedTime = TimeSpan.FromDays(1), abandonedTime = TimeSpan.FromDays(28);

    static readonly TimeSpan minute = TimeSpan.FromMinutes(1);

    readonly RateLimit limit = new(most ?? int.MaxValue, minute);
    readonly Dictionary<string, RateLimit> limits = [];

    /// <summary>
    /// Whether strangers can reach the server. The server inside the game, which only its own player uses, has no
    /// limit.
    /// </summary>
    public bool IsForStrangers => most != null;

    /// <summary>
    /// ID of the account that was checked last. After the last account, the check begins again with the first one.
    /// </summary>
    long lastChecked;

    /// <param name="address">Where the request comes from, see <see cref="ClientAddresses"/>.</param>
    /// <exception cref="RequestRefusedException">The server accepts no new account now, or none from this
    /// address.</exception>
    public void Count(DateTime now, string address)
    {
        foreach (var (old, counted) in limits.ToList())
            if (counted.CountAt(now) == 0) limits.Remove(old);
        if (address != "" && most is { } all)
        {
            if (!limits.TryGetValue(address, out var own))
                limits.Add(address, own = new(Math.Max(1, all / AddressLimitDivisor), minute));
            if (limit.CountAt(now) >= all || !own.TryCount(now))
                throw new RequestRefusedException(ErrorCode.NoNewAccounts);
        }
        if (!limit.TryCount(now)) throw new RequestRefusedException(ErrorCode.NoNewAccounts);
    }

    /// <summary>
    /// Checks some accounts, and deletes those whose players have left before the end of the tutorial.
    /// </summary>
    public void DeleteUnused(RequestContext context)
    {
        if (most is null or 0) return; // With 0, the owner of a deleted account couldn't register again.
        var (unused, checkedUntil) = context.Accounts.FindUnused(
            lastChecked, BatchSize, context.Now - unusedTime, context.Now - abandonedTime,
            context.Content.TutorialSteps.First);
        foreach (long id in unused) context.DeleteAccount(id);
        lastChecked = checkedUntil;
    }
}
