using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>Prices in super balls for the hero that is on offer today, and for his skins.</summary>
public static class TodayHeroPrices
{
    public const int Hero = 9; // Price of the hero in super balls.

    public static int Costume(int rank) => rank == Legendary ? 29 : 9;
}
