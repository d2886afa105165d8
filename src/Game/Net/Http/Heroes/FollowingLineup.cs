namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Part of a reply: a lineup that the server has changed to that of the world map. Lists of numbers are texts with
/// commas.
/// </summary>
public sealed record FollowingLineup(LineupManager.KIND kind, int pos, string line_up, string chain_attack,
    string formation)
{
    internal static void Apply(FollowingLineup[] all)
    {
        foreach (var (kind, pos, line_up, chain_attack, formation) in all)
            LineupManager.Instance.SetLineupInfo(kind, pos - 1, UIDefine.CONVERT_STRING_TO_INT_ARR(line_up),
                UIDefine.CONVERT_STRING_TO_INT_ARR(chain_attack), UIDefine.CONVERT_STRING_TO_INT_ARR(formation));
    }
}
