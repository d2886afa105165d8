/*
 * Sends a request without parameters; only the callback handles its result here.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanJoinCancel : HttpHandler
{
    public static void Request(Action<ClanJoinCancel>? callback) => Ask(new { }, callback);
}
