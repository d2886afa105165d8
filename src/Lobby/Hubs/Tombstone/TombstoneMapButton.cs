namespace Fablemarch.Lobby;

/// <summary>
/// The button to the tombstones on the world map. They are unlocked at a certain sync rate (overall progress) of the
/// player.
/// </summary>
public sealed class TombstoneMapButton : Screen
{
    public required SceneObject Tombstone { get; set; }
    public required SceneObject TombstoneButton01 { get; set; }
    public required SceneObject TombstoneButton02 { get; set; }

    static bool IsTrusted => UserData.Instance.GetSyncRate(UserData.Instance.Exp) >= SyncLevels.TombstonePercent;

    public void OnClickTombstoneButton() => Enter(Object.GetAbove<WorldView>()!);

    protected override void OnShow()
    {
        GameMaster.Instance.IsTombstone = false; // Battles that start on the world map are stages.
        Tombstone.Active = TutorialManager.IsComplete(TutorialScript.SORT.FIRST_JOE);
        (TombstoneButton01.Active, TombstoneButton02.Active) = (!IsTrusted, IsTrusted);
    }

    internal static void Enter(WorldView map)
    {
        if (IsTrusted) map.OpenTombstone();
        else TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_TOMBSTONE_UNDER_SYNC_50, []);
    }
}
