namespace Fablemarch.Lobby;

/// <summary>The porch in the morning: the errands of the day on their board, and a slate of what comes next.</summary>
public sealed class MissionView : Screen
{
    const int Over = -1;

    readonly List<MissionPanel> missionPanels = [];

    /// <summary>Of the day, in seconds; 0 before the first look.</summary>
    int left;

    public required Label MissionNotice { get; set; }
    public required SceneObject MissionList { get; set; }

    protected override void OnCreate()
    {
        foreach (var note in MissionList.Children) missionPanels.Add(note.Get<MissionPanel>()!);
    }

    protected override void OnShow()
    {
        UserRecord.UpdateMissionAction += Draw;
        left = 0;
        Draw();
    }

    protected override void OnHide() => UserRecord.UpdateMissionAction -= Draw;

    protected override void OnFrame()
    {
        var user = UserData.Instance;
        int now = user.ValidStandardTime() ? (int)(user.StandardTime - ServerTime.Now).TotalSeconds : Over;
        if (now == left) return;
        left = now;
        if (left == Over) TopPanel.IsToday(); // It brings the player to the new day.
        else MissionNotice.Text = Lang.FORMAT("MISSION_NOTICE", UIDefine.COUNTDOWN_STRING(left, addText: false, onlyDay: false));
    }

    /// <summary>A new day brings others.</summary>
    void Draw()
    {
        for (int i = 0; i < missionPanels.Count; i++) missionPanels[i].SetData(i);
    }
}
