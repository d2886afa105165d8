using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>In golden yarn, what today's guest and his costumes cost.</summary>
public static class TodayHeroPrices
{
    public const int Hero = 9;

    public static int Costume(int rank) => rank == Legendary ? 29 : 9;
}
