/*
 * Sends a new notice for the clan and reads the text back from the reply.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanChangeNotice : HttpHandler
{
    public string notice { get; set; } = "";

    public static void Request(string notice, Action<ClanChangeNotice>? callback) => Ask(new { notice }, callback);
}
