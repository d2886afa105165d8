/*
 * Looks a thing up by kind and ID and reduces it to one common form, from which ToChipManager
 * takes the rank for sorting and chip yields and the look of its rows.
 */
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Rank, name and picture of a spray, a mod or an item.</summary>
readonly record struct ToChipCandidate(int Rank, string Name, Sprite? Picture, Color Color)
{
    /// <summary>
    /// The ID must belong to the given kind, because the lookup results are used without a null
    /// check.
    /// </summary>
    public static ToChipCandidate Of(ToChipYield.Kind kind, int id)
    {
        switch (kind)
        {
            case ToChipYield.Kind.Mod:
                var mod = ModScript.GET(id)!;
                return new((int)mod.Rank, mod.GetNameWithColor(), mod.GetImage(), Color.White);
            case ToChipYield.Kind.Item:
                var item = ItemScript.GET(id)!;
                return new((int)item.Rank, item.GetNameWithColor(), item.GetImage(), Color.White);
            default:
                var spray = SprayScript.GET(id)!;
                // Sprays share this one picture, so only the tint differs; mods and items pass
                // white, which leaves their pictures unchanged.
                var picture = Resources.Load<Sprite>("etc/spray_color");
                return new((int)spray.Rank, spray.GetColorNameWithRankColor(), picture, spray.NewColor);
        }
    }
}
