/*
 * Opens the school at lesson 21, takes the lesson through its list row and checks pay and order.
 * The gold is compared with a balance noted beforehand, once on the spot and once after signing in
 * anew, so a lost or repeated payment shows up.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Lantern School before a true server.</summary>
public sealed class SchoolTests : KeptBed
{
    [Test]
    public async Task A_lesson_is_paid_and_its_sheet_moves_behind_the_others()
    {
        await Begin();
        GameMaster.Instance.SceneToUIFlow("click_school", ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, 21));
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && UIViewManager.Instance.NowView() == View.click_school && !UIViewManager.Instance.IsChangingView(), "the school", step: 0.1f);
        CloseGreetings();
        int gold = UserData.Instance.Gold;
        // Looks up row 0 afresh at each call, since another lesson stands there after the payment.
        string First() => Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(0)!.Get<Label>("studyTitle/Label")!.Text;
        Assert.That(First(), Is.EqualTo(ClickSchoolScript.CLICK_SCHOOL_ID[21].name), "the one that was asked for");
        Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(0)!.GetBelow<ClickSchoolListData>()!.studyButton.Tap();
        Until(() => UserRecord.Instance.IsAlreadyRewardSchool(21), "it is paid");
        Seconds(1);
        // Lesson 20 now leads the list, where 21 stood before it was paid.
        Assert.That((UserData.Instance.Gold - gold, First()), Is.EqualTo((ClickSchoolScript.CLICK_SCHOOL_ID[21].rewardGold, ClickSchoolScript.CLICK_SCHOOL_ID[20].name)));
        SignInAnew();
        Assert.That((UserRecord.Instance.IsAlreadyRewardSchool(21), UserData.Instance.Gold - gold), Is.EqualTo((true, ClickSchoolScript.CLICK_SCHOOL_ID[21].rewardGold)));
    }
}
