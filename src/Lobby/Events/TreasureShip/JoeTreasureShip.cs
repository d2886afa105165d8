using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// Screen of the treasure ship. The player draws prizes, and trades points for a mod (a piece of hero equipment).
/// </summary>
public sealed class JoeTreasureShip : Screen
{
    /// <summary>
    /// Seconds for which taps are ignored after a draw (IgnoreTapsSeconds), and seconds after which the list of prizes
    /// is loaded again (ListAge).
    /// </summary>
    const float IgnoreTapsSeconds = 1, ListAge = 2;

    const int MinutesUntilRetry = 1; // Minutes after a lost reply until the offers are requested again.

    static JoeTreasureShip? instance;

    TreasureShipDrawRewardInfo[] drawInfoList = [];
    DateTime netEnds, dealEnds, refreshTime;
    DateTime askedNext; // When the offers are requested again: when they end, or some time after a lost reply.
    int tradeModID, tradePoint;
    bool isAlreadyTrade, isAsking, isRefresh;

    /// <summary>
    /// Whether the current prizes have been shown since the ship's screen was opened. Only later changes are announced.
    /// </summary>
    bool isSeen;
    Action? closeAction;

    public required JoeSpeechBubble JoeSpeech { get; set; }
    public required SceneObject Third { get; set; }
    public required SceneObject Second { get; set; }
    public required SceneObject First { get; set; }
    public required Label DrawCountText { get; set; }
    public required Label DrawTimeText { get; set; }
    public required Image TradeIcon { get; set; }
    public required Label RewardTradeNameText { get; set; }
    public required Label RewardTradeTimeText { get; set; }
    public required Label JoePointText { get; set; }
    public required Image Fill { get; set; }
    public required SceneObject DealPrice { get; set; }
    public required SceneObject RewardTradeButton { get; set; }
    public required SceneObject JoePointButton { get; set; }
    public required TreasureShipInfoPanel CenterBoard { get; set; }
    public required SceneObject Ashore { get; set; }
    public required Label BallSuper { get; set; }
    public required Label Super { get; set; }

    int RemainCount => drawInfoList.Sum(prize => prize.c);

    /// <summary>Whether the prizes are known. Their list may not have arrived yet.</summary>
    bool HasList => drawInfoList.Length > 0;

    /// <summary>Opens the treasure ship.</summary>
    /// <param name="closed">Called when the player leaves the ship.</param>
    public static void Open(Action? closed)
    {
        if (instance == null)
            instance =
                Resources.Load<SceneObject>("JoeTreasureShip")!.Copy(MessageBox.GetParent()).Get<JoeTreasureShip>()!;
        instance.closeAction = closed;
        instance.Object.Active = true;
    }

    public void Leave()
    {
        Object.Active = false;
        var closed = closeAction;
        closeAction = null;
        closed?.Invoke();
    }

    public void CloseBoard() => CenterBoard.Close();

    public void OnClickHelp() => CenterBoard.ShowHelp();

    public void OnClickTradeInfo() => CenterBoard.ShowMod(tradeModID);

    public void OnClickDrawInfo() => RunWithPrizes(() => CenterBoard.ShowPrizes(drawInfoList));

    /// <summary>
    /// Updates the number of prizes that are left. Asks the server only if the last answer is too old.
    /// </summary>
    public void OnClickRefreshCount() => RunWithPrizes(() => { });

    /// <summary>Lets the captain explain the points that the player can trade for a mod.</summary>
    public void OnClickJoePoint() =>
        JoeSpeech.Say($"JOE_TREASURE_SHIP_POINT_MSG_{(isAlreadyTrade ? 2 : Loop.VisualDice.Below(2))}");

