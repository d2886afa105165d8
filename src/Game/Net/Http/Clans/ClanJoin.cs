namespace Fablemarch.Game.Net.Http;

/// <summary>Request to join an open clan, or to apply for membership in one that needs approval.</summary>
public sealed class ClanJoin : HttpHandler
{
    public string name { get; set; } = "";

    public bool visible { get; set; }

    public static void Request(long seq, Action<ClanJoin>? callback) => Ask(new { seq }, callback);
}
