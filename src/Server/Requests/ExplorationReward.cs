/*
 * Draws what an exploration brings back. Of makes the draw from the shares in the economy
 * settings, and Ids then splits the things by kind for the reply.
 */
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>Reward of an exploration: chips or one item for a short one, chips and two items for a long one.</summary>
sealed record ExplorationReward(int Chip, (string Kind, int Id)[] Things)
{
    public int[] Ids(string kind) => [.. Things.Where(thing => thing.Kind == kind).Select(thing => thing.Id)];

    public static ExplorationReward Of(GameContent content, bool isLong, Random dice)
    {
        var pay = content.Economy.exploration;
        // The upper limit of Next is exclusive, so 1 is added to make the highest number of chips
        // possible.
        if (isLong)
            return new(dice.Next(pay.chip_long[0], pay.chip_long[1] + 1), [Thing(isSure: true), Thing(isSure: true)]);
        var found = Thing(isSure: false);
        return found.Id > 0 ? new(0, [found]) : new(dice.Next(pay.chip_short[0], pay.chip_short[1] + 1), []);

        (string Kind, int Id) Thing(bool isSure)
        {
            // A sure thing scales the number down to the sum of the shares. With shares 0.2, 0.2
            // and 0.1 it is drawn up to 0.5 instead of 1, which leaves out the empty kind.
            string kind = KindOf(dice.NextDouble() * (isSure ? pay.mod + pay.item + pay.spray : 1));
            int rank;
            if (isSure) rank = dice.NextDouble() < pay.legendary ? Legendary : Rare;
            else rank = dice.Next(Rare + 1);
            return kind == "" ? (kind, 0) : (kind, dice.GetItems(content.Gifts[(kind, rank)].ToArray(), 1)[0]);
        }

        string KindOf(double number)
        {
            if (number < pay.mod) return "mod";
            if (number < pay.mod + pay.item) return "item";
            return number < pay.mod + pay.item + pay.spray ? "spray" : "";
        }
    }
}
