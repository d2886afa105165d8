namespace Fablemarch.Rules;

/// <summary>What companies make cheaper or richer.</summary>
[Flags]
public enum MarchKind
{
    None = 0,
    Tales = 1,
    Green = 2,
    Bridge = 4,
    Colossals = 8,
    Stones = 16,
}
