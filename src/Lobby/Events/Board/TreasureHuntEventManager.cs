/*
 * Shows three places with the points they need, and lets the player claim each one once. Show
 * stores the points and found places from the server, and Refresh draws them and connects each
 * button to ClickReward. A successful claim is marked locally at once, then TreasureHuntMain is
 * requested again to confirm the state.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Page of the treasure hunt. Explorations and won stages give points, and enough points give rewards.
/// </summary>
public sealed class TreasureHuntEventManager : EventPage
{
    int point;
    bool[] isFound = new bool[EventThresholds.TreasureHuntPoints.Count];

    public required Label ProgressText { get; set; }
    public required SceneObject RegoinOn1 { get; set; }
    public required SceneObject RegoinOn2 { get; set; }
    public required Row Rewards { get; set; }

    protected override void SetEnableData()
    {
        Refresh();
        if (IsSignedIn) TreasureHuntMain.Request(WhileAlive<TreasureHuntMain>(Show));
    }

    internal void Show(TreasureHuntMain reply)
    {
        if (reply.IsSucceed()) (point, isFound) = (reply.point, [reply.reward1, reply.reward2, reply.reward3]);
        Refresh();
    }

    void Refresh()
    {
        ProgressText.Text = Lang.Format("EVENT_TRESURE_HUNT_PROGRESS", point);
        (RegoinOn1.Active, RegoinOn2.Active) = (isFound[0], isFound[1]);
        // The length of isFound sets the number of places, so TreasureHuntPoints needs an entry
        // for each.
        Rewards.Show([.. Enumerable.Range(0, isFound.Length)], (place, i) =>
        {
            place.Name = $"Reward{i}";
            place.Part<Label>("NeedPointText").Show(EventThresholds.TreasureHuntPoints[i], "#,##0");
            EventRewardDisplay.Show(place.Part<Row>("Things"), kind, i);
            place.Part("FindText").Active = place.Part("Seal").Active = isFound[i];
            var button = place.Part<Button>("RewardButton");
            button.Object.Active = !isFound[i];
            // The points are a threshold and not a price: a claim subtracts nothing here.
            button.Usable = point >= EventThresholds.TreasureHuntPoints[i];
            button.Tapped = () => ClickReward(i);
        });
    }

    /// <summary>
    /// Places count from 0 on the page and from 1 in the request.
    /// </summary>
    void ClickReward(int place) => TreasureHuntReward.Request(place + 1, WhileAlive((TreasureHuntReward reply) =>
    {
        if (reply.IsSucceed())
        {
            isFound[place] = true;
            Refresh();
            PopupRewardMessage();
        }
        // Runs after a failed claim too, so that the page shows what the server has stored.
        TreasureHuntMain.Request(WhileAlive<TreasureHuntMain>(Show));
    }));
}
