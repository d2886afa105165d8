/*
 * Asks the server to dissolve the player's clan, without sending any parameters of its own.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanDeconstruction : HttpHandler
{
    public static void Request(Action<ClanDeconstruction>? callback) => Ask(new { }, callback);
}
