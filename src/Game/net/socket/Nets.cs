using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>The three connections. Each is created when it is first used, with the address from the last login.</summary>
public static class Nets
{
    static WebSocketAgent? gameChatting, clanChatting, conquest;
    static string chatAddress = "", conquestAddress = "";

    /// <summary>The server closes it when the account signs in on another device. The session check then tells the player.</summary>
    public static WebSocketAgent GAME_CHATTING => gameChatting ??= new(chatAddress) { SocketLoginAction = NormalConnect.REQ, Lost = SessionCheck.Request };

    public static WebSocketAgent CLAN_CHATTING => clanChatting ??= new(chatAddress) { SocketLoginAction = Connect.REQ };

    public static WebSocketAgent CONQUEST => conquest ??= new(conquestAddress) { SocketLoginAction = ConquestLogin.REQ };

    public static bool IsOpenGameChatting => gameChatting is { IsOpen: true };

    public static bool IsOpenClanChatting => clanChatting is { IsOpen: true };

    public static bool IsOpenConquest => conquest is { IsOpen: true };

    public static void ResetGameChatting() => Forget(ref gameChatting);

    public static void ResetClanChatting() => Forget(ref clanChatting);

    /// <summary>Closes both chats. The connection of a conquest party stays open.</summary>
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

    /// <summary>Another account must not receive messages of the last one's party.</summary>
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

    internal static void ResetStatics()
    {
        gameChatting = null;
        clanChatting = null;
        conquest = null;
        chatAddress = "";
        conquestAddress = "";
    }
}
