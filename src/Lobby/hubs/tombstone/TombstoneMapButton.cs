namespace Fablemarch.Lobby;

/// <summary>The way to the Quiet Stones, beside the road of tales. They speak only to somebody whose heroes trust him.</summary>
public sealed class TombstoneMapButton : Screen
{
    public required SceneObject Tombstone { get; set; }
    public required SceneObject TombstoneButton01 { get; set; }
    public required SceneObject TombstoneButton02 { get; set; }

    static bool IsTrusted => UserData.Instance.GetSyncRate(UserData.Instance.Exp) >= SyncLevels.TombstonePercent;

    public void OnClickTombstoneButton() => Enter(Object.GetAbove<WorldView>()!);

    protected override void OnShow()
    {
        GameMaster.Instance.IsTombstone = false; // On the road one tells tales.
        Tombstone.Active = TutorialManager.IsComplete(TutorialScript.SORT.FIRST_JOE);
        (TombstoneButton01.Active, TombstoneButton02.Active) = (!IsTrusted, IsTrusted);
    }

    internal static void Enter(WorldView map)
    {
        if (IsTrusted) map.OpenTombstone();
        else TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_TOMBSTONE_UNDER_SYNC_50, []);
    }
}
