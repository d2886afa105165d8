/*
 * Opens the treasure ship and fills it with made-up data in the form of the game's network
 * answers. The tables, the popups and the player's resources are prepared first, then the ship
 * gets its main data and the list of draws. At the end, one of its boards can be opened on top.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Tools;

public sealed class TreasureShipExhibit : Exhibit
{
    public override string About =>
        "the treasure ship: board=list, help or mod, points=240, yarn=20 (too little for a draw)";

    public override float Moment => 3;

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        EventExhibit.OpenPopups();
        UserData.Instance.SetResources(1_284_500, 3420, (int)settings.Number("yarn", 2160), 38);
        JoeTreasureShip.Open(null);
        // The ship can be looked up only after Open has put it into the scene.
        var ship = loop.Scenes.Get<JoeTreasureShip>()!;
        ship.Show(
            new TreasureShipMain { draw_time = 101_000, trade_time = 300_000, trade_id = 101,
                trade_point = (int)settings.Number("points", 132) });
        (string, int, int, int)[] net = [("mod", 107, 1, 1), ("item", 2014, 1, 1), ("item", 2013, 0, 1),
            ("mod", 3, 2, 2), ("mod", 13, 1, 2),
            ("mod", 2, 3, 4), ("mod", 1, 4, 6), ("item", 1103, 3, 3), ("spray", 11, 2, 2), ("gold", 0, 9, 14),
            ("chip", 0, 12, 14)];
        ship.Show(new TreasureShipDrawList { list = [.. net.Select((one, i) =>
            new TreasureShipDrawRewardInfo { p = i + 1, k = one.Item1, i = one.Item2, c = one.Item3,
                m_c = one.Item4 })] });
        // The boards are opened after both Show calls, so that their data is there. Without board,
        // or with another value, only the ship itself is seen.
        switch (settings.Text("board"))
        {
            case "list": ship.OnClickDrawInfo(); break;
            case "help": ship.OnClickHelp(); break;
            case "mod": ship.OnClickTradeInfo(); break;
        }
    }
}
