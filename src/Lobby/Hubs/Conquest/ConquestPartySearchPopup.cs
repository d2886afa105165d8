using System.Globalization;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>Popup that is shown while the player searches for a party.</summary>
public sealed class ConquestPartySearchPopup : Screen
{
    double begun;

    public required Label AverageTimeText { get; set; }
    public required Label SearchTimeText { get; set; }

    /// <summary>Shows that a search is running.</summary>
    /// <param name="avgtime">Average duration of a search in seconds. 0 if it is unknown.</param>
    public void StartSearch(int avgtime)
    {
        AverageTimeText.Text = avgtime > 0 ? Lang.Format("CONQUEST_AVERAGE", Minutes(avgtime)) : "";
        if (Object.Active) return;
        begun = Clock.RealNow;
        Object.Active = true;
    }

    public void CanCel() => ConquestPartyManager.Instance.searchCancel();

    public new void Close() => Object.Active = false;

    /// <summary>Formats a time as minutes and seconds, for example 02:30. Fractions of a second are dropped.</summary>
    internal static string Minutes(float seconds) =>
        string.Create(CultureInfo.InvariantCulture, $"{(int)seconds / 60:00}:{(int)seconds % 60:00}");

    protected override void OnCreate() => Object.Add<Popup>().CloseAction = CanCel;

    protected override void OnFrame()
    {
        SearchTimeText.Text = Minutes((float)(Clock.RealNow - begun));
        if (!Nets.IsOpenConquest) AverageTimeText.Text = Lang.MSG("CONQUEST_SEARCH_CUT");
    }
}
