/*
 * Sends a request without parameters and leaves local clan data unchanged here.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanSecession : HttpHandler
{
    public static void Request(Action<ClanSecession>? callback) => Ask(new { }, callback);
}
