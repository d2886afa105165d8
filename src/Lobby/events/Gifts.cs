/*
 * Turns a gift into a picture, an amount and a name. The row version takes its gifts from the
 * event's script and hands each cell to the single version; picture and name both depend on
 * whether a Thing is set.
 */
namespace Fablemarch.Lobby;

/// <summary>How what an event gives is shown: its picture, and how much of it.</summary>
public static class Gifts
{
    /// <summary>
    /// Indexed by Rank, 0 to 3.
    /// </summary>
    static readonly IReadOnlyList<string> ranks = ["Normal", "RARE", "LEGENDARY", "SUPER"];

    /// <summary>
    /// Indexed by Rank as well, but only 0 to 2.
    /// </summary>
    static readonly IReadOnlyList<string> sprays = ["etc/icon_spray", "etc/icon_spray_rare", "etc/icon_spray_legendary"];

    /// <summary>Fills the cells of a row, each with an "Icon" and an "Amount".</summary>
    public static void Show(Layout row, EVENT_KIND kind, int place, bool isGrey = false) =>
        row.Show(EventRewardScript.GET_LIST(kind, place), (cell, gift) => Show(cell, gift, isGrey));

    public static void Show(SceneObject cell, Gift gift, bool isGrey = false)
    {
        var icon = cell.Part<Image>("Icon");
        (icon.Sprite, icon.Grey) = (Resources.Load<Sprite>(Picture(gift)), isGrey);
        // One mod, item or spray shows no number; one gold still shows 1.
        cell.Part<Label>("Amount").Text = gift.Count == 1 && gift.Kind is "mod" or "item" or "spray" ? "" : gift.Count.ToString("#,##0", Lang.Notation);
    }

    /// <summary>As one speaks of it.</summary>
    public static string NameOf(Gift gift)
    {
        string name = gift.Kind == "mod" && ModScript.GET(gift.Thing) is { } mod ? mod.name : Lang.MSG(gift.Kind.ToUpperInvariant());
        // With Thing 0 no particular one is named, so the rank is added to the kind's name.
        if (gift.Kind is "mod" or "item" or "spray" && gift.Thing == 0) name = $"{name} ({Lang.MSG(ranks[gift.Rank])})";
        return gift.Count == 1 ? name : $"{name} × {gift.Count.ToString("#,##0", Lang.Notation)}";
    }

    /// <summary>
    /// A mod with Thing 0 falls to the last arm: rank 2 gives etc/mod2.
    /// </summary>
    static string Picture(Gift gift) => gift.Kind switch
    {
        "gold" => "etc/gold_big",
        "chip" => "etc/chip_big",
        "ball" => "etc/ball_normal",
        "ball_super" => "etc/ball_super",
        "mod" when gift.Thing > 0 => $"mod/mod_{ModScript.GET(gift.Thing)?.ImageID}",
        "spray" => sprays[gift.Rank],
        _ => $"etc/{gift.Kind}{gift.Rank}",
    };
}
