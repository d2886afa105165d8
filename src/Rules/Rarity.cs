namespace Fablemarch.Rules;

/// <summary>Numbers for the ranks of mods, items, sprays and skins in all tables. 0 is normal.</summary>
public static class Rarity
{
    public const int Rare = 1, Legendary = 2, Super = 3; // Ranks of mods, items and sprays, as in their tables.
}
