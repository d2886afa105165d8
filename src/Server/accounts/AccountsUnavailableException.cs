namespace Fablemarch.Server;

/// <summary>The accounts of this machine cannot be opened; nothing of them was touched.</summary>
public sealed class AccountsUnavailableException(AccountsUnavailableException.Reason why, Exception from) : Exception(from.Message, from)
{
    public enum Reason { InUse, Newer, Unwritable }

    public Reason Why => why;
}
