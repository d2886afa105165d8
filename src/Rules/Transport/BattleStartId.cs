namespace Fablemarch.Rules;

/// <summary>
/// Identifies a request that starts a battle, also after the game has been closed and has opened another session.
/// </summary>
public static class BattleStartId
{
    /// <param name="sessionKey">Encryption key of the session. The ID contains only its hash.</param>
    /// <param name="order">Number of the request within the session.</param>
    public static string Of(string sessionKey, string order) => $"{TextHash.Compute(sessionKey)} {order}";
}
