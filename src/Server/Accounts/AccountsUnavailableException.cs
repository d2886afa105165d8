namespace Fablemarch.Server;

/// <summary>The accounts of this machine can't be opened. The file was left unchanged.</summary>
public sealed class AccountsUnavailableException(AccountsUnavailableException.Reason why, Exception from)
    : Exception(from.Message, from)
{
    public enum Reason { InUse, Newer, Unwritable, Damaged }

    public Reason Why => why;
}
