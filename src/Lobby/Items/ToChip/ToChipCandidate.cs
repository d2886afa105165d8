using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Rank, name and picture of a spray, a mod or an item.</summary>
readonly record struct ToChipCandidate(int Rank, string Name, Sprite? Picture, Color Color)
{
    public static ToChipCandidate Of(ToChipYield.Kind kind, int id) => kind switch
    {
        ToChipYield.Kind.Mod =>
            ModScript.GET(id)! is var mod
                ? new((int)mod.Rank, mod.GetNameWithColor(), mod.GetImage(), Color.White)
                : default,
        ToChipYield.Kind.Item =>
            ItemScript.GET(id)! is var item
                ? new((int)item.Rank, item.GetNameWithColor(), item.GetImage(), Color.White)
                : default,
        _ => SprayScript.GET(id)! is var dye
            ? new((int)dye.Rank, dye.GetColorNameWithRankColor(), Resources.Load<Sprite>("etc/spray_color"),
                dye.NewColor)
            : default,
    };
}
