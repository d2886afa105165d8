namespace Fablemarch.Game.Net.Http;

public sealed class TreasureHuntMain : HttpHandler
{
    public int point { get; set; }

    /// <summary>What has been dug up.</summary>
    public bool reward1 { get; set; }

    public bool reward2 { get; set; }

    public bool reward3 { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<TreasureHuntMain>? callback) => HttpAgent.NEW.Request(callback);
}
