using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>
/// Opens balls one after another, or <see cref="BallOpen.MANY"/> at once, and shows the rewards. Ends when the player
/// stops it or has no balls left.
/// </summary>
public sealed class BallSeries : Component
{
    const float RollSeconds = 0.6f; // Seconds until the ball has left the table.

    /// <summary>
    /// Seconds until the ball's thread has brought the rewards. A thread that turns gold takes longer
    /// (GoldenPullSeconds).
    /// </summary>
    const float PullSeconds = 1.95f, GoldenPullSeconds = 2.7f;

    BallChoice choice = new();
    PopupReward? rewardPopup;
    ControlLock? waiting;
    bool isRequestingBallOpen, isLeaving;

    /// <summary>Number of visits to the screen. Replies to requests of an earlier visit aren't shown.</summary>
    int visit;

    /// <summary>Whether balls are being opened in a series. Tutorials pause during this time.</summary>
    public static bool IsOn { get; private set; }

    RelayStationView Room => Object.Get<RelayStationView>()!;

    RewardHistory History => Room.RewardHistory;

    bool IsSuper => choice.Kind == BallChoice.BallKind.Super;

    string Left => FormatCount(choice.Held);

    public void Begin(BallChoice chosen)
    {
        if (IsOn || chosen.Kind == BallChoice.BallKind.None) return;
        choice = chosen;
        if (choice.Held == 0) PopupMessage.MSG(null, "", Lang.ERROR_MSG(ErrorCode.TooFewBalls), modal: true, null);
        else if (choice.Way == OpenType.SpeedOpen && choice.Held < BallOpen.MANY)
            PopupMessage.MSG(null, "", Lang.Format("BALL_OPEN_SPEED_TOO_FEW", FormatCount(BallOpen.MANY), Left),
                modal: true, null);
        else if (choice.Way != OpenType.SpeedOpen) Open(1, cards => Start(Unroll(cards)));
        else
            PopupMessage.QUESTION(null, "", Lang.Format("BALL_OPEN_SPEED_QUESTION", FormatCount(BallOpen.MANY)), "",
                modal: true, () => Open(BallOpen.MANY, cards => Start(Unroll(cards))), null);
    }

    protected override void OnHide()
    {
        visit++;
        if (IsOn) ClosePopup();
        IsOn = isRequestingBallOpen = isLeaving = false;
        Unlock();
        GoOn();
    }

    /// <summary>Continues a paused tutorial after the player has seen the rewards.</summary>
    static void GoOn()
    {
        if (GameMaster.Instance.isLoadingComplete && TutorialManager.Instance.isPause)
            TutorialManager.Instance.goTutorialNext();
    }

    static string FormatCount(int count) => count.ToString("#,##0", Lang.Notation);

    /// <summary>
    /// Rewards of a single ball, in random order. Empty if several balls were opened at once, because then only their
    /// number is shown.
    /// </summary>
    static List<PopupRewardItem.Reward> Cards(BallOpen reply)
    {
        if (reply.count > 1) return [];
        var cards = new List<PopupRewardItem.Reward>();
        AddEach(ResourceType.gold, reply.r_gold);
        AddEach(ResourceType.chip, reply.r_chip);
        AddEach(ResourceType.mod, Pieces(reply.r_mod));
        AddEach(ResourceType.spray, Pieces(reply.r_spray));
        AddEach(ResourceType.item, Pieces(reply.r_item));
        AddEach(ResourceType.skin, reply.r_skin);
        AddEach(ResourceType.hero, reply.r_hero);
        foreach (var grown in reply.r_hero_upgrade)
            cards.Add(PopupRewardItem.GET_REWARD(ResourceType.hero_upgrade, grown.id, 1, grown));
        Mathfx.Shuffle(cards);
        return cards;

        void AddEach(ResourceType type, IEnumerable<int> values) =>
            cards.AddRange(values.Select(value => PopupRewardItem.GET_REWARD(type, value, 1)));
        static IEnumerable<int> Pieces(BallOpen.OpenResult[] entries) =>
            entries.SelectMany(entry => Enumerable.Repeat(entry.id, entry.count));
    }

    void Open(int count, Action<List<PopupRewardItem.Reward>> opened)
    {
        if (IsOn) return;
        IsOn = true;
        History.reset();
        IgnoreClicks.ON(RollSeconds + GoldenPullSeconds);
        RequestBalls(count, opened);
    }

