/*
 * Fills its labels from UserData and UserRecord each time it is shown, so the numbers are those of
 * that moment and don't change while it stays open. The upper labels show the sync rate and the
 * experience, and SetText writes one line for each source with its count and maximum.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// Tooltip about the player's sync rate (overall progress): how it rises, and how much each source has given today of
/// its daily maximum.
/// </summary>
public sealed class SyncToolTipManager : Component
{
    public required Label sync { get; set; }
    public required Label exp { get; set; }
    public required Label world { get; set; }
    public required Label challenge { get; set; }
    public required Label league { get; set; }
    public required Label summon { get; set; }
    public required Label defence { get; set; }
    public required Label mission { get; set; }

    protected override void OnShow()
    {
        var (user, record) = (UserData.Instance, UserRecord.Instance);
        sync.Text = user.GetSync();
        // At the maximum sync rate a fixed text takes the place of the experience needed for the
        // next step.
        exp.Text =
            $"{Number(user.Exp)} / {(user.IsSyncMax() ? Lang.MSG("TOOL_TIP_SYNC_EXP_MAX") : Number(user.GetNextSyncExp()))}";
        SetText(world, "TOOL_TIP_SYNC_WORLD_DESC_1", record.ExpWorldWin, 10);
        SetText(challenge, "TOOL_TIP_SYNC_WORLD_DESC_2", record.ExpChallengeWin, 20);
        SetText(league, "TOOL_TIP_SYNC_LEAGUE_DESC", record.ExpLeagueWin, 10);
        SetText(summon, "TOOL_TIP_SYNC_WAR_ISLAND_DESC_1", record.ExpSummonWin, 1);
        SetText(defence, "TOOL_TIP_SYNC_WAR_ISLAND_DESC_2", record.ExpDefenceWin, 10);
        SetText(mission, "TOOL_TIP_SYNC_MISSION_DESC", record.ExpMission, 4);
    }

    static string Number(int value) => value.ToString("#,##0", Lang.Notation);

    /// <summary>
    /// Colours the count redL below the maximum and greenL from there on, and caps it: with a
    /// maximum of 10, 7 appears as 7 in redL and 12 as 10 in greenL. The text for the key receives
    /// the coloured count first and the maximum second.
    /// </summary>
    static void SetText(Label line, string key, int count, int most) =>
        line.Text =
            Lang.Format(key, $"<color={(count < most ? "redL" : "greenL")}>{Math.Min(count, most)}</color>", most);
}
