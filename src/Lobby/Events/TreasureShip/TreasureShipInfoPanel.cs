/*
 * Switches one board between three pages: the list of prizes, the details of the tradable mod and
 * the help. Each of the Show methods goes through Open, which sets the title, leaves one page
 * active and activates the board, and then fills that page. The ship's screen calls these methods
 * and hides its Ashore object while the board is active.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Panel that shows all prizes, the mod that can be traded, or the rules.</summary>
public sealed class TreasureShipInfoPanel : Component
{
    static readonly IReadOnlyList<(string Head, int First, int Lines, string Icon)> help =
    [
        ("DRAW", 0, 4, "etc/ball_normal"), ("DRAW_SPECIAL", 0, 4, "mark/trophy"), ("TRADE", 0, 4, "etc/mod2"),
        ("POINT", 0, 2, "portrait/npc_4"),
        ("REWARD", 1, 3, "nav/search"),
    ];

    public required Label BoardTitle { get; set; }
    public required ScrollList BoardRewardList { get; set; }
    public required ScrollArea HelpScroll { get; set; }
    public required SceneObject BoardModDetail { get; set; }
    public required Image DetailIcon { get; set; }
    public required Label DetailName { get; set; }
    public required Label DetailText { get; set; }

    public void Close() => Object.Active = false;

    public void ShowPrizes(TreasureShipDrawRewardInfo[] prizes)
    {
        Open("JOE_TREASURE_SHIP_DRAW_REWARD", BoardRewardList.Object);
        BoardRewardList.Show(prizes, TreasureShipPrizeDisplay.Show);
    }

    public void ShowMod(int id)
    {
        // An ID without a script leaves the board as it is, open or closed.
        if (ModScript.GET(id) is not { } mod) return;
        Open("JOE_TREASURE_SHIP_TRADE_REWARD", BoardModDetail);
        DetailIcon.Sprite = mod.GetImage();
        DetailName.Text = UIColor.OnDark(mod.GetNameWithColor());
        DetailText.Text = mod.GetBuffStrings();
    }

    public void ShowHelp()
    {
        Open("HELP_TITLE", HelpScroll.Object);
        HelpScroll.Object.Part<Layout>("Content").Show(help, static (rule, part) =>
        {
            rule.Part<Image>("Icon").Sprite = Resources.Load<Sprite>(part.Icon);
            rule.Part<Label>("Head").Key = part.Head == "REWARD"
                ? "JOE_TREASURE_SHIP_REWARD_HELP_0"
                : $"JOE_TREASURE_SHIP_{part.Head}";
            rule.Part<Label>("Lines").Text =
                string.Join('\n',
                    Enumerable.Range(part.First, part.Lines)
                        .Select(line => Lang.MSG($"JOE_TREASURE_SHIP_{part.Head}_HELP_{line}")));
        });
    }

    void Open(string title, SceneObject page)
    {
        BoardTitle.Key = title;
        foreach (var other in (SceneObject[])[BoardRewardList.Object, HelpScroll.Object, BoardModDetail])
            other.Active = other == page;
        Object.Active = true;
    }
}
