namespace Fablemarch.Server;

/// <summary>Limits how many accounts are created, and deletes those that were never used. So strangers can't fill the disk.</summary>
/// <param name="most">Maximum number of new accounts in a minute; 0 for none. Null for no limit. With 0 and null, unused accounts stay.</param>
sealed class NewAccounts(int? most)
{
    /// <summary>Number of accounts that are checked each minute.</summary>
    const int Checked = 200;

    static readonly TimeSpan UnusedTime = TimeSpan.FromDays(1);

    readonly RateLimit limit = new(most ?? int.MaxValue, TimeSpan.FromMinutes(1));

    /// <summary>ID of the account that was checked last. After the last account, the check begins again with the first one.</summary>
    long last;

    /// <exception cref="RequestRefusedException">The server accepts no new account now.</exception>
    public void Count(DateTime now)
    {
        if (!limit.TryCount(now)) throw new RequestRefusedException(ErrorCode.NoNewAccounts);
    }

    /// <summary>Checks some accounts, and deletes those whose players haven't even begun the tutorial within a day.</summary>
    public void DeleteUnused(RequestContext context)
    {
        if (most is null or 0) return; // With 0, the owner of a deleted account couldn't register again.
        var (unused, checkedUntil) = context.Accounts.Unused(last, Checked, context.Now - UnusedTime, context.Content.TutorialSteps.First);
        foreach (long id in unused) context.DeleteAccount(id);
        last = checkedUntil;
    }
}
