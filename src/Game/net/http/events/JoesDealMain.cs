namespace Fablemarch.Game.Net.Http;

public sealed class JoesDealMain : HttpHandler
{
    public int point { get; set; }

    /// <summary>How many of the scarce wares the player has bought.</summary>
    public int idx4 { get; set; }

    public int idx5 { get; set; }

    public int idx6 { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<JoesDealMain>? callback) => HttpAgent.NEW.Request(callback);
}