    void RequestBalls(int count, Action<List<PopupRewardItem.Reward>> opened)
    {
        int asked = visit;
        isRequestingBallOpen = true;
        BallOpen.Request((int)choice.Kind, count, WhileAlive((BallOpen reply) =>
        {
            var cards = reply.IsSucceed() ? Cards(reply) : [];
            if (cards.Count > 0 && !isLeaving) RevealQueue.Add(IsSuper ? OpenKind.ball_super : OpenKind.ball, cards);
            // Only their number is shown now. The summary is followed by each new hero.
            if (reply.IsSucceed() && reply.count > 1)
                foreach (int hero in reply.r_hero)
                    RevealQueue.Add(OpenKind.ball, [PopupRewardItem.GET_REWARD(ResourceType.hero, hero, 1)]);
            if (asked != visit) return; // RevealQueue shows these rewards later.
            isRequestingBallOpen = false;
            if (reply.IsSucceed()) History.AddResource(reply.addOpenResultData, reply.count);
            if (reply.IsSucceed() && !isLeaving) opened(cards);
            else End();
        }));
    }

    /// <summary>Shows how the first ball is opened, then its rewards.</summary>
    IEnumerator<Wait> Unroll(List<PopupRewardItem.Reward> cards)
    {
        bool isSpecial = cards.Exists(card => PopupRewardItem.isSpecialDirectionCheck(card.type, card.value));
        float pullSeconds = isSpecial ? GoldenPullSeconds : PullSeconds;
        IgnoreClicks.ON(RollSeconds + pullSeconds);
        TopPanel.SetHidden(true);
        Room.BallContainer.Play("Open");
        Room.FadeOut();
        yield return Wait.Seconds(RollSeconds);
        Room.Clear(true);
        Room.BallDirectingGroup.Show(IsSuper, isSpecial);
        yield return Wait.Seconds(pullSeconds);
        if (choice.Way == OpenType.SpeedOpen) RevealMany();
        else ShowCards(cards);
    }

    void ShowCards(List<PopupRewardItem.Reward> cards)
    {
        bool isSeries = choice.Count > 1, isStopped = rewardPopup != null && rewardPopup.Way != OpenType.AutoOpen;
        string text = isSeries && !isStopped ? $"{FormatCount(History.addCount)}/{FormatCount(choice.Count)}" : Left;
        if (rewardPopup != null && isSeries && History.addCount == choice.Count) rewardPopup.AutoStop();
        rewardPopup = OPEN(null, IsSuper ? OpenKind.ball_super : OpenKind.ball,
            isSeries ? OpenType.AutoOpen : OpenType.NormalOpen, text, cards, Leave, choice.Held > 0 ? ReOpen : null);
        if (rewardPopup != null) return;
        PopupMessage.MSG_WARNING(null, Lang.MSG("REWARD_ERROR"), true, null);
        End();
    }

    void RevealMany() => OPEN_SPEED(null, OpenKind.ball, Left, Leave, choice.Held < BallOpen.MANY ? null : ReOpenSpeed);

    void ReOpen() => OpenNext(1, ShowCards);

    void ReOpenSpeed() => OpenNext(BallOpen.MANY, _ => RevealMany());

    void OpenNext(int count, Action<List<PopupRewardItem.Reward>> opened)
    {
        if (isRequestingBallOpen) return;
        if (choice.Held < count) End();
        else RequestBalls(count, opened);
    }

    /// <summary>
    /// Ends the series when the player leaves the rewards. The room is in its place again before they have faded.
    /// </summary>
    void Leave()
    {
        isLeaving = true;
        if (!isRequestingBallOpen)
        {
            End();
            return;
        }
        // The reply ends the series, so that the summary contains this ball, too. Until then, the player can open
        // nothing from the top bar: the summary would appear behind it.
        waiting = ControlLock.Begin();
        Room.TidyUp();
    }

    void End()
    {
        if (!IsOn) return;
        bool hasSeenRewards = isLeaving;
        IsOn = isLeaving = false;
        rewardPopup = null;
        ClosePopup();
        IgnoreClicks.ON(0);
        Unlock();
        Room.resetView();
        // Otherwise the player reads a message or the summary first.
        if (hasSeenRewards && !History.Object.Active) RevealQueue.ShowNext();
        GoOn();
    }

    void Unlock()
    {
        if (waiting != null) waiting.End();
        waiting = null;
    }

    internal static void ResetStatics() => IsOn = false;
}
