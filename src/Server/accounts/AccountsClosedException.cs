namespace Fablemarch.Server;

/// <summary>The accounts of this machine cannot be opened; nothing of them was touched.</summary>
public sealed class AccountsClosedException(AccountsClosedException.Cause why, Exception from) : Exception(from.Message, from)
{
    public enum Cause { InUse, Newer, Unwritable }

    public Cause Why => why;
}
