using System.Text.RegularExpressions;

namespace Fablemarch.Lobby;

/// <summary>Why no more battles can be played in a row, and what would allow more. What the player has not got yet is faint.</summary>
static partial class SerialBattles
{
    const int MoreBySync = 5;

    static readonly IReadOnlyList<int> syncs = [50, 99];

    /// <summary>The company's studies that allow more, and whether each is at work now.</summary>
    public static Func<LineupManager.KIND, IEnumerable<(string Text, bool IsActive)>> Studies { get; set; } = _ => [];

    public static string Text(LineupManager.KIND kind)
    {
        var user = UserData.Instance;
        IEnumerable<(string Text, bool IsActive)> tips =
        [
            .. syncs.Select(sync => (Lang.FILLED("WORLD_SERIAL_BATTLE_COUNT_TIP_0", sync, MoreBySync), user.GetSyncRate(user.Exp) >= sync)),
            (Lang.MSG("WORLD_SERIAL_BATTLE_COUNT_TIP_1"), user.ValidSuperPassTime()),
            .. Studies(kind),
        ];
        return $"{Lang.FILLED("WORLD_SERIAL_BATTLE_COUNT_DESC", GameMaster.Instance.GetMaxRetryCount(kind, isTomb: false))}\n\n"
            + string.Join('\n', tips.Select(tip => tip.IsActive ? tip.Text : $"<color=ink3>{Tags().Replace(tip.Text, "")}</color>"));
    }

    [GeneratedRegex("</?color[^>]*>")]
    private static partial Regex Tags();
}
