/*
 * Fetches a ranking from the server and lists it in a panel of its own. Open chooses the request
 * by kind, and Show builds the panel only once a successful reply is there, then has it filled.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The thirty who fight best on the bridge, or against the colossal of the day.</summary>
public sealed class DrumrockTable : Screen
{
    public required ScrollList Rows { get; set; }
    public required Label Title { get; set; }

    /// <summary>
    /// Any kind other than DEFENCE gets the summon ranking.
    /// </summary>
    public static void Open(LineupManager.KIND kind)
    {
        if (kind == LineupManager.KIND.DEFENCE) DefenceMain.Request(static reply => Show(reply, reply.c_s_r, "DEFENCE"));
        else SummonMain.Request(static reply => Show(reply, reply.c_s_r, "SUMMON"));
    }

    static void Show(HttpHandler reply, List<TopRanking> rows, string title)
    {
        if (!reply.IsSucceed()) return;
        var panel = Resources.Load<SceneObject>("lobby/drumrock/table")!.Copy(UIViewManager.Instance.Object);
        panel.Active = true;
        panel.Get<DrumrockTable>()!.Fill(rows, title);
    }

    void Fill(List<TopRanking> rows, string title)
    {
        Title.Text = Lang.MSG(title);
        Rows.Show(rows, (line, row) =>
        {
            // The place is the position in the reply, counted from 1; nothing is sorted here, so
            // the rows must arrive in order.
            line.Find("Rank")!.Get<Label>()!.Show(1 + rows.IndexOf(row));
            line.Find("Nickname")!.Get<Label>()!.Text = row.nickname;
            // Without a round above 0 the column stays blank.
            line.Find("Round")!.Get<Label>()!.Text = row.d_r > 0 ? Lang.FILLED("DEFENCE_LAST_ROUND", row.d_r) : "";
            line.Find("Point")!.Get<Label>()!.Text = UIDefine.POINT_WITH_K(row.s);
        });
    }
}
