namespace Fablemarch.Game.Net.Http;

public sealed class JoesDealMain : HttpHandler
{
    public int point { get; set; }

    /// <summary>How many pieces of the fourth item the player has bought. Its number is limited.</summary>
    public int idx4 { get; set; }

    /// <summary>How many pieces of the fifth item the player has bought. Its number is limited.</summary>
    public int idx5 { get; set; }

    /// <summary>How many pieces of the sixth item the player has bought. Its number is limited.</summary>
    public int idx6 { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<JoesDealMain>? callback) => HttpAgent.NEW.Request(callback);
}
