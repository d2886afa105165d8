/*
 * Founds a clan with the given name and visibility, and reads both back from the reply.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanCreate : HttpHandler
{
    public string name { get; set; } = "";

    public bool visible { get; set; }

    public static void Request(string name, bool visible, Action<ClanCreate>? callback) =>
        Ask(new { name, visible }, callback);
}
