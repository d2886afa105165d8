using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Popup where the player takes a weekly or monthly reward.</summary>
public sealed class WeeklyRewardReceivePopup : Screen
{
    const float GlowSeconds = 1; // Seconds until the popup is closed after the reward was taken.

    bool isWeekly;

    public required Label Title { get; set; }
    public required Label AnneSpeech { get; set; }
    public required Label GoldCount { get; set; }
    public required Label ChipCount { get; set; }
    public required SceneObject GoldRecieveEffect { get; set; }
    public required SceneObject ChipRecieveEffect { get; set; }
    public required Button ReceiveButton { get; set; }

    /// <summary>Called when the player has received the reward.</summary>
    public Action? ReceiveAction { get; set; }

    public void Open(bool isWeekly, int gold, int chip, Action received)
    {
        (this.isWeekly, ReceiveAction) = (isWeekly, received);
        (GoldRecieveEffect.Active, ChipRecieveEffect.Active) = (false, false);
        Title.Text = Lang.MSG(isWeekly ? "WEEKLY_REWARD" : "MONTHLY_REWARD");
        AnneSpeech.Text = Lang.Format("WEEKLY_REWARD_CONGRATURATIONS", Title.Text);
        GoldCount.Text = gold.ToString("N0", Lang.Notation);
        ChipCount.Text = chip.ToString("N0", Lang.Notation);
        ReceiveButton.Usable = true;
        Object.Active = true;
    }

    public void OnClickRewardReceive()
    {
        ReceiveButton.Usable = false;
        if (isWeekly) WeeklyRewardRecv.Request(WhileAlive<WeeklyRewardRecv>(Take));
        else MonthlyRewardRecv.Request(WhileAlive<MonthlyRewardRecv>(Take));
    }

    public void Leave() => Object.Active = false;

    protected override void OnCreate() => Object.GetOrAdd<Popup>().CloseAction = Leave;

    /// <summary>
    /// Shows that the reward has arrived, or closes if it has expired. After another error, the player can try again.
    /// </summary>
    void Take(RewardRecvHandler reply)
    {
        if (reply.E == ErrorCode.Over)
        {
            UserData.Instance.UpdateGetReward(isWeekly);
            ReceiveAction?.Invoke();
            Leave();
            return;
        }
        if (!reply.IsSucceed())
        {
            ReceiveButton.Usable = true;
            return;
        }
        (GoldRecieveEffect.Active, ChipRecieveEffect.Active) = (true, true);
        SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
        ReceiveAction?.Invoke();
        After(GlowSeconds, Leave);
    }
}
