using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>The three connections, each made when it is first used, at the address that the last login named.</summary>
public static class Nets
{
    static WebSocketAgent? gameChatting, clanChatting, conquest;
    static string chatAddress = "", conquestAddress = "";

    /// <summary>It ends when somebody plays the same account elsewhere: the next answer says so, and nobody goes on with what is old.</summary>
    public static WebSocketAgent GAME_CHATTING => gameChatting ??= new(chatAddress) { SocketLoginAction = NormalConnect.REQ, Lost = SessionCheck.Request };

    public static WebSocketAgent CLAN_CHATTING => clanChatting ??= new(chatAddress) { SocketLoginAction = Connect.REQ };

    public static WebSocketAgent CONQUEST => conquest ??= new(conquestAddress) { SocketLoginAction = ConquestLogin.REQ };

    public static bool IsOpenGameChatting => gameChatting is { IsOpen: true };

    public static bool IsOpenClanChatting => clanChatting is { IsOpen: true };

    public static bool IsOpenConquest => conquest is { IsOpen: true };

    public static void ResetGameChatting() => Forget(ref gameChatting);

    public static void ResetClanChatting() => Forget(ref clanChatting);

    /// <summary>Both chats. A party outlives them.</summary>
    public static void Reset()
    {
        ResetGameChatting();
        ResetClanChatting();
    }

    static void Forget(ref WebSocketAgent? one)
    {
        one?.Close();
        one = null;
    }

    /// <summary>Whoever goes on as somebody else must not hear of the party before.</summary>
    internal static void ForgetAll()
    {
        Reset();
        Forget(ref conquest);
    }

    internal static void Register()
    {
        TestLogin.AccountFilled += login =>
        {
            ForgetAll();
            (chatAddress, conquestAddress) = (login.chat_address ?? "", login.conquest_address ?? "");
        };
    }
}