    public void OnClickDraw()
    {
        CenterBoard.Close();
        if (isRefresh) // The prizes have changed during a series of draws. Show the player the new ones first.
        {
            ClosePopup();
            ShowRefreshMessage();
        }
        else if (UserData.Instance.Ball < TreasureShipPrices.BallsPerDraw)
        {
            ClosePopup();
            PopupMessage.RESOURCE_BALL(TreasureShipPrices.BallsPerDraw, null, Lang.ERROR_MSG(ErrorCode.TooFewBalls), "",
                true, null)
                .SetButtonType(PopupMessage.ButtonType.Ok);
        }
        else if (!isAsking)
        {
            isAsking = true;
            IgnoreClicks.ON(IgnoreTapsSeconds);
            TreasureShipDraw.Request(WhileAlive<TreasureShipDraw>(Show));
        }
    }

    public void OnClickTrade()
    {
        CenterBoard.Close();
        if (isAsking || tradePoint < TreasureShipPrices.Points) return;
        if (UserData.Instance.BallSuper < TreasureShipPrices.BallSuper)
        {
            PopupMessage.RESOURCE_SUPER_BALL(TreasureShipPrices.BallSuper, null,
                Lang.ERROR_MSG(ErrorCode.TooFewBallSuper), "", true, null)
                .SetButtonType(PopupMessage.ButtonType.Ok);
            return;
        }
        isAsking = true;
        IgnoreClicks.ON(IgnoreTapsSeconds);
        TreasureShipTrade.Request(tradeModID, WhileAlive((TreasureShipTrade reply) =>
        {
            isAsking = false;
            if (!reply.IsSucceed())
            {
                Call();
                return;
            }
            (isAlreadyTrade, tradePoint) = (true, tradePoint - TreasureShipPrices.Points);
            Refresh();
            OPEN(null, OpenKind.JoeTreasureShip, OpenType.NormalOpen, "", ResourceType.mod, reply.r_mod_id, 1, null,
                null);
        }));
    }

    protected override void OnCreate()
    {
        if (Object.GetAbove<Canvas>() == null) Object.Add<Canvas>();
        Object.Add<Popup>().CloseAction = Leave;
    }

    protected override void OnShow()
    {
        isAsking = false;
        isRefresh = false;
        isSeen = false;
        CenterBoard.Object.Active = false;
        Refresh();
        Call();
    }

    protected override void OnFrame()
    {
        var user = UserData.Instance;
        BallSuper.Show(user.Ball, "#,##0");
        Super.Show(user.BallSuper, "#,##0");
        Ashore.Active = !CenterBoard.Object.Active; // The panel has a close button of its own.
        if (!isAsking && Clock.Utc >= askedNext) Call();
        if (tradeModID == 0) return;
        ShowTime(DrawTimeText, netEnds);
        ShowTime(RewardTradeTimeText, dealEnds);
    }

    void ShowTime(Label label, DateTime ends) =>
        label.Text = Lang.Format("JOE_TREASURE_SHIP_REWARD_CHANGE_TIME",
            UIDefine.TIME_STRING(Math.Max(0, (ends - Clock.Utc).TotalSeconds), onlyDay: false));

    /// <summary>Requests the ship's current offers from the server.</summary>
    void Call()
    {
        // The screen is shown without a player, as an exhibit.
        if (UserData.Instance.Nickname is not { Length: > 0 }) return;
        isAsking = true;
        TreasureShipMain.Request(WhileAlive((TreasureShipMain reply) =>
        {
            isAsking = false;
            Show(reply);
            if (reply.IsSucceed()) RequestPrizes(Refresh);
        }));
    }

    internal void Show(TreasureShipMain reply)
    {
        if (!reply.IsSucceed())
        {
            AskLater();
            return;
        }
        if (isSeen) Start(TellChanges(isNewNet: Clock.Utc >= netEnds, isNewDeal: reply.trade_id != tradeModID));
        isSeen = true;
        tradeModID = reply.trade_id;
        tradePoint = reply.trade_point;
        isAlreadyTrade = reply.is_trade;
        netEnds = Clock.Utc.AddSeconds(reply.draw_time);
        dealEnds = Clock.Utc.AddSeconds(reply.trade_time);
        askedNext = netEnds < dealEnds ? netEnds : dealEnds;
        Refresh();
    }

