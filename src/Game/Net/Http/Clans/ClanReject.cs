/*
 * Sends a nickname to the server and changes no local data itself.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanReject : HttpHandler
{
    public static void Request(string nickname, Action<ClanReject>? callback) => Ask(new { nickname }, callback);
}
