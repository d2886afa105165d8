namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests that start a battle.</summary>
public abstract class BattleStart : HttpHandler
{
    /// <summary>Minimum number of seconds between two requests, so that a double tap starts only one battle.</summary>
    protected const float RequestInterval = 5;

    /// <summary>Number of battles that was sent with the last request, by its name.</summary>
    static Dictionary<string, int> sentLengths = [];

    public string seed { get; set; } = "";

    public override bool MayGetLost => true;

    /// <summary>
    /// Returns the number of battles to send with a request. If the last reply was lost, this is the number from
    /// before, although the player now repeats by a button what the game has sent by itself. The server recognizes a
    /// repeated request by its fields, and would otherwise take the price twice.
    /// </summary>
    /// <param name="length">Number of battles that the player starts in a row. 0 for a battle that follows
    /// automatically.</param>
    protected static int GetSentLength<T>(int length) where T : BattleStart
    {
        string request = typeof(T).Name;
        if (HttpAgent.IsUnanswered<T>() && sentLengths.TryGetValue(request, out int before)) return before;
        return sentLengths[request] = length;
    }

    internal static new void ResetStatics() => sentLengths = [];
}
