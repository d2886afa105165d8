/*
 * Reads the remaining time every frame, but rewrites the label and refreshes the badge only when
 * the displayed minute changes.
 */
namespace Fablemarch.Lobby;

/// <summary>Countdown until the player can open the free time box again.</summary>
public sealed class TimeBoxCountdown : Component
{
    int shown = int.MinValue;

    public required Label PackageReaminTime { get; set; }
    public required SceneObject Package { get; set; }

    protected override void OnShow() => shown = int.MinValue;

    protected override void OnFrame()
    {
        PackageReaminTime.Object.Parent!.Active = Package.Active;
        // -1 means ready to open; otherwise whole minutes, so 125 seconds give 2 and 59 give 0.
        int seconds = UserData.Instance.GetTimeBoxTime(), now = seconds <= 0 ? -1 : seconds / 60;
        if (now == shown) return;
        shown = now;
        PackageReaminTime.Text = now < 0 ? Lang.MSG("DO_REWARD") : UIDefine.TIME_STRING(seconds, onlyDay: false);
        NotificationBadges.Refresh("Package");
    }
}
