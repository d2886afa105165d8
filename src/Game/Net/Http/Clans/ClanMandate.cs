namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that makes a manager the new master of the clan. The player himself is no longer master then.
/// </summary>
public sealed class ClanMandate : HttpHandler
{
    public static void Request(string nickname, Action<ClanMandate>? callback) => Ask(new { nickname }, callback);
}
