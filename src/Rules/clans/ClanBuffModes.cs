namespace Fablemarch.Rules;

/// <summary>What companies make cheaper or richer.</summary>
[Flags]
public enum ClanBuffModes
{
    None = 0,
    World = 1,
    League = 2,
    Defence = 4,
    Summon = 8,
    Tombstone = 16,
}
