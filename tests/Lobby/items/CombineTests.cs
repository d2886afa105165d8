/*
 * Tests the combining of four mods on the cloth, with a hold that is too early, one that is
 * refused and one that succeeds. Register runs before the test, and the goods are given before the
 * square is entered. Hold presses the middle of the hold area for a given time, which is how a
 * combination is asked for.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The night cloth on which four things become one, before a true server.</summary>
public sealed class CombineTests : KeptBed
{
    [SetUp]
    public async Task Register() => await Begin();

    [Test]
    public void Four_things_that_are_held_long_enough_become_one_and_a_refusal_leaves_them_there()
    {
        var mods = ModScript.GET_LIST().Where(mod => mod.Rank == UIDefine.RANK.SUPER).Take(2).ToList();
        // Three of one mod and two of another, five in all: neither alone fills the four places,
        // and one is left over.
        Give($"'$.Mods', json('{{\"{mods[0].ID}\":3,\"{mods[1].ID}\":2}}'), '$.Gold', 20000");
        GameMaster.Instance.SceneToUIFlow("main");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsChangingView(), "the square", step: 0.1f);
        CloseGreetings();
        ToChipMixPopup.SHOW(Fablemarch.Rules.Unravelling.Kind.Mod);
        Seconds(0.5f);
        Tap("DivisionButton1");
        var cloth = Loop.Scenes.Get<MixManager>()!;
        cloth.SourceScroll.RowOf(0)!.Get<Button>("AddAll")!.Tap();
        Hold(2.1f);
        Assert.That((cloth.IsBusy, cloth.ModCount.Shows), Is.EqualTo((false, "3 / 4")), "one place is empty");
        cloth.SourceScroll.RowOf(1)!.Get<Button>("Add")!.Tap();
        // Gold falls below the price while the four things already lie on the cloth.
        Change("'$.Gold', 100");
        Hold(2.1f);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the refusal");
        Tap("Answers/Ok");
        // Tuple parts are evaluated from left to right, so left is filled by GetModCount before it
        // is read. Three are still owned, as the refusal took none.
        Assert.That((cloth.IsBusy, cloth.ModCount.Shows, UserData.Instance.GetModCount(mods[0].ID, out int left), left), Is.EqualTo((false, "4 / 4", true, 3)), "refused");
        Change("'$.Gold', 20000");
        Hold(2.1f);
        var popup = Loop.Scenes.Get<ToChipMixPopup>()!;
        Until(() => popup.ResultPanel.Object.Active, "the knot opens");
        Tap("ResultOK");
        var owned = UserData.Instance.GetAllMods().OrderBy(one => one.Key).ToList();
        // Five mods less four, plus the new one, make 2, and the price has used up the whole
        // 20000.
        Assert.That((owned.Sum(one => one.Value), UserData.Instance.Gold, UserRecord.Instance.ModCombineCount, cloth.ModCount.Shows), Is.EqualTo((2, 0, 1, "0 / 4")));
        SignInAnew();
        Assert.That((UserData.Instance.GetAllMods().OrderBy(one => one.Key), UserRecord.Instance.ModCombineCount), Is.EqualTo((owned, 1)));
    }

    void Hold(float seconds)
    {
        var at = Loop.Scenes.Find("CombinationAnimator/Hold")!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(at);
        Seconds(seconds);
        Ui.Pointer.Up(at);
        Seconds(0.5f);
    }
}
