namespace Fablemarch.Rules;

/// <summary>
/// Equipment that the player has lost by a request: the id of a spray, mod or item in s, m or i, and the number of
/// pieces in c.
/// </summary>
public sealed record ToChipInfo
{
    public int s { get; set; }

    public int m { get; set; }

    public int i { get; set; }

    public int c { get; set; }
}
