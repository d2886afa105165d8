/*
 * Asks the server to admit the applicant with this nickname to the clan.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanAccept : HttpHandler
{
    public static void Request(string nickname, Action<ClanAccept>? callback) => Ask(new { nickname }, callback);
}
