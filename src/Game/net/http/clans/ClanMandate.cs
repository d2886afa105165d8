namespace Fablemarch.Game.Net.Http;

/// <summary>Makes a manager the master of the clan. The player loses this office.</summary>
public sealed class ClanMandate : HttpHandler
{
    public static void Request(string nickname, Action<ClanMandate>? callback) => Ask(new { nickname }, callback);
}
