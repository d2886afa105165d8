namespace Fablemarch.Game.Net.Http;

/// <summary>An open company takes whoever comes; the others have him wait.</summary>
public sealed class ClanJoin : HttpHandler
{
    public string name { get; set; } = "";

    public bool visible { get; set; }

    public static void Request(long seq, Action<ClanJoin>? callback) => Ask(new { seq }, callback);
}
