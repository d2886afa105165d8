namespace Fablemarch.Rules;

/// <summary>Sprays, mods or items that were used up: the id in s, m or i, and the number in c.</summary>
public sealed record ToChipInfo
{
    public int s { get; set; }

    public int m { get; set; }

    public int i { get; set; }

    public int c { get; set; }
}
