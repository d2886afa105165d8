/*
 * Shows a ranking in a new copy of the table panel, from rows that the caller has or that are
 * requested by kind. A request opens the panel only once a successful reply arrives, so a failed
 * one shows nothing here. Both ways end in Fill, which writes the title and rows.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Ranking of the defence, of the super monster, or of a leaderboard of the platform.</summary>
public sealed class WarIslandRankingPanel : Screen
{
    public required ScrollList Rows { get; set; }
    public required Label Title { get; set; }

    public static void Open(LineupManager.KIND kind)
    {
        var lobby = UIViewManager.Instance;
        // Any kind other than DEFENCE gets the summon ranking.
        if (kind == LineupManager.KIND.DEFENCE)
            DefenceMain.Request(
                lobby.WhileAlive(
                    static (DefenceMain reply) => { if (reply.IsSucceed()) Open(reply.c_s_r, Lang.MSG("DEFENCE")); }));
        else
            SummonMain.Request(
                lobby.WhileAlive(
                    static (SummonMain reply) => { if (reply.IsSucceed()) Open(reply.c_s_r, Lang.MSG("SUMMON")); }));
    }

    public static void Open(List<TopRanking> rows, string title)
    {
        var panel = Resources.Load<SceneObject>("lobby/drumrock/table")!.Copy(UIViewManager.Instance.Object);
        panel.Active = true;
        panel.Get<WarIslandRankingPanel>()!.Fill(rows, title);
    }

    void Fill(List<TopRanking> rows, string title)
    {
        Title.Text = title;
        Rows.Show(rows, (line, row) =>
        {
            // The rank is the position in the list, not a value from the row, so the rows must
            // already be in ranking order.
            line.Part<Label>("Rank").Show(1 + rows.IndexOf(row));
            line.Part<Label>("Nickname").ShowVerbatim(row.nickname);
            line.Part<Label>("Round").Text = row.d_r > 0 ? Lang.Format("DEFENCE_LAST_ROUND", row.d_r) : "";
            line.Part<Label>("Point").Text = UIDefine.POINT_WITH_K(row.s);
        });
    }
}
