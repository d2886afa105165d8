namespace Fablemarch.Game.Net.Http;

public sealed class TreasureHuntMain : HttpHandler
{
    public int point { get; set; }

    /// <summary>Whether the first reward was collected.</summary>
    public bool reward1 { get; set; }

    /// <summary>Whether the second reward was collected.</summary>
    public bool reward2 { get; set; }

    /// <summary>Whether the third reward was collected.</summary>
    public bool reward3 { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<TreasureHuntMain>? callback) => HttpAgent.NEW.Request(callback);
}
