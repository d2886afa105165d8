/*
 * Lets the player pick a ware, set a count in a question panel and pay with event points.
 * OnClickButton stores the choice and opens the panel, Plus and Minus change the count through
 * SetCount, and OnClickReward sends the order. The points and purchases are adjusted locally after
 * a success, then replaced by the server's numbers when Show gets the next JoesDealMain reply.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Page of the trade event (players: stall), where the player exchanges the event's points for rewards.
/// </summary>
public sealed class JoeTradeEventManager : EventPage
{
    /// <summary>
    /// selectIndex counts wares from 0. It and count describe the order in the question panel.
    /// </summary>
    int point, selectIndex, count;
    int[] bought = new int[EventThresholds.JoeTradePoints.Count];

    public required Label PointText { get; set; }
    public required Grid Wares { get; set; }
    public required SceneObject RewardQuestionPanel { get; set; }
    public required Label RewardQuestionTitle { get; set; }
    public required Label RewardCountText { get; set; }
    public required SceneObject Plus { get; set; }
    public required SceneObject Minus { get; set; }

    public void OnClickNo() => RewardQuestionPanel.Active = false;

    public void OnClickReward()
    {
        RewardQuestionPanel.Active = false;
        // The server counts wares from 1, so index 0 is sent as 1.
        JoesDealReward.Request(selectIndex + 1, count, WhileAlive((JoesDealReward reply) =>
        {
            if (reply.IsSucceed())
            {
                point -= count * EventThresholds.JoeTradePoints[selectIndex];
                bought[selectIndex] += count;
                Refresh();
                PopupRewardMessage();
            }
            // Also requested after a failure, so that the page returns to the server's numbers.
            JoesDealMain.Request(WhileAlive<JoesDealMain>(Show));
        }));
    }

    protected override void OnCreate()
    {
        Plus.GetOrAdd<PressSettingCountButton>().Held = () => SetCount(count + 1);
        Minus.GetOrAdd<PressSettingCountButton>().Held = () => SetCount(count - 1);
    }

    protected override void SetEnableData()
    {
        // A question left open at the last visit would show a count and price from old data.
        RewardQuestionPanel.Active = false;
        Refresh();
        if (IsSignedIn) JoesDealMain.Request(WhileAlive<JoesDealMain>(Show));
    }

    internal void Show(JoesDealMain reply)
    {
        // The reply has purchase counts only for the last three wares. The first three are set to
        // 0, and Refresh shows no count below FirstScarce.
        if (reply.IsSucceed()) (point, bought) = (reply.point, [0, 0, 0, reply.idx4, reply.idx5, reply.idx6]);
        Refresh();
    }

    void Refresh()
    {
        PointText.Text = Lang.Format("EVENT_JOE_TRADE_POINT", point);
        Wares.Show([.. Enumerable.Range(0, bought.Length)], (ware, index) =>
        {
            ware.Name = $"Ware{index}";
            ware.Part<Label>("Name").Key = $"EVENT_JOE_TRADE_ITEM_{index + 1}_NAME";
            EventRewardDisplay.Show(ware.Part("Thing"), EventRewardScript.GET_LIST(kind, index)[0]);
            ware.Part<Label>("Price/Label").Show(EventThresholds.JoeTradePoints[index], "#,##0");
            ware.Part<Label>("Bought").Text = index < EventThresholds.FirstScarce
                ? ""
                : $"{bought[index]}/{EventThresholds.MostScarce}";
            // The same limit as in SetCount, so a ware can be opened only if at least one piece
            // can be ordered.
            bool isOpen = EventThresholds.Left(index, point, bought[index]) > 0;
            ware.Get<Button>()!.Usable = isOpen;
            ware.GetOrAdd<Group>().Alpha = isOpen ? 1 : 0.6f;
            ware.Get<Button>()!.Tapped = () => OnClickButton(index);
        });
    }

    void OnClickButton(int index)
    {
        // Must be set before SetCount, which reads it for the limit, the price and the name.
        selectIndex = index;
        SetCount(1);
        RewardQuestionPanel.Part<Label>("Box/Ribbon/Name").Key = $"EVENT_JOE_TRADE_ITEM_{index + 1}_NAME";
        RewardQuestionPanel.Active = true;
    }

    void SetCount(int wanted)
    {
        // The inner Max keeps the upper bound at 1 or more, because Clamp throws if it is below
        // the lower one. With 4 left, a wish for 5 gives 4 and a wish for 0 gives 1.
        count = Math.Clamp(wanted, 1, Math.Max(1, EventThresholds.Left(selectIndex, point, bought[selectIndex])));
        string name = Lang.MSG($"EVENT_JOE_TRADE_ITEM_{selectIndex + 1}_NAME"),
            price = (count * EventThresholds.JoeTradePoints[selectIndex]).ToString("#,##0", Lang.Notation);
        RewardQuestionTitle.Text = Lang.Format("EVENT_JOE_TRADE_QUESTION", price,
            $"<color={(selectIndex < EventThresholds.FirstScarce ? "rareD" : "amberD")}>{name}</color>", count);
        RewardCountText.Show(count);
    }
}
