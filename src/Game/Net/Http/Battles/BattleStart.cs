namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests that start a battle.</summary>
public abstract class BattleStart : HttpHandler
{
    /// <summary>Minimum number of seconds between two requests, so that a double tap starts only one battle.</summary>
    protected const float RequestInterval = 5;

    public string seed { get; set; } = "";
}
