namespace Fablemarch.Game.Net.Http;

public sealed class JoesDealMain : BackgroundRequest
{
    public int point { get; set; }

    /// <summary>
    /// Number of pieces that the player has bought of the fourth item in the trade event. Each player can buy only a
    /// limited number.
    /// </summary>
    public int idx4 { get; set; }

    /// <summary>
    /// Number of pieces that the player has bought of the fifth item in the trade event. Each player can buy only a
    /// limited number.
    /// </summary>
    public int idx5 { get; set; }

    /// <summary>
    /// Number of pieces that the player has bought of the sixth item in the trade event. Each player can buy only a
    /// limited number.
    /// </summary>
    public int idx6 { get; set; }

    public static void Request(Action<JoesDealMain>? callback) => HttpAgent.NEW.Request(callback);
}
