namespace Fablemarch.Rules;

/// <summary>Flags for the battle modes in which an effect of clan research applies.</summary>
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
