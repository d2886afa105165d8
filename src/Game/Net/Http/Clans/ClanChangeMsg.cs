/*
 * Sends a new message text for the clan and reads the text back from the reply.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanChangeMsg : HttpHandler
{
    public string msg { get; set; } = "";

    public static void Request(string msg, Action<ClanChangeMsg>? callback) => Ask(new { msg }, callback);
}
