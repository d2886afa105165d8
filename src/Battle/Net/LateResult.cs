using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>
/// Sends the result of a battle without the player, who has left it before the server has confirmed the result, or has
/// closed the game. If the server can't handle it, it is sent again at intervals.
/// </summary>
static class LateResult
{
    const float RetryInterval = 10; // Seconds between two attempts.

    static readonly Action<BattleEndHandler> ended = static _ => End();

    /// <summary>Whether a result is not confirmed. It is sent before the next battle at the latest.</summary>
    public static bool IsDue { get; set; }

    /// <summary>Whether the reply is expected now. The player isn't told of a failure then.</summary>
    public static bool IsSending { get; private set; }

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
            default: End(); break;
        }
    }

    public static void SendIfDue()
    {
        if (IsDue) Send();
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

    /// <summary>Keeps the result, because the server can't handle it now.</summary>
    public static void Fail()
    {
        (IsDue, IsSending) = (true, false);
        HttpTransport.Instance.After(RetryInterval, SendIfDue);
    }

    static void End() => IsDue = IsSending = false;

    internal static void Register() => TestLogin.StateFilled += static _ =>
    {
        UnsentResult.RenameOldFile();
        if (UnsentResult.Exists) Send();
    };

    internal static void ResetStatics() => End();
}
