namespace Fablemarch.Lobby;

/// <summary>The missions of the day, and a board with the next goals.</summary>
public sealed class MissionView : Screen
{
    const int Expired = -1; // Stands for a day that has ended, instead of the seconds that are left.

    readonly List<MissionPanel> missionPanels = [];

    /// <summary>
    /// Seconds until the day ends; 0 before the first frame, <see cref="Expired"/> when the day has ended.
    /// </summary>
    int left;

    public required Label MissionNotice { get; set; }
    public required SceneObject MissionList { get; set; }

    protected override void OnCreate()
    {
        foreach (var row in MissionList.Children) missionPanels.Add(row.Get<MissionPanel>()!);
    }

    protected override void OnShow()
    {
        UserRecord.UpdateMissionAction += Refresh;
        left = 0;
        Refresh();
    }

    protected override void OnHide() => UserRecord.UpdateMissionAction -= Refresh;

    protected override void OnFrame()
    {
        var user = UserData.Instance;
        int now = user.ValidStandardTime() ? (int)(user.StandardTime - ServerTime.Now).TotalSeconds : Expired;
        if (now == left) return;
        left = now;
        if (left == Expired) TopPanel.IsToday(); // Brings the player to the new day.
        else
            MissionNotice.Text =
                Lang.Format("MISSION_NOTICE", UIDefine.COUNTDOWN_STRING(left, addText: false, onlyDay: false));
    }

    /// <summary>Shows the current missions. Called whenever they change.</summary>
    void Refresh()
    {
        for (int i = 0; i < missionPanels.Count; i++) missionPanels[i].SetData(i);
    }
}
