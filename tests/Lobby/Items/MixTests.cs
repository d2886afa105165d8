/*
 * Tests mixing through the popup, where four slots are filled and a button is held down, and
 * through a direct request for heroes. Most tests set up an account, open the popup with Open,
 * fill slots from the source list and start the mix with Hold. They then compare the slots, the
 * owned things and the counters, and some sign in again to see whether the server holds the same.
 * The last two tests cover the filter and locks of the popup and the source texts of items.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>Mixing four mods, items or heroes into a new one, on a real server.</summary>
public sealed class MixTests : InventoryBed
{
    [SetUp]
    public async Task Register() => await Begin();

    [Test]
    public void Four_things_are_mixed_after_a_long_press_and_stay_after_a_refusal()
    {
        var mods = ModScript.GET_LIST().Where(mod => mod.Rank == UIDefine.RANK.SUPER).Take(2).ToList();
        // Three of one mod and two of the other: neither fills the four slots alone, and one mod
        // must be left over after the mix.
        ChangeAndSignIn($"'$.Mods', json('{{\"{mods[0].ID}\":3,\"{mods[1].ID}\":2}}'), '$.Gold', 20000");
        var popup = Open();
        var cloth = popup.MixManager;
        Ui.Click(cloth.SourceScroll.RowOf(0)!.Part("AddAll"));
        Hold(2.1f);
        // Three slots are filled, so the long press must not start anything.
        Assert.That((cloth.IsBusy, cloth.ModCount.DisplayedText), Is.EqualTo((false, "3 / 4")), "one slot is empty");
        Ui.Click(cloth.SourceScroll.RowOf(1)!.Part("Add"));
        // Lowers the gold without a new sign-in, so the popup still lets the mix start and the
        // refusal comes as a reply.
        Change("'$.Gold', 100");
        Hold(2.1f);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the refusal");
        Tap("Answers/Ok");
        // The tuple is evaluated from left to right, so GetModCount has set left before it is read
        // as the last element. All three mods are still owned and the slots stay full, so the same
        // mix can be tried again.
        Assert.That(
            (cloth.IsBusy, cloth.ModCount.DisplayedText, UserData.Instance.GetModCount(mods[0].ID, out int left), left),
            Is.EqualTo((false, "4 / 4", true, 3)), "refused");
        Change("'$.Gold', 20000");
        Hold(2.1f);
        // The first press of Back comes while the mix is under way and must not keep the result
        // from appearing; the second one skips to its end.
        Ui.Press(Key.Back);
        Until(() => popup.ResultPanel.Object.Active, "the result of the mix");
        Ui.Press(Key.Back);
        Seconds(0.1f);
        Assert.That(Ui.Reaches("ResultOK"), "Escape shows the result at once");
        Tap("ResultOK");
        // Sorted by key, since the order in which a dictionary lists its pairs may differ after
        // the next sign-in.
        var owned = UserData.Instance.GetAllMods().OrderBy(pair => pair.Key).ToList();
        // Of five mods four are used up and one is gained, which leaves 2. The price takes all of
        // the 20000 gold.
        Assert.That(
            (owned.Sum(pair => pair.Value), UserData.Instance.Gold, UserRecord.Instance.ModCombineCount,
                cloth.ModCount.DisplayedText), Is.EqualTo((2, 0, 1, "0 / 4")));
        DiscardDataAndSignIn();
        Assert.That((UserData.Instance.GetAllMods().OrderBy(pair => pair.Key), UserRecord.Instance.ModCombineCount),
            Is.EqualTo((owned, 1)));
    }

    [Test]
    public void Result_of_a_mix_arrives_although_the_popup_was_closed()
    {
        var mod = ModScript.GET_LIST().First(one => one.Rank == UIDefine.RANK.SUPER);
        ChangeAndSignIn($"'$.Mods', json('{{\"{mod.ID}\":4}}'), '$.Gold', 20000");
        var popup = Open();
        Ui.Click(popup.MixManager.SourceScroll.RowOf(0)!.Part("AddAll"));
        // The popup closes right after the button is released, before the half second that Hold
        // lets pass, so the reply finds it closed.
        Hold(2.01f, then: popup.GoBack);
        Until(() => UserRecord.Instance.ModCombineCount == 1, "the response");
        Seconds(2);
        // Four mods became one, and the late reply has not opened the popup again.
        Assert.That((UserData.Instance.GetAllMods().Values.Sum(), popup.Object.Active), Is.EqualTo((1, false)));
        ToChipMixPopup.SHOW(Fablemarch.Rules.ToChipYield.Kind.Mod);
        Tap("DivisionButton1");
        // Checked on the popup found before it was closed: once reopened, it must show no old
        // result, no running mix and empty slots.
        Assert.That((popup.ResultPanel.Object.Active, popup.MixManager.IsBusy, popup.MixManager.ModCount.DisplayedText),
            Is.EqualTo((false, false, "0 / 4")));
    }

    [Test]
    public void Game_and_server_remove_mixed_heroes_equally()
    {
        var content = Fablemarch.Server.GameContent.Find();
        int[] four = [];
        Change(account =>
        {
            account.Gold = 50_000;
            // Takes heroes that are not special and that the account does not own yet, so their
            // ranks and mods are just those set here.
            four = [.. content.Heroes.Where(pair =>
                !pair.Value.IsSpecial && !account.Heroes.Exists(hero => hero.id == pair.Key)).Select(pair => pair.Key)
                .Take(4)];
            foreach (int id in four) (account.AddHero(id, content).r, account.GetHero(id).m0) = (12, 13);
            var lineup = account.Lineups[(int)LineupManager.KIND.WORLD];
            // Puts the four into the current line-up next to the account's first hero, so the mix
            // has to clear their places as well as the heroes themselves.
            lineup.line_up[lineup.pos % lineup.line_up.Length] = $"{string.Join(',', four)},{account.Heroes[0].id}";
        });
        DiscardDataAndSignIn();
        // Writes down each hero's ownership, rank, item and mods and the first three world
        // line-ups as one text, so that a single comparison finds any difference between the
        // game's state and the server's.
        string Remembered() => string.Join('\n',
            HeroData.HEROES_LIST.Select(hero =>
                $"{hero.ID} {hero.IsOwn} {hero.Rank} {hero.Item?.ID} {string.Join(',', hero.ModID)}"))
            + string.Join('\n',
                Enumerable.Range(0, 3)
                    .Select(slot =>
                        string.Join(',',
                            LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD, slot)!.line_up)));
        HeroMix.Request(string.Join(',', four), null);
        Until(() => UserRecord.Instance.HeroCombineCount == 1, "the mixed hero");
        // The mix removes all four but may give one of them back as its result, so one owned hero
        // is allowed.
        Assert.That(four.Count(id => HeroData.GET(id)!.IsOwn), Is.LessThan(2));
        string now = Remembered();
        DiscardDataAndSignIn();
        Assert.That(Remembered(), Is.EqualTo(now));
    }

    /// <summary>
    /// Needs a signed-in account, as it enters the main view first. The tap on the division button
    /// leads to the part with the slots.
    /// </summary>
    ToChipMixPopup Open()
    {
        EnterMainView();
        ToChipMixPopup.SHOW(Fablemarch.Rules.ToChipYield.Kind.Mod);
        Seconds(0.5f);
        Tap("DivisionButton1");
        return Loop.Scenes.Get<ToChipMixPopup>()!;
    }

    /// <summary>
    /// Holds the mix button, runs the optional action with no pause after the release, and only
    /// then lets half a second pass. Tests pass slightly more than two seconds to start a mix.
    /// </summary>
    void Hold(float seconds, Action? then = null)
    {
        Hold("CombinationAnimator/Hold", seconds);
        then?.Invoke();
        Seconds(0.5f);
    }

    [Test]
    public void Mix_popup_opens_without_anything_to_convert_keeps_its_filter_and_hides_locked_items()
    {
        var fine = ItemScript.GET_LIST().Where(item => item is { Rank: UIDefine.RANK.LEGENDARY, Grade: 3 }).Take(2)
            .Select(item => item.ID).ToArray();
        ChangeAndSignIn(
            $"'$.Mods', json('{{}}'), '$.Sprays', json('{{}}'), '$.Items', json('{{\"{fine[0]}\":4,\"{fine[1]}\":4}}'), '$.Gold', 90000");
        // Both items have the four pieces a mix needs, so only the lock can explain why a single
        // row is offered.
        RecordManager.Instance.SetLock(RecordManager.Kind.Item, fine[0], true);
        EnterMainView();
        Tap("Items");
        WaitForView(View.item);
        Tap("ToChips");
        var cloth = Loop.Scenes.Get<ToChipMixPopup>()!.MixManager;
        Assert.That((cloth.Object.ActiveInScene, cloth.SourceScroll.RowOf(0) != null, cloth.SourceScroll.RowOf(1)),
            Is.EqualTo((true, true, (SceneObject?)null)), "a locked item isn't offered");
        Ui.Click(cloth, "OnClickSuperButton");
        // Is.Not.True accepts both a missing row, where the value is null, and a hidden one.
        Assert.That(cloth.SourceScroll.RowOf(0)?.ActiveInScene, Is.Not.True, "the filter hides all mods");
        // Goes to the neighbouring page and back, after which the filter must still apply.
        Ui.Click(cloth, "OnClickRightButton");
        Ui.Click(cloth, "OnClickLeftButton");
        Assert.That(cloth.SourceScroll.RowOf(0)?.ActiveInScene, Is.Not.True, "the filter is kept");
    }

    [Test]
    public void Every_item_has_a_source() =>
        Assert.That(
            ItemScript.GET_LIST()
                .Where(item => item.Drop!.GetObtainPath(horizontal: true).Contains(Lang.MSG("DROP_INFO_NONE")))
                .Select(item => item.ID), Is.Empty);
}
