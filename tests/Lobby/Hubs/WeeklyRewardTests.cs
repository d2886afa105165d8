/*
 * Earns a weekly reward and takes it through the view, on time and too late. BeginWithReward gives
 * the account points in the current week, moves the clock past its end and signs in again, so that
 * the game learns of the reward. The tests then tap through the view and compare what the game
 * shows with the account on the server.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;
using static Fablemarch.Game.WeeklyRewardScript;

namespace Fablemarch.Lobby.Tests;

/// <summary>The view of the weekly and monthly rewards, by clicks.</summary>
public sealed class WeeklyRewardTests : AccountBed
{
    /// <summary>
    /// Looked up again at each use, so it may be read only while the view is open.
    /// </summary>
    static WeeklyRewardView Slate => Loop.Current.Scenes.Get<WeeklyRewardView>()!;

    /// <summary>
    /// Joins the names in the first five rows, where a missing row counts as empty. The tests
    /// compare this text to notice that another ranking is shown.
    /// </summary>
    static string Names =>
        string.Join(' ',
            Enumerable.Range(0, 5).Select(i => Slate.Ranking.rankList.RowOf(i)?.Find("NickName")!.Get<Label>()!.Text));

    async Task BeginWithReward()
    {
        await Begin();
        // Must happen before the clock moves, because the table is chosen by the current time.
        Change(account =>
            account.Points[RankingPeriod.At(Loop.Clock.Utc, isMonth: false).TableOf(WeeklyRewardKind.StagePoints)] =
                1_000_000);
        Loop.Clock.Utc += TimeSpan.FromDays(7);
        Time.Reach(Loop.Clock.Utc);
        DiscardDataAndSignIn();
        EnterView(View.main);
        Until(() => UserData.Instance.weekly_reward_gold > 0, "the available reward", step: 0.1f);
    }

    [Test]
    public async Task Reward_can_not_be_taken_any_more_when_the_next_week_has_ended()
    {
        await BeginWithReward();
        EnterView(View.weekly_reward, WeeklyRewardView.BuildInitData(0, 0, 0));
        Tap("View/Actions/Reward");
        Seconds(0.5f);
        // The popup was opened while the reward was still valid. The assignment moves the clock
        // another week and passes the new time on, so the tap below comes too late.
        Time.Reach(Loop.Clock.Utc += TimeSpan.FromDays(7));
        Tap("RewardReceivePopup/Box/ReceiveButton");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the refusal", step: 0.1f);
        Assert.That((Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, UserData.Instance.weekly_reward, Slate.Reward.Usable),
            Is.EqualTo((Lang.ERROR_MSG(ErrorCode.Over), false, false)));
    }

    [Test]
    public async Task Weekly_reward_can_be_taken_once_and_each_ranking_is_introduced_once()
    {
        await BeginWithReward();
        Assert.That(NotificationBadges.HasBadge("WeeklyReward"));
        UIViewManager.Instance.PushView(View.weekly_reward);
        Until(() => Loop.Scenes.Get<WeeklyRewardView>() != null && Slate.Speech.Active,
            "the first ranking is introduced", step: 0.1f);
        // The points went into the table of the week only, so no monthly reward is expected.
        Assert.That((UserData.Instance.weekly_reward, UserData.Instance.monthly_reward), Is.EqualTo((true, false)));

        int gold = UserData.Instance.Gold, prize = UserData.Instance.weekly_reward_gold;
        Assert.That(prize, Is.EqualTo(GET_LIST(CONTENT_KIND.WORLD)[0].gold), "the first place gets the full reward");
        Seconds(0.5f);
        Tap("RewardView/View/Actions/Reward");
        Seconds(0.5f);
        Tap("RewardReceivePopup/Box/ReceiveButton");
        Until(() => !UserData.Instance.weekly_reward, "the reward is taken", step: 0.1f);
        // Game and server must agree: with 100 gold and a prize of 50 both show 150. The server
        // must also have cleared the prize, so it can't be paid again.
        Assert.That((UserData.Instance.Gold, ReadAccount().Gold, ReadAccount().WeeklyRewards.Weekly),
            Is.EqualTo((gold + prize, gold + prize, (WeeklyRewardProgress.Prize?)null)));
        Seconds(1.5f);

        Ui.Click("Speech");
        Assert.That(Slate.Speech.Active, Is.False);
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        // Serves as the mark of the first ranking: other names mean that the view has switched,
        // the same names that it is back.
        string feet = Names;
        Tap("Kinds/Previous");
        Until(() => Slate.Speech.Active && Names != feet, "the tombstone ranking", step: 0.1f);
        Tap("Kinds/Next");
        Until(() => Names == feet, "the first ranking again", step: 0.1f);
        Assert.That(Slate.Kinds.SelectedContentKindText.Text,
            Is.EqualTo(WeeklyRewardKindPanel.NameOf(CONTENT_KIND.Normal)));
        Tap("Sorts/Monthly");
        Until(() => Names != feet, "the monthly ranking", step: 0.1f);
        Tap("Platform/LineUp");
        Until(() => UIViewManager.Instance.NowView() == View.book && !UIViewManager.Instance.IsChangingView(),
            "the five heroes in the book", step: 0.1f);
        // The book can also open with its comments, so their absence tells which page is shown.
        Assert.That(Loop.Scenes.Get<BookHeroCommentPanel>(), Is.Null, "the page with the records is open");
    }
}
