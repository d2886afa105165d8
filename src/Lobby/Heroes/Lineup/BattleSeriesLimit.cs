using System.Text.RegularExpressions;
using static Fablemarch.Game.ClanResearchScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Creates the text that explains how many battles can be played in a row, and what would allow more. Unmet conditions
/// are faint.
/// </summary>
static partial class BattleSeriesLimit
{
    // Additional battles in a series for each sync rate (overall progress) that the player has reached.
    const int BattlesPerSyncRate = 5;

    static readonly IReadOnlyList<int> syncs = [50, 99];

    public static string Text(LineupManager.KIND kind)
    {
        var user = UserData.Instance;
        IEnumerable<(string Text, bool IsActive)> tips =
        [
            .. syncs.Select(sync =>
                (Lang.Format("WORLD_SERIAL_BATTLE_COUNT_TIP_0", sync, BattlesPerSyncRate),
                    user.GetSyncRate(user.Exp) >= sync)),
            (Lang.MSG("WORLD_SERIAL_BATTLE_COUNT_TIP_1"), user.ValidSuperPassTime()),
            .. ResearchTips(kind),
        ];
        int most = GameMaster.Instance.GetMaxRetryCount(kind, isTomb: false);
        var lines = tips.Select(tip => tip.IsActive ? tip.Text : $"<color=ink3>{Tags().Replace(tip.Text, "")}</color>");
        return $"{Lang.Format("WORLD_SERIAL_BATTLE_COUNT_DESC", most)}\n\n{string.Join('\n', lines)}";
    }

    /// <summary>
    /// Returns a text for each clan research that allows more battles in a row, and whether this research is active.
    /// </summary>
    static IEnumerable<(string Text, bool IsActive)> ResearchTips(LineupManager.KIND kind)
    {
        var ownKind = kind == LineupManager.KIND.WORLD ? REWARD_KIND.WORLD_TRY_COUNT : REWARD_KIND.LEAGUE_TRY_COUNT;
        foreach (var research in ClanResearchScript.GET_LIST())
        {
            if (research.RewardKind != ownKind && research.RewardKind != REWARD_KIND.WORLD_LEAGUE_TRY_COUNT) continue;
            var state = ClanResearchView.GetResearchState(research);
            yield return (Lang.Format("CLAN_RESEARCH_SERIAL_BATTLE_UP", research.Name, research.RewardValue),
                state == ClanResearchView.RESEARCH_STATE.APPLY);
        }
    }

    [GeneratedRegex("</?color[^>]*>")]
    private static partial Regex Tags();
}
