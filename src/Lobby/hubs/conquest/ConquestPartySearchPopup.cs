using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>Looking for a march: somewhere out there somebody drums.</summary>
public sealed class ConquestPartySearchPopup : Screen
{
    double begun;

    public required Label AverageTimeText { get; set; }
    public required Label SearchTimeText { get; set; }

    /// <param name="avgtime">In seconds; 0 as long as nobody knows.</param>
    public void StartSearch(int avgtime)
    {
        AverageTimeText.Text = avgtime > 0 ? Lang.FORMAT("CONQUEST_AVERAGE", Minutes(avgtime)) : "";
        if (Object.Active) return;
        begun = Clock.RealNow;
        Object.Active = true;
    }

    /// <summary>By the player.</summary>
    public void CanCel() => ConquestPartyManager.Instance.searchCancel();

    public new void Close() => Object.Active = false;

    /// <summary>A time as on a clock; what has begun of a second does not count yet.</summary>
    internal static string Minutes(float seconds) => string.Create(CultureInfo.InvariantCulture, $"{(int)seconds / 60:00}:{(int)seconds % 60:00}");

    protected override void OnCreate() => Object.Add<Popup>().CloseAction = CanCel;

    protected override void OnFrame() => SearchTimeText.Text = Minutes((float)(Clock.RealNow - begun));
}
