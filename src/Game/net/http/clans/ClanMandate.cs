namespace Fablemarch.Game.Net.Http;

/// <summary>Makes a mate the captain in one's place.</summary>
public sealed class ClanMandate : HttpHandler
{
    public static void Request(string nickname, Action<ClanMandate>? callback) => Ask(new { nickname }, callback);
}
