namespace Fablemarch.Rules;

/// <summary>Battle modes that an effect of clan research applies to.</summary>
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
