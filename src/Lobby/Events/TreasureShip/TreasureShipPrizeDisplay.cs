/*
 * Turns a prize entry into what the player sees, either as one of the top cells (Lay) or as a full
 * row of the prize list (Show). Both choose their sprites through Picture and Cell. The kind in k
 * decides which script table the ID in i belongs to; gold and chips have no script and so no rank.
 * Nothing is stored between calls, so a changed count shows only after the next call.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Shows prizes of the treasure ship.</summary>
static class TreasureShipPrizeDisplay
{
    /// <summary>
    /// The numeric value of a rank is the index, so the order must match UIDefine.RANK.
    /// </summary>
    static readonly IReadOnlyList<string> cells = ["cell/normal", "cell/rare", "cell/legendary", "cell/super"];

    /// <summary>Name of the sprite that shows a prize.</summary>
    public static string Picture(TreasureShipDrawRewardInfo prize) => prize.k switch
    {
        "mod" => $"mod/mod_{ModScript.GET(prize.i)?.ImageID}",
        "item" => $"item/item_{ItemScript.GET(prize.i)?.ImageID}",
        "spray" => "etc/spray_color",
        "gold" => "etc/gold_big",
        _ => "etc/chip_big",
    };

    /// <summary>Name of the background sprite for the rank of a prize.</summary>
    public static string Cell(TreasureShipDrawRewardInfo prize) => cells[(int)Rank(prize)];

    /// <summary>
    /// Shows one of the best prizes in a cell. The cell is grey if none of the prize is left, and hidden if there is no
    /// prize.
    /// </summary>
    public static void Lay(SceneObject place, TreasureShipDrawRewardInfo? prize)
    {
        place.Active = prize != null;
        if (prize == null) return;
        var (cell, icon) = (place.Part<Image>("Cell"), place.Part<Image>("Cell/Icon"));
        cell.Sprite = Resources.Load<Sprite>(Cell(prize));
        icon.Sprite = Resources.Load<Sprite>(Picture(prize));
        cell.Grey = icon.Grey = prize.c <= 0;
    }

    public static void Show(SceneObject row, TreasureShipDrawRewardInfo prize)
    {
        bool isGone = prize.c <= 0;
        row.Part<Image>("Cell").Sprite = Resources.Load<Sprite>(Cell(prize));
        var icon = row.Part<Image>("Cell/Icon");
        icon.Sprite = Resources.Load<Sprite>(Picture(prize));
        // Sprays share one sprite, so only the tint tells them apart. White leaves the other icons
        // untinted.
        icon.Color = prize.k == "spray" ? SprayScript.GET(prize.i)!.NewColor : Color.White;
        icon.Grey = row.Part<Image>("Cell").Grey = isGone;
        // A legendary mod gives 3 copies, so a 3 follows its name; a count of 1 is left out. For a
        // used-up prize the color tag is omitted, so that the count takes the pale color of the
        // label.
        string copies = Copies(prize) is > 1 and var count
            ? UIDefine.TEXT_WITH_COUNT("", isGone ? count : $"<color=redD>{count}</color>")
            : "";
        Write(row.Part<Label>("nameText"), Name(prize) + copies, "ink");
        Write(row.Part<Label>("descText"), Lang.JoinLines(Describe(prize)), "ink2");
        // The ship's screen lowers c itself after a draw, so a negative count is shown as zero: c
        // = -1 and m_c = 5 give 0/5.
        Write(row.Part<Label>("countText"), $"{Math.Max(0, prize.c)}/{prize.m_c}", "ink");

        void Write(Label label, string text, string color) =>
            (label.Text, label.Color) = (text, Interface.Get(Loop.Current).Palette[isGone ? "ink3" : color]);
    }

    /// <summary>
    /// The fallback covers both the kinds without a script and IDs that aren't found.
    /// </summary>
    static UIDefine.RANK Rank(TreasureShipDrawRewardInfo prize) => prize.k switch
    {
        "mod" => ModScript.GET(prize.i)?.Rank,
        "item" => ItemScript.GET(prize.i)?.Rank,
        "spray" => SprayScript.GET(prize.i)?.Rank,
        _ => null,
    } ?? UIDefine.RANK.NONE;

    /// <summary>Number of copies of the prize that the player gets with one draw.</summary>
    static int Copies(TreasureShipDrawRewardInfo prize) => (prize.k, Rank(prize)) switch
    {
        ("mod", UIDefine.RANK.SUPER) => 1,
        ("mod", UIDefine.RANK.LEGENDARY) or ("item", UIDefine.RANK.RARE) or ("spray", _) => 3,
        ("mod", _) => 5,
        _ => 1,
    };

    static string Name(TreasureShipDrawRewardInfo prize) => prize.k switch
    {
        "mod" => ModScript.GET(prize.i)?.GetName(),
        "item" => ItemScript.GET(prize.i)?.GetName(),
        "spray" => SprayScript.GET(prize.i)?.ColorName,
        "gold" => Lang.MSG("GOLD"),
        _ => Lang.MSG("CHIP"),
    } ?? "";

    /// <summary>
    /// Sprays and unknown kinds get no description, although Name presents an unknown kind as
    /// chips.
    /// </summary>
    static string Describe(TreasureShipDrawRewardInfo prize) => prize.k switch
    {
        "mod" => ModScript.GET(prize.i)?.GetBuffStrings(),
        "item" => ItemScript.GET(prize.i)?.GetAbilityText(separation: false),
        "gold" => string.Create(Lang.Notation, $"{8000} ~ {12000}"),
        "chip" => "80 ~ 120",
        _ => "",
    } ?? "";
}
