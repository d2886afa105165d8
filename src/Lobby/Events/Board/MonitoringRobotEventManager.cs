/*
 * Shows which playing time rewards are taken, ready or still locked, and keeps the time current by
 * polling the server. SetEnableData draws, requests the time and schedules Ask, which calls it
 * again a minute later while the page is running. Both replies end in Refresh, which works from
 * minute and received.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Page of the event that rewards playing time (players: lamp). One tap takes all rewards that are ready.
/// </summary>
public sealed class MonitoringRobotEventManager : EventPage
{
    const int SecondsPerMinute = 60;

    /// <summary>
    /// received is the number of rewards taken, which are the first ones in the list.
    /// </summary>
    int minute, received;

    public required Label TimeText { get; set; }
    public required Row Presents { get; set; }
    public required Button RewardButton { get; set; }

    public void OnClickReward()
    {
        if (!TopPanel.IsToday()) return;
        EventSurveillanceRobotReward.Request(WhileAlive((EventSurveillanceRobotReward reply) =>
        {
            if (reply.IsSucceed())
            {
                received = reply.reward;
                PopupRewardMessage();
            }
            Refresh();
        }));
    }

    protected override void SetEnableData()
    {
        Refresh();
        if (IsSignedIn) EventSurveillanceRobot.Request(WhileAlive<EventSurveillanceRobot>(Show));
        // Removes a call still waiting from an earlier opening, so that only one chain of requests
        // runs.
        Cancel(Ask);
        After(SecondsPerMinute, Ask);
    }

    /// <summary>
    /// Requests the player's current playing time from the server. Called each minute while the page is open.
    /// </summary>
    void Ask()
    {
        if (Running) SetEnableData();
    }

    internal void Show(EventSurveillanceRobot reply)
    {
        // The division drops the rest: 119 seconds count as 1 minute.
        if (reply.IsSucceed()) (minute, received) = (reply.time / SecondsPerMinute, reply.reward);
        Refresh();
    }

    void Refresh()
    {
        TimeText.Text = Lang.Format("EVENT_MONITORING_ROBOT_TIME", minute);
        Presents.Show([.. Enumerable.Range(0, EventThresholds.PlayMinutes.Count)], (present, i) =>
        {
            bool isTaken = i < received, isRipe = !isTaken && minute >= EventThresholds.PlayMinutes[i];
            EventRewardDisplay.Show(present, EventRewardScript.GET_LIST(kind, i)[0], isTaken);
            present.Part<Label>("RewardTimeText").Text = Lang.Format("TIME_M", EventThresholds.PlayMinutes[i]);
            present.Part<Label>("RewardTimeText").Color = Interface.Palette[isRipe ? "redD" : "ink2"];
            (present.Part("Ready").Active, present.Part("Seal").Active) = (isRipe, isTaken);
        });
        // Usable if more thresholds are reached than rewards taken, such as 2 reached and 1 taken.
        // This matches the marks above only while PlayMinutes is in ascending order.
        RewardButton.Usable = EventThresholds.PlayMinutes.Count(needed => minute >= needed) > received;
    }
}
