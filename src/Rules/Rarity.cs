namespace Fablemarch.Rules;

/// <summary>How rare a thing is, as every table numbers it; 0 is plain.</summary>
public static class Rarity
{
    public const int Rare = 1, Legendary = 2, Super = 3;
}
