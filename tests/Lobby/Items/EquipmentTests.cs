/*
 * Tests the shelves of items and mods, the panel that gives a thing to a hero, and the popup that
 * turns things into chips or combines them. A test first writes the inventory it needs into the
 * account as pairs of JSON path and value and signs in again, so that the client loads it; then it
 * taps its way through the views. Results are read from the client's static data, and some tests
 * repeat the check after DiscardDataAndSignIn to show that the server kept them. Touch and Pin
 * hold the steps for selecting and equipping that the tests share.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The equipment views on a real server, opened from the main view and from a hero.</summary>
public sealed class EquipmentTests : InventoryBed
{
    /// <summary>
    /// Must be held down to start a conversion: 2.1 seconds are enough, 1.5 are not.
    /// </summary>
    const string Knot = "ExcuteManager/Hold";

    const int Sharper = 1101, NotFound = 1001;

    /// <summary>The hero brings a sword that only he can use, and can use public ones, too.</summary>
    const int hero = 2, Balmung = 1012;

    /// <summary>
    /// Looks the hero up at each call, so that a check after a new sign-in doesn't read an object
    /// from before it.
    /// </summary>
    static HeroData Shown(int id) => HeroData.GET(id)!;

    /// <summary>
    /// NUnit awaits this before each test, so the tests themselves can be synchronous and start
    /// with a registered account.
    /// </summary>
    [SetUp]
    public Task Register() => Begin();

    [Test]
    public void Item_view_leads_to_a_hero_who_can_equip_the_item_and_then_mods()
    {
        ChangeAndSignIn(
            $"'$.Heroes[0].id', {hero}, '$.Heroes[0].i', {Balmung}, '$.Heroes[0].t', 20, '$.Heroes[0].m1', 2, '$.Items', json('{{\"{Sharper}\":1}}'), '$.Mods', json('{{\"13\":2,\"101\":1,\"102\":1}}'), '$.Gold', 500000, '$.Chip', 500");
        EnterMainView();
        Tap("Items");
        WaitForView(View.item);
        var items = Lobby.GetUIView(View.item)!.Object.Get<ItemView>()!;
        Touch(items, Sharper);
        string quote = items.ItemDetail.Desc.Text;
        // A further tap on a selected item can lock it, so the text is compared after each tap and
        // not just once at the end.
        for (int i = 0; i < 6; i++)
        {
            Touch(items, Sharper);
            Assert.That(items.ItemDetail.Desc.Text, Is.EqualTo(quote),
                "the words under an item stay while it is selected");
        }
        Tap("HeroButton");
        // Own heroes come first in this list, so the position of the hero is the number of owned
        // ones with a lower ID. If heroes 1, 2 and 5 were linked and 1 and 2 owned, the count
        // would be 1, and Children[1] would be hero 2.
        Ui.Click(
            items.ItemDetail.HeroListGroup.Object.Children[ItemKindScript.GET(1)!.LinkedHeroes.Count(one =>
                one < hero && Shown(one).IsOwn)]);
        WaitForView(View.hero);
        var screen = Lobby.GetUIView(View.hero)!.Object.Get<HeroBookView>()!;
        Assert.That(screen.LastUpdateHeroData, Is.EqualTo(Shown(hero)));
        Seconds(0.3f);
        Tap("ItemSlot");
        WaitForView(View.item);
        Touch(items, Sharper);
        Tap("EquipPanel/Tabs/PathButton");
        // Read before the next tap, because the other tab replaces what the panel shows.
        string source = items.EquipPanel.EquipStatus.Text;
        Tap("EquipPanel/Tabs/HeroButton");
        var faces = new List<HeroFace>();
        items.EquipPanel.HeroListGroup.Object.CollectBelow(faces);
        Assert.That((source.Contains(Lang.MSG("OBTAIN_PATH")), faces.Count),
            Is.EqualTo((true, ItemKindScript.GET(1)!.LinkedHeroes.Length)));
        // The item is already selected here, so this tap asks whether to equip it, without the
        // equip button.
        Touch(items, Sharper);
        Tap("Answers/Yes");
        // The only copy has moved from the inventory to the hero, which is why GetItemCount must
        // return false while the hero has the item.
        WaitForView(View.hero);
        Assert.That((Shown(hero).Item!.ID, UserData.Instance.GetItemCount(Sharper, out _), screen.LastUpdateHeroData),
            Is.EqualTo((Sharper, false, Shown(hero))));

        Tap("ModSlot0");
        WaitForView(View.mod);
        var mods = Lobby.GetUIView(View.mod)!.Object.Get<ModView>()!;
        Tap($"Giving/Middle/Tabs/Tab{2 + (int)ModScript.GET(13)!.GetDivision()}");
        Pin(mods, 13);
        // Slot 1 holds mod 2 from the start, so the selection moves from slot 0 past it to slot 2.
        Assert.That((Shown(hero).ModID[0], mods.EquipPanel.EquipIndex), Is.EqualTo((13, 2)),
            "the next free slot is selected");
        Tap("Giving/Middle/Tabs/Tab1");
        Pin(mods, 101);
        // Unlike the sword, whose count is false once its only copy is worn, a super mod still
        // counts as owned while a hero wears it.
        Assert.That((Shown(hero).ModID[2], UserData.Instance.GetModCount(101, out _)), Is.EqualTo((101, true)),
            "the last copy of a super mod stays in the list");
        Tap("ModSlots/ModSlot1");
        Touch(mods, 102);
        Touch(mods, 102);
        Tap("Answers/Ok"); // Below tech level 70 a hero can wear only one super mod.
        // Selecting the slot that holds 101 turns the refused addition into an exchange, so the
        // hero still has one super mod afterwards.
        Tap("ModSlots/ModSlot2");
        // One tap is enough, since 102 is still selected from the refused attempt.
        Touch(mods, 102);
        Tap("Answers/Yes");
        Until(() => Shown(hero).ModID[2] == 102, "one super mod replaces another");

        // Taken after all payments, so the test needs no prices: whatever the client has now must
        // come back from the server after the new sign-in.
        var worn = Shown(hero).ModID;
        var gold = UserData.Instance.Gold;
        var chip = UserData.Instance.Chip;
        Assert.That(worn, Is.EqualTo(new[] { 13, 2, 102, 0, 0 }));
        DiscardDataAndSignIn();
        Assert.That((Shown(hero).Item!.ID, UserData.Instance.Gold, UserData.Instance.Chip),
            Is.EqualTo((Sharper, gold, chip)));
        Assert.That(Shown(hero).ModID, Is.EqualTo(worn));
    }

    [Test]
    public void Shelf_leads_to_a_hero_who_can_use_the_selected_thing_and_back([Values("Items", "Mods")] string shelf)
    {
        int thing = shelf == "Items" ? Sharper : ModScript.GET_DIVISIONS(0, sort: true)[0];
        ChangeAndSignIn($"'$.{shelf}', json('{{\"{thing}\":1}}')");
        EnterMainView();
        Tap(shelf);
        var view = shelf == "Items" ? View.item : View.mod;
        WaitForView(view);
        Tap("Shelf/Right/ToHero");
        Tap("EquipPanel/EquipButton");
        Tap("Answers/Yes");
        // Accepts any owned hero, because the shelf chooses whom to propose and the test doesn't
        // depend on that choice.
        Until(() =>
            HeroData.HEROES_LIST.Any(hero => hero.IsOwn && (hero.Item?.ID == thing || hero.ModID.Contains(thing))),
            "a hero has it");
        Seconds(0.5f);
        Assert.That(Ui.Reaches("Shelf/Left"), Is.False, "the player sees the hero with it");
        // A single step back has to lead from the hero to the shelf.
        Lobby.PopView();
        Until(() => Ui.Reaches("Shelf/Left"), "the shelf");
    }

    [Test]
    public void Shelf_is_as_the_player_left_it_when_he_returns_from_a_hero([Values("Items", "Mods")] string shelf)
    {
        int division = shelf == "Items" ? ItemScript.GET(Sharper)!.GetDivision() : 3;
        var ids = shelf == "Items"
            ? ItemScript.GET_DIVISIONS(division, sort: true)
            : ModScript.GET_DIVISIONS((BuffScript.DIVISION)division, sort: true);
        // The first two braces of the three are a literal one and the third opens the expression,
        // so IDs 7 and 8 would give {"7":2,"8":2}.
        ChangeAndSignIn($"'$.{shelf}', json('{{{string.Join(',', ids.Select(id => $"\"{id}\":2"))}}}')");
        EnterMainView();
        Tap(shelf);
        var view = shelf == "Items" ? View.item : View.mod;
        WaitForView(view);
        var screen = Lobby.GetUIView(view)!.Object.Get<EquipmentView>()!;
        var panel = screen.Shelf;
        // Tabs of mods start one place later than those of items: division 3 is Tab5 for mods but
        // would be Tab4 for items.
        Tap($"Left/Tabs/Tab{(shelf == "Items" ? 1 : 2) + division}");
        // The last row is far from where a fresh list starts, so a shelf that forgot its position
        // or selection would look different later. It has to be scrolled into view before RowOf
        // can return it.
        panel.View.ScrollTo(ids.Count - 1);
        Seconds(0.5f);
        Ui.Click(panel.View.RowOf(ids.Count - 1)!.Part("Thing"));
        Seconds(0.5f);
        string before = Seen();
        Tap("Shelf/Right/ToHero");
        // The shelf and the hero's equipment are two panels of one view, and Shown tells which of
        // them is open, so waiting for a change of view wouldn't help here.
        Until(() => screen.Shown == screen.Giving, "the hero's equipment", realSeconds: 5);
        Seconds(0.5f);
        Tap("BackButton");
        Until(() => screen.Shown == panel, "the shelf", realSeconds: 5);
        Seconds(0.5f);
        Assert.That(Seen(), Is.EqualTo(before));

        // Joins the text and the screen position of the labels around the shelf into one string,
        // so one comparison covers the selected thing, its details and the scroll position.
        string Seen()
        {
            var labels = new List<Label>();
            panel.Object.Parent!.CollectBelow(labels);
            return string.Join('\n',
                labels.Select(one => $"{one.Object.Parent!.Name}: {one.DisplayedText} at {one.Rect.ScreenBox()}"));
        }
    }

    [TestCase(UIDefine.RANK.LEGENDARY)]
    [TestCase(UIDefine.RANK.SUPER)]
    public void Item_too_rare_to_be_taken_apart_is_offered_for_combining(UIDefine.RANK rank)
    {
        var rare = ItemScript.GET_LIST().Last(item => item.Rank == rank);
        // Sharper could be converted, so the popup has something to offer on its first page as
        // well. It must open at combining because of the selected item, not for lack of anything
        // else.
        ChangeAndSignIn($"'$.Items', json('{{\"{rare.ID}\":1,\"{Sharper}\":1}}')");
        EnterMainView();
        Tap("Items");
        WaitForView(View.item);
        Tap($"Left/Tabs/Tab{1 + rare.GetDivision()}");
        Touch(Lobby.GetUIView(View.item)!.Object.Get<ItemView>()!, rare.ID);
        Tap("Shelf/Right/ToChips");
        var popup = Loop.Scenes.Get<ToChipMixPopup>()!;
        Assert.That((popup.ToChipManager.Object.Active, popup.MixManager.Object.Active), Is.EqualTo((false, true)));
        Assert.That((popup.MixManager.SourceScroll.RowOf(0)!.Part<Label>("nameText/Label").Text,
            popup.MixManager.Loops.Children[0].Part("Piece").Active),
            Is.EqualTo((UIColor.OnDark(rare.GetNameWithGrade()), true)));
    }

    /// <summary>
    /// NUnit combines both parameters, which gives four runs: each shelf with and without a gain
    /// for the heroes.
    /// </summary>
    [Test]
    public void Buttons_that_give_a_thing_to_a_hero_are_highlighted_only_if_he_loses_nothing_better(
        [Values("Items", "Mods")] string shelf, [Values] bool isBetter)
    {
        const int LegendaryItem = 2011, LegendaryMod = 53;
        Change(account =>
        {
            // Fills both shelves, so the same account serves either value of the parameter.
            account.Items[Sharper] = account.Mods[ModScript.GET_DIVISIONS(0, sort: true)[0]] = 1;
            // The filter passes all heroes or none. With isBetter they keep what they have;
            // otherwise each gets a legendary item and mod, and the thing on the shelf would be a
            // loss to him.
            foreach (var hero in account.Heroes.Where(_ => !isBetter))
                (hero.i, hero.m0) = (LegendaryItem, LegendaryMod);
        });
        DiscardDataAndSignIn();
        EnterMainView();
        Tap(shelf);
        var view = shelf == "Items" ? View.item : View.mod;
        WaitForView(view);
        // The highlight is recognized by the name of the button's sprite.
        string expected = isBetter ? "button/primary" : "button/plain";
        Assert.That(LookOf("Shelf/Right/ToHero"), Is.EqualTo(expected));
        Tap("Shelf/Right/ToHero");
        Until(() => Ui.Reaches("EquipPanel/EquipButton"), "the hero's equipment");
        Assert.That(LookOf("Giving/Right/EquipPanel/EquipButton"), Is.EqualTo(expected));

        string LookOf(string button) => Lobby.GetUIView(view)!.Object.Part(button).Get<Image>()!.Sprite!.Name;
    }

    [Test]
    public void Another_tab_opens_when_the_last_mod_of_this_one_is_pinned()
    {
        ChangeAndSignIn($"'$.Heroes[0].id', {hero}, '$.Mods', json('{{\"13\":1,\"2\":5}}'), '$.Gold', 500000");
        // The mark puts mod 13 alone into the tab for new things. Its only copy leaves the list
        // when it is pinned, so the tab becomes empty and the view has to move on to the one with
        // mod 2.
        RecordManager.Instance.SetCheckNewItem(RecordManager.Kind.Mod, 13);
        EnterMainView();
        UIViewManager.Instance.PushView(View.mod, ModView.BuildInitData(hero, 0));
        WaitForView(View.mod);
        var mods = Lobby.GetUIView(View.mod)!.Object.Get<ModView>()!;
        Assert.That(mods.Shown.Things, Is.EqualTo([13]), "the tab for new things");
        Pin(mods, 13);
        Assert.That(mods.Shown.Things, Is.EqualTo([2]));
    }

    [Test]
    public void Shelf_opens_at_a_tab_that_contains_something()
    {
        ChangeAndSignIn("'$.Mods', json('{\"13\":1,\"2\":5}')");
        // Only 13 and 2 are owned, so a shelf that trusted the mark alone would open an empty tab.
        RecordManager.Instance.SetCheckNewItem(RecordManager.Kind.Mod, 1); // Was taken apart before he looked at it.
        EnterMainView();
        Tap("Mods");
        WaitForView(View.mod);
        // This object is kept and read again on later visits, so the test relies on the view
        // reusing its shelf.
        var shelf = Lobby.GetUIView(View.mod)!.Object.Get<ModView>()!.Shown;
        Assert.That(shelf.Things, Is.Not.Empty);

        RecordManager.Instance.SetCheckNewItem(RecordManager.Kind.Mod, 13);
        Lobby.GoMain();
        WaitForView(View.main);
        Tap("Mods");
        WaitForView(View.mod);
        Assert.That(shelf.Things, Is.EqualTo([13]), "the tab for new things");
        Assert.That(RecordManager.Instance.IsNewItem(RecordManager.Kind.Mod, 13), "its mark is still visible");
        // Leaving the view is what clears the mark; while the shelf was open it had to stay.
        Lobby.GoMain();
        WaitForView(View.main);
        Assert.That(NotificationBadges.HasBadge("Mods"), Is.False, "the player has read about the only new mod");
        RecordManager.Instance.SetCheckNewItem(RecordManager.Kind.Mod, 13);
        Tap("Mods");
        WaitForView(View.mod);
        Assert.That(shelf.Things, Is.EqualTo([13]), "it is new again");
        // Converting the only new mod empties the tab that the shelf was opened at, so on return
        // it must have chosen another.
        Tap("ToChips");
        int chips = UserData.Instance.Chip;
        var page = Loop.Scenes.Get<ToChipManager>()!;
        Ui.Click(page.SourceScroll.RowOf(0)!.Part("AddAll"));
        Hold("ExcuteManager/Hold", 2.1f);
        Until(() => UserData.Instance.Chip > chips, "the mod is converted to chips");
        Seconds(1);
        Loop.Scenes.Get<ToChipMixPopup>()!.GoBack();
        Seconds(1);
        Assert.That(shelf.Things, Is.Not.Empty);
    }

    [Test]
    public void Second_tap_locks_an_item_until_the_next_visit_and_the_first_removes_its_new_mark()
    {
        ChangeAndSignIn($"'$.Items', json('{{\"{Sharper}\":1}}')");
        RecordManager.Instance.SetCheckNewItem(RecordManager.Kind.Item, Sharper);
        // Stored before the visit, so that a missing mark at the end is the effect of the tap and
        // not of a mark that was lost at the next sign-in.
        RecordManager.Instance.SaveData(RecordData.Kind.New);
        EnterMainView();
        Tap("Items");
        WaitForView(View.item);
        var items = Lobby.GetUIView(View.item)!.Object.Get<ItemView>()!;
        Touch(items, Sharper);
        Touch(items, Sharper);
        Tap("Shelf/Left/Tabs/Tab1");
        // The same two taps on an item outside the inventory, to show that they don't lock it.
        Touch(items, NotFound);
        Touch(items, NotFound);
        Assert.That(items.ItemDetail.ChattingInfoButton.Active,
            "a hero wears this item, so it can be shown in the chat");
        Ui.Click(items.ItemDetail.ChattingInfoButton);
        Tap("Answers/No");
        Assert.That(Loop.Scenes.Get<ChattingPopupPanel>() is { Object.ActiveInScene: true }, Is.False,
            "the player was asked first");
        // GetItemCount leaves out what heroes wear, so worn items have to be excluded separately.
        // Without that, the test could pick one that may be shown in the chat.
        var unowned = ItemScript.GET_LIST().First(item => item.Rank <= UIDefine.RANK.RARE
            && !UserData.Instance.GetItemCount(item.ID, out _)
            && !HeroData.HEROES_LIST.Any(one => one.IsOwn && one.Item == item));
        Tap($"Shelf/Left/Tabs/Tab{1 + unowned.GetDivision()}");
        Touch(items, unowned.ID);
        Assert.That(items.ItemDetail.ChattingInfoButton.Active, Is.False, "an item that isn't owned can't");
        Lobby.PopView();
        WaitForView(View.main);
        // NotFound joins the inventory only now, so a lock wrongly set by the earlier taps would
        // be seen on an item that is really owned.
        ChangeAndSignIn($"'$.Items', json('{{\"{Sharper}\":1,\"{NotFound}\":1}}')");
        var records = RecordManager.Instance;
        Assert.That(
            (records.IsLockItem(RecordManager.Kind.Item, Sharper), records.IsNewItem(RecordManager.Kind.Item, Sharper)),
            Is.EqualTo((true, false)));
        Assert.That(records.IsLockItem(RecordManager.Kind.Item, NotFound), Is.False,
            "an item that isn't owned can't be locked");
    }

    [Test]
    public void Player_with_only_legendary_items_learns_that_they_cannot_be_converted()
    {
        int legendary = ItemScript.GET_LIST().First(item => item.Rank == UIDefine.RANK.LEGENDARY).ID;
        ChangeAndSignIn($"'$.Items', json('{{\"{legendary}\":1}}'), '$.Sprays', json('{{\"1\":2}}')");
        EnterMainView();
        Tap("Items");
        WaitForView(View.item);
        Tap("ToChips");
        Assert.That(Loop.Scenes.Get<ToChipManager>()!.NoSelectableText.Text, Is.EqualTo(Lang.MSG("SPLIT_TOO_RARE")));
    }

    [Test]
    public void Lesson_about_chips_uses_only_a_thing_that_the_player_owns_twice()
    {
        int mod = ModScript.GET_LIST().First(static mod => mod.Rank == UIDefine.RANK.NONE).ID;
        ChangeAndSignIn(
            $"'$.Items', json('{{\"1001\":1}}'), '$.Mods', json('{{\"{mod}\":1}}'), '$.Sprays', json('{{}}')");
        // There is one copy of the item, one of the mod and no spray, so nothing can be given away
        // without losing the last one.
        Assert.That(ToChipManager.FindSpare(), Is.Null);
        // Only the mods change and the item stays single, so the mod is the one possible answer.
        ChangeAndSignIn($"'$.Mods', json('{{\"{mod}\":2}}')");
        Assert.That(ToChipManager.FindSpare(), Is.EqualTo((ToChipYield.Kind.Mod, mod)));
    }

    [Test]
    public void Items_are_converted_to_chips_after_a_long_press_and_the_list_is_updated()
    {
        ChangeAndSignIn($"'$.Items', json('{{\"{Sharper}\":5,\"1001\":3}}'), '$.Chip', 10");
        EnterMainView();
        Tap("Items");
        WaitForView(View.item);
        var items = Lobby.GetUIView(View.item)!.Object.Get<ItemView>()!;
        Touch(items, Sharper);
        Tap("ToChips");
        Tap("Ranks/Rare");
        Tap("Ranks/Rare");
        // Raises the number of copies to keep to one. Of five, four are converted at eight chips
        // each: 10 + 4 * 8 = 42. The three copies of 1001 have another rank and add nothing.
        Tap("ExceptCountPanel/Plus");
        Hold(Knot, 1.5f);
        // Together with the press this is longer than a full hold, so a timer that ran on after
        // the release would have converted the items by now.
        Seconds(1.6f);
        Assert.That(UserData.Instance.Chip, Is.EqualTo(10), "released too early");
        Hold(Knot, 2.1f);
        Until(() => UserData.Instance.Chip == 42, "eight chips for each of four items");
        Seconds(1);
        Loop.Scenes.Get<ToChipMixPopup>()!.GoBack();
        UserData.Instance.GetItemCount(Sharper, out int left);
        Assert.That((left, UserRecord.Instance.RareItemSplitCount), Is.EqualTo((1, 4)));
        DiscardDataAndSignIn();
        UserData.Instance.GetItemCount(Sharper, out left);
        Assert.That((left, UserRecord.Instance.RareItemSplitCount, UserData.Instance.Chip), Is.EqualTo((1, 4, 42)));
    }

    [Test]
    public void List_stays_in_place_after_a_conversion_and_combining_begins_with_what_the_player_has()
    {
        // Thirty different mods make thirty rows, and with two rows converted completely 28
        // remain.
        var mods = ModScript.GET_LIST().Where(mod => mod.Rank is UIDefine.RANK.NONE or UIDefine.RANK.RARE).Take(30);
        int weapon = ItemScript.GET_LIST().First(item => item.Rank == UIDefine.RANK.LEGENDARY).ID;
        ChangeAndSignIn(
            $"'$.Mods', json('{{{string.Join(',', mods.Select(mod => $"\"{mod.ID}\":2"))}}}'), '$.Items', json('{{\"{weapon}\":4}}')");
        EnterView(View.mod);
        Tap("ToChips");
        var list = Loop.Scenes.Get<ToChipManager>()!.SourceScroll;
        Ui.Click(list.RowOf(1)!.Part("AddAll"));
        Ui.Click(list.RowOf(2)!.Part("AddAll"));
        list.ScrollTo(15);
        Seconds(0.3f);
        // Rows 1 and 2 lie above the visible part. When they vanish, row 17 becomes row 15 and
        // must keep both its text and its place on the screen.
        string before = Read(17);
        Hold(Knot, 2.1f);
        Until(() => UserData.Instance.GetAllMods().Count == 28, "the conversion");
        Seconds(2);
        Assert.That(Read(15), Is.EqualTo(before), "two rows above have disappeared");
        Tap("DivisionButton1");
        var mix = Loop.Scenes.Get<MixManager>()!;
        // The popup was opened from the mods, yet combining starts with the weapon, of which the
        // player has four.
        Assert.That(mix.SourceScroll.RowOf(0)?.Part<Label>("nameText/Label").Text,
            Is.EqualTo(UIColor.OnDark(ItemScript.GET(weapon)!.GetNameWithGrade())));

        string Read(int row) =>
            $"{list.RowOf(row)!.Part<Label>("nameText/Label").Text} {list.RowOf(row)!.Get<Rect>()!.ScreenBox()}";
    }

    [Test]
    public void Player_without_a_hero_for_a_weapon_is_led_to_those_who_could_carry_it()
    {
        // No owned hero suits this weapon, so the shelf can only answer with a notice, and the
        // first hero in the details isn't owned either. That is why the book opens below and not
        // the view of a hero.
        var weapon = ItemScript.GET_LIST().First(static item =>
            item.Rank == UIDefine.RANK.RARE && !HeroData.HEROES_LIST.Any(hero => hero.IsOwn && item.Suits(hero.ID)));
        ChangeAndSignIn($"'$.Items', json('{{\"{weapon.ID}\":1}}')");
        EnterView(View.item);
        var items = Lobby.GetUIView(View.item)!.Object.Get<ItemView>()!;
        Tap($"Left/Tabs/Tab{1 + weapon.GetDivision()}");
        Touch(items, weapon.ID);
        Tap("Shelf/Right/ToHero");
        Tap("Answers/Ok");
        Seconds(0.3f);
        Ui.Click(items.ItemDetail.HeroListGroup.Object.Children[0]);
        WaitForView(View.book);
    }

    [Test]
    public void Hero_in_the_details_of_an_item_opens_above_the_popup_for_conversion()
    {
        ChangeAndSignIn($"'$.Heroes[0].id', {hero}, '$.Items', json('{{\"{Sharper}\":5}}')");
        EnterMainView();
        Tap("Items");
        WaitForView(View.item);
        Tap("ToChips");
        var popup = Loop.Scenes.Get<ToChipMixPopup>()!;
        Ui.Click(popup.ToChipManager.SourceScroll.RowOf(0)!.Part("DetailButton"));
        Tap("DetailPanel/ItemDetail/Tabs/HeroButton");
        Ui.Click(popup.ItemDetail.HeroListGroup.Object.Children[0]); // Own heroes come first.
        WaitForView(View.hero);
        // The popup has to be hidden while the hero is shown, or it would cover his buttons.
        Assert.That((popup.Object.Active, Ui.Reaches("MenusPanel/Upgrade")), Is.EqualTo((false, true)));
    }

    [Test]
    public void Popup_for_conversion_shows_the_selected_mod_and_the_back_key_closes_its_help_first()
    {
        const int Nettle = 1;
        // With thirty of these, Nettle is row 30, behind rows 0 to 29. RowOf returns that row only
        // if the popup has scrolled to the selected mod.
        ModScript[] rarer = [.. ModScript.GET_LIST().Where(mod => mod.Rank == UIDefine.RANK.LEGENDARY).Take(30)];
        ChangeAndSignIn(
            $"'$.Mods', json('{{\"{Nettle}\":1,{string.Join(',', rarer.Select(mod => $"\"{mod.ID}\":9"))}}}')");
        EnterView(View.mod);
        Tap("Tab3"); // Those that raise attack.
        Touch(UIViewManager.Instance.GetUIView(View.mod)!.Object.Get<ModView>()!, Nettle);
        Tap("ToChips");
        var popup = Loop.Scenes.Get<ToChipMixPopup>()!;
        Assert.That(popup.ToChipManager.SourceScroll.RowOf(rarer.Length), Is.Not.Null, "the last row is visible");
        Tap("DivisionButton1");
        Tap("TipButton");
        // The first press closes just the help and leaves the popup open; the second closes the
        // popup.
        foreach (bool isThere in (bool[])[true, false])
        {
            Ui.Press(Key.Back);
            Seconds(0.3f);
            Assert.That((popup.Object.Active, popup.MixManager.TipPanel.Active), Is.EqualTo((isThere, false)));
        }
    }

    /// <summary>
    /// Works only while the view shows the hero of the constant above, because the result is read
    /// from him. The tab that contains the mod must be open.
    /// </summary>
    void Pin(ModView mods, int id)
    {
        Touch(mods, id);
        Tap("Giving/Right/EquipPanel/EquipButton");
        // Read before the answer, because the selection moves to the next free slot once the mod
        // is in place.
        int place = mods.EquipPanel.EquipIndex;
        Tap("Answers/Yes");
        Until(() => Shown(hero).ModID[place] == id, $"mod {id} is equipped");
        Seconds(0.3f);
    }

    /// <summary>
    /// Finds the cell by ID among items and mods alike, so one helper serves both views; the caller
    /// has to open the right tab first. The pauses let the list settle before the tap and react
    /// after it.
    /// </summary>
    void Touch(EquipmentView view, int id)
    {
        Seconds(0.2f);
        Ui.Click(
            FindCell(view,
                cell =>
                    cell is ItemPanel { ItemId: var item } && item == id
                    || cell is ModPanel { ModID: var mod } && mod == id));
        Seconds(0.2f);
    }
}
