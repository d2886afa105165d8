namespace Fablemarch.Lobby;

/// <summary>Shows the time until the free time box can be opened, and how long the super pass is valid.</summary>
public sealed class RelayStationStatus : Component
{
    (int Snack, int Pass) shown = (-1, -1);

    public required SceneObject New { get; set; }
    public required Label TimeBoxTime { get; set; }
    public required Label PassTime { get; set; }

    protected override void OnShow() => shown = (-1, -1);

    protected override void OnFrame()
    {
        var user = UserData.Instance;
        var now = (Snack: Math.Max(0, user.GetTimeBoxTime()), Pass: Math.Max(0, user.GetSuperPassRemainTime()));
        if (now == shown) return;
        shown = now;
        New.Active = now.Snack == 0;
        TimeBoxTime.Text = now.Snack == 0
            ? Lang.MSG("DO_REWARD")
            : Lang.Format("PACKAGE_BOX_REMAIN_TIME",
                UIDefine.COUNTDOWN_STRING(now.Snack, addText: false, onlyDay: false));
        PassTime.Text = SuperPassCard.LeftText();
    }
}
