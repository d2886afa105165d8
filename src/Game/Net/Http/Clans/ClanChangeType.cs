/*
 * Switches the clan's visibility, which is sent as the text "true" or "false" but read back as a
 * boolean.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class ClanChangeType : HttpHandler
{
    public bool visible { get; set; }

    public static void Request(bool visible, Action<ClanChangeType>? callback) =>
        Ask(new { visible = visible ? "true" : "false" }, callback);
}
