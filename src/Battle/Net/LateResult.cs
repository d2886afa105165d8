using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>
/// Sends the result of a battle without the player, who has left it before the server has confirmed the result, or has
/// closed the game. If that fails, it is repeated at intervals.
/// </summary>
static class LateResult
{
    const float RetryInterval = 10; // Seconds between two attempts.

    static readonly Action<BattleEndHandler> ended = static _ => End(isStillDue: false);

    static Action<bool>? afterwards;

    /// <summary>
    /// Whether a result has not been confirmed and no reply is expected any more. It is then sent before the next
    /// battle at the latest.
    /// </summary>
    public static bool IsDue { get; set; }

    /// <summary>Whether the reply is expected now. The player isn't told of a failure then.</summary>
    public static bool IsSending { get; private set; }

    /// <summary>Whether the player has started another battle, which waits for the reply.</summary>
    public static bool DelaysBattle => afterwards != null;

    public static void Send()
    {
        IsDue = true;
        if (IsSending) return;
        IsSending = true;
        switch (UnsentResult.Find())
        {
            case { Request: nameof(StageEnd) } left: BattleEndHandler.Send<StageEnd>(left, ended); break;
            case { Request: nameof(LeagueEnd) } left: BattleEndHandler.Send<LeagueEnd>(left, ended); break;
            case { Request: nameof(SummonEnd) } left: BattleEndHandler.Send<SummonEnd>(left, ended); break;
            case { Request: nameof(DefenceEnd) } left: BattleEndHandler.Send<DefenceEnd>(left, ended); break;
            case { Request: nameof(FriendlyEnd) } left: BattleEndHandler.Send<FriendlyEnd>(left, ended); break;
            case { Request: nameof(TombstoneEnd) } left: BattleEndHandler.Send<TombstoneEnd>(left, ended); break;
            default: End(isStillDue: false); break;
        }
    }

    /// <summary>
    /// Sends the result before the player starts another battle. The server accepts only that of the last one.
    /// </summary>
    /// <param name="next">
    /// Called after the reply with true, or with false if none comes. The result would then be lost with the next
    /// battle.
    /// </param>
    public static void SendBefore(Action<bool> next)
    {
        if (!IsDue)
        {
            next(true);
            return;
        }
        afterwards += next;
        Send();
    }

    /// <summary>
    /// Forgets the result, because another battle has begun. The server could take it for the result of that one.
    /// </summary>
    public static void Drop()
    {
        IsDue = false;
        // Otherwise the next attempt, which is already scheduled, would send the result of the new battle.
        HttpTransport.Instance.Cancel(SendIfDue);
        UnsentResult.Delete();
    }

    /// <summary>
    /// Keeps the result, because no reply came. If the server can't handle it and another battle waits, the result is
    /// dropped. Otherwise the player could never fight again.
    /// </summary>
    public static void Fail(bool isServerFault)
    {
        bool isDropped = isServerFault && DelaysBattle;
        if (isDropped) UnsentResult.Delete();
        else HttpTransport.Instance.After(RetryInterval, SendIfDue);
        End(isStillDue: !isDropped);
    }

    static void End(bool isStillDue)
    {
        (IsDue, IsSending) = (isStillDue, false);
        (var next, afterwards) = (afterwards, null);
        next?.Invoke(!isStillDue);
    }

    static void SendIfDue()
    {
        if (IsDue) Send();
    }

    internal static void Register() => TestLogin.StateFilled += static _ =>
    {
        UnsentResult.RenameOldFile();
        if (UnsentResult.Exists) Send();
    };

    internal static void ResetStatics()
    {
        IsDue = IsSending = false;
        afterwards = null;
    }
}
