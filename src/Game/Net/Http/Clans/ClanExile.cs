/*
 * Asks the server to expel the member with this nickname from the clan.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanExile : HttpHandler
{
    public static void Request(string nickname, Action<ClanExile>? callback) => Ask(new { nickname }, callback);
}
