using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>Countdown until the player can open the box of the April Fools' event again.</summary>
public sealed class AprilFoolButton : Component
{
    public required Label Time { get; set; }

    protected override void OnShow() => Refresh();

    protected override void OnFrame() => Refresh();

    void Refresh()
    {
        double left = Math.Ceiling((EventRecord.Instance.EndEventFoolsDayTimeBox - ServerTime.Now).TotalSeconds);
        var slip = Time.Object.Parent!;
        if (slip.Active != left > 0)
        {
            slip.Active = left > 0;
            NotificationBadges.Refresh(Object.Name); // The badge shows that the box can be opened.
        }
        if (left > 0) Time.Text = TimeSpan.FromSeconds(left).ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);
    }
}
