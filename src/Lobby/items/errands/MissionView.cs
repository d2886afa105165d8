namespace Fablemarch.Lobby;

/// <summary>The porch in the morning: the errands of the day on their board, and a slate of what comes next.</summary>
public sealed class MissionView : Screen
{
    readonly List<MissionPanel> missionPanels = [];

    public required Label MissionNotice { get; set; }
    public required SceneObject MissionList { get; set; }

    protected override void OnCreate()
    {
        foreach (var note in MissionList.Children) missionPanels.Add(note.Get<MissionPanel>()!);
    }

    protected override void OnShow()
    {
        UserRecord.UpdateMissionAction += Draw;
        Draw();
    }

    protected override void OnHide() => UserRecord.UpdateMissionAction -= Draw;

    /// <summary>A new day brings others.</summary>
    void Draw()
    {
        for (int i = 0; i < missionPanels.Count; i++) missionPanels[i].SetData(i);
        MissionNotice.Text = Lang.FILLED("MISSION_NOTICE", UIDefine.COUNTDOWN_STRING((UserData.Instance.StandardTime - ServerTime.Now).TotalSeconds, addText: false, onlyDay: false));
    }
}
