namespace Fablemarch.Rules;

/// <summary>So many of a dye, a bookmark or a weapon are gone.</summary>
public sealed record ToChipInfo
{
    public int s { get; set; }

    public int m { get; set; }

    public int i { get; set; }

    public int c { get; set; }
}
