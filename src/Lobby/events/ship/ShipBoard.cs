/*
 * Shows one of three pages on a shared sheet: a list of prizes, the details of one mod, or the
 * help text. Each Show method calls Open, which sets the title, leaves only the wanted page active
 * and turns the sheet on, and then fills that page. Close only hides the sheet; the contents stay
 * until they are next filled.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>A sheet over the net: what is in it, what the captain offers, or how all this works.</summary>
public sealed class ShipBoard : Component
{
    /// <summary>
    /// First and Lines give the range of numbered text keys under a heading. REWARD starts at 1
    /// because ShowHelp uses its key 0 as the heading, so (1, 3) reads
    /// JOE_TREASURE_SHIP_REWARD_HELP_1 to 3.
    /// </summary>
    static readonly IReadOnlyList<(string Head, int First, int Lines)> help =
        [("DRAW", 0, 4), ("DRAW_SPECIAL", 0, 4), ("TRADE", 0, 4), ("POINT", 0, 2), ("REWARD", 1, 3)];

    public required Label BoardTitle { get; set; }
    public required ScrollList BoardRewardList { get; set; }
    public required SceneObject HelpScroll { get; set; }
    public required Label HelpText { get; set; }
    public required SceneObject BoardModDetail { get; set; }
    public required Image DetailIcon { get; set; }
    public required Label DetailName { get; set; }
    public required Label DetailText { get; set; }

    public void Close() => Object.Active = false;

    public void ShowPrizes(TreasureShipDrawRewardInfo[] prizes)
    {
        Open("JOE_TREASURE_SHIP_DRAW_REWARD", BoardRewardList.Object);
        BoardRewardList.Show(prizes, ShipPrize.Show);
    }

    public void ShowMod(int id)
    {
        // An id without a mod leaves the board as it was, open or closed.
        if (ModScript.GET(id) is not { } mod) return;
        Open("JOE_TREASURE_SHIP_TRADE_REWARD", BoardModDetail);
        DetailIcon.Sprite = mod.GetImage();
        DetailName.Text = UIColor.OnDark(mod.GetNameWithColor());
        DetailText.Text = mod.GetBuffStrings();
    }

    public void ShowHelp()
    {
        Open("HELP_TITLE", HelpScroll);
        HelpText.Text = string.Join("\n\n", help.Select(part =>
            $"<color=redD>{Lang.MSG(part.Head == "REWARD" ? "JOE_TREASURE_SHIP_REWARD_HELP_0" : $"JOE_TREASURE_SHIP_{part.Head}")}</color>\n"
            + string.Join('\n', Enumerable.Range(part.First, part.Lines).Select(line => Lang.MSG($"JOE_TREASURE_SHIP_{part.Head}_HELP_{line}")))));
    }

    void Open(string title, SceneObject page)
    {
        BoardTitle.Key = title;
        foreach (var other in (SceneObject[])[BoardRewardList.Object, HelpScroll, BoardModDetail]) other.Active = other == page;
        Object.Active = true;
    }
}
