namespace Fablemarch.Game.Net.Http;

/// <summary>Joins an open clan, or applies to one that isn't open.</summary>
public sealed class ClanJoin : HttpHandler
{
    public string name { get; set; } = "";

    public bool visible { get; set; }

    public static void Request(long seq, Action<ClanJoin>? callback) => Ask(new { seq }, callback);
}