    void AskLater() => askedNext = Clock.Utc.AddMinutes(MinutesUntilRetry);

    /// <summary>Runs an action with the current list of prizes. Loads the list first if it is too old.</summary>
    void RunWithPrizes(Action then)
    {
        if ((Clock.Utc - refreshTime).TotalSeconds > ListAge) RequestPrizes(then);
        else then();
    }

    void RequestPrizes(Action then) => TreasureShipDrawList.Request(WhileAlive((TreasureShipDrawList reply) =>
    {
        if (!reply.IsSucceed())
        {
            AskLater();
            return;
        }
        Show(reply);
        then();
    }));

    internal void Show(TreasureShipDrawList reply)
    {
        (drawInfoList, refreshTime) = (reply.list, Clock.Utc);
        Refresh();
    }

    void Show(TreasureShipDraw reply)
    {
        isAsking = false;
        if (!reply.IsSucceed())
        {
            ClosePopup();
            Call();
            return;
        }
        tradePoint++;
        if (Array.Find(drawInfoList, prize => prize.k == reply.kind && prize.i == reply.r_id) is { } pulled) pulled.c--;
        Refresh();
        var (type, value, count) = reply.kind switch
        {
            "mod" => (ResourceType.mod, reply.r_id, reply.r_c),
            "item" => (ResourceType.item, reply.r_id, reply.r_c),
            "spray" => (ResourceType.spray, reply.r_id, reply.r_c),
            "gold" => (ResourceType.gold, reply.r_c, 1),
            _ => (ResourceType.chip, reply.r_c, 1),
        };
        int left = UserData.Instance.Ball / TreasureShipPrices.BallsPerDraw;
        OPEN(null, OpenKind.JoeTreasureShip, OpenType.NormalOpen, Digits.Text(left), type, value, count, null,
            left > 0 ? OnClickDraw : null);
        if (RemainCount > 0 || !HasList) return;
        isRefresh = true;
        Call();
    }

    /// <summary>
    /// Closes the information panel if the offers have changed. The message about it waits until no prize is being
    /// shown.
    /// </summary>
    IEnumerator<Wait> TellChanges(bool isNewNet, bool isNewDeal)
    {
        if (!isNewNet && !isNewDeal) yield break;
        CenterBoard.Close();
        isRefresh |= isNewNet;
        yield return Wait.Until(static () => !PopupReward.IsOn());
        if (isNewNet && isRefresh) ShowRefreshMessage();
        if (isNewDeal) PopupMessage.MSG(null, "", Lang.MSG("JOE_TREASURE_SHIP_TRADE_REFRESH"), true, null);
    }

    void ShowRefreshMessage()
    {
        isRefresh = false;
        PopupMessage.MSG(null, "", Lang.MSG("JOE_TREASURE_SHIP_DRAW_REFRESH"), true, null);
    }

    void Refresh()
    {
        DrawCountText.Text = HasList
            ? Lang.Format("SHIP_LEFT", RemainCount, drawInfoList.Sum(prize => prize.m_c))
            : "";
        SceneObject[] top = [First, Second, Third];
        for (int i = 0; i < top.Length; i++) TreasureShipPrizeDisplay.Lay(top[i], drawInfoList.ElementAtOrDefault(i));
        var mod = ModScript.GET(tradeModID);
        TradeIcon.Sprite = mod?.GetImage();
        TradeIcon.Grey = isAlreadyTrade;
        RewardTradeNameText.Text = UIColor.OnDark(mod?.GetNameWithColor() ?? "");
        JoePointText.Text = $"{tradePoint}/{TreasureShipPrices.Points}";
        Fill.Amount = Math.Min(1, tradePoint / (float)TreasureShipPrices.Points);
        bool canTrade = !isAlreadyTrade && tradePoint >= TreasureShipPrices.Points;
        RewardTradeButton.Active = canTrade;
        DealPrice.Active = canTrade;
        JoePointButton.Active = !canTrade;
    }

    internal static void ResetStatics() => instance = null;
}
