namespace Fablemarch.Game.Net.Http;

public sealed class TreasureHuntMain : BackgroundRequest
{
    public int point { get; set; }

    /// <summary>Whether the player has collected the first reward of the treasure hunt.</summary>
    public bool reward1 { get; set; }

    /// <summary>Whether the player has collected the second reward of the treasure hunt.</summary>
    public bool reward2 { get; set; }

    /// <summary>Whether the player has collected the third reward of the treasure hunt.</summary>
    public bool reward3 { get; set; }

    public static void Request(Action<TreasureHuntMain>? callback) => HttpAgent.NEW.Request(callback);
}
