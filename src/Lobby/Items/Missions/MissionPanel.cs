using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>A daily mission: its progress, a button that leads to it, and its reward.</summary>
public sealed class MissionPanel : Screen
{
    const float EffectSeconds = 2; // Seconds for which an effect is shown after the reward was taken.

    int missionIndex;

    public required Image TitleImage { get; set; }
    public required Label Title { get; set; }
    public required Label Desc { get; set; }
    public required Label Status { get; set; }
    public required SceneObject SuperBallIcon { get; set; }
    public required Label SuperBallText { get; set; }
    public required SceneObject GoldIcon { get; set; }
    public required Label GoldText { get; set; }
    public required Button RewardButton { get; set; }

    public required SceneObject Receive { get; set; }

    /// <summary>Part of the reward button that shows what the player pays, for missions that are an exchange.</summary>
    public required SceneObject Price { get; set; }

    public required SceneObject ShortCutButton { get; set; }
    public required SceneObject CompleteButton { get; set; }
    public required SceneObject MissionRewardEffect { get; set; }

    MissionScript? Mission => UserRecord.Instance.GetMission(missionIndex);

    /// <summary>Screen on which the mission is done; <see cref="View.main"/> if no button leads there.</summary>
    View Place =>
        Mission!.GetPlace() switch { 0 or 1 => View.world, 2 => View.league, 3 or 4 => View.WarIsland, _ => View.main };

    /// <summary>
    /// Shows the mission with this index in the list of daily missions. The panel stays hidden until the server has
    /// sent the list.
    /// </summary>
    public void SetData(int index)
    {
        missionIndex = index;
        Object.Active = Mission != null;
        if (Mission is not { } mission) return;
        TitleImage.Sprite = Resources.Load<Sprite>($"prop/errand_{mission.GetPlace()}");
        (Title.Text, Desc.Text) = (mission.GetTitle(), mission.GetDesc());
        SuperBallText.Text = $"+ {Rules.DailyMissions.TradeBrings}";
        GoldText.Show(mission.RewardGold, "'+ '#,##0");
        UpdateData();
    }

    public void UpdateData()
    {
        var (record, mission) = (UserRecord.Instance, Mission!);
        bool isDone = record.IsCompletedMission(missionIndex),
            isReached = isDone || record.IsMissionReward(missionIndex), isTrade = mission.IsTrade();
        Object.Get<Image>()!.Sprite = Resources.Load<Sprite>(isDone ? "panel/errand_done" : "panel/errand");
        Status.Text = isReached
            ? ""
            : Lang.Format("MISSION_STATUS", record.GetMissionValue(missionIndex), mission.Goal);
        SuperBallIcon.Active = SuperBallText.Object.Active = isReached && isTrade;
        GoldIcon.Active = GoldText.Object.Active = isReached && !isTrade;
        RewardButton.Object.Active = isReached && !isDone;
        (Price.Active, Receive.Active) = (isTrade, !isTrade);
        RewardButton.Costs = isTrade;
        if (isTrade) Price.Part<Label>("Count").Show(mission.Goal);
        ShortCutButton.Active = !isReached && Place != View.main;
        CompleteButton.Active = isDone;
    }

    public void OnClickReward()
    {
        if (!TopPanel.Instance.CheckStandardTime(notice: true)) return;
        RewardButton.Usable = false;
        MissionReward.Request(missionIndex, WhileAlive<MissionReward>(OnReply));
    }

    public void OnClickShortCut() => UIViewManager.Instance.GoView(Place);

    protected override void OnHide()
    {
        deactiveEffect();
        RewardButton.Usable = true;
    }

    void OnReply(MissionReward reply)
    {
        RewardButton.Usable = true;
        if (!reply.IsSucceed()) return;
        MissionRewardEffect.Active = true;
        SoundManager.instance.PlayUISound(SoundManager.UISound.reward_get);
        After(EffectSeconds, deactiveEffect);
        UpdateData();
    }

    void deactiveEffect() => MissionRewardEffect.Active = false;
}
