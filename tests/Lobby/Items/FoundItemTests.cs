/*
 * Plays through what a new player can do with the first finds: research, equipping, conversion to
 * chips, a mission and a lesson. The account is filled in one step, then each activity starts from
 * the main view, waits until the client shows the result and calls CheckAccount before Home leads
 * back. The steps share one account, so their order matters: things are equipped before the rest
 * is converted. A second test covers a setting of the conversion page.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Items, mods and sprays in all views that use them, starting from the main view.</summary>
public sealed class FoundItemTests : InventoryBed
{
    const int RedHood = 501, Sharper = 1101, Pinned = 13;

    [Test]
    public async Task Everything_found_in_the_first_stage_can_be_used()
    {
        await Begin();
        var research = ResearchScript.GET(RedHood)!;
        // The first hero linked to the kind of the sword, so that he can equip it later.
        int hero = ItemKindScript.GET(1)!.LinkedHeroes[0];
        Change(account =>
        {
            account.Gold = 500_000;
            account.Chip = 500;
            account.Exp = 10_000;
            account.Stages[0].stage_now = 99;
            account.Records.DailyWorld = 5;
            account.GetHero(hero).t = 20;
            // What the research consumes; without it the button would unlock nobody.
            account.Sprays[research.SprayID] = 2;
            account.Items[Sharper] = 4;
            account.Items[1001] = 3;
            account.Mods[Pinned] = 2;
            account.Mods[2] = 5;
            (account.Today.Missions, account.Today.MissionsPaid) = ([1, 11, 21], [0, 0, 0]);
        });
        DiscardDataAndSignIn();
        EnterMainView();

        Tap("Research");
        WaitForView(View.research);
        Tap("Tab2");
        Tap("Study/ResearchButton");
        Until(() => HeroData.GET(research.Reward)!.IsOwn, "Red Riding Hood is unlocked");
        CheckAccount();
        Home();

        Tap("Heroes");
        WaitForView(View.hero);
        var heroes = Loop.Scenes.Get<HeroBookView>()!;
        heroes.HeroList.SelectHeroFromData(HeroData.GET(hero)!);
        Seconds(0.5f);
        Tap("ItemSlot");
        WaitForView(View.item);
        Equip(Loop.Scenes.Get<ItemView>()!, cell => cell is ItemPanel { ItemId: Sharper });
        WaitForView(View.hero);
        CheckAccount();
        Tap("ModSlot0");
        WaitForView(View.mod);
        Tap($"Giving/Middle/Tabs/Tab{2 + (int)ModScript.GET(Pinned)!.GetDivision()}");
        Equip(Loop.Scenes.Get<ModView>()!, cell => cell is ModPanel { ModID: Pinned });
        Until(() => HeroData.GET(hero)!.ModID[0] == Pinned, "the mod is equipped");
        CheckAccount();
        Home();

        Tap("Items");
        WaitForView(View.item);
        Tap("ToChips");
        foreach (string rank in (string[])["Ranks/Normal", "Ranks/Rare"])
        {
            Tap(rank);
            Tap(rank);
        }
        // Taken after the selection and just before the hold, so any increase comes from the
        // conversion.
        int buttons = UserData.Instance.Chip;
        Hold("ExcuteManager/Hold", 2.1f);
        Until(() => UserData.Instance.Chip > buttons, "the rest is converted to chips");
        Seconds(1);
        CheckAccount();
        Loop.Scenes.Get<ToChipMixPopup>()!.GoBack();
        Home();

        Tap("Missions");
        WaitForView(View.mission);
        Tap("Errand1/RewardButton");
        Until(() => UserRecord.Instance.IsCompletedMission(1), "the reward of the mission");
        CheckAccount();
        Home();

        Tap("School");
        WaitForView(View.click_school);
        Tap("Sort2");
        Press(
            Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(
                0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object);
        // Waits for the stored account to contain the lesson and the same gold as the client,
        // since a check in between would compare two different moments.
        Until(() => ReadAccount() is { ClickSchool.Count: > 0 } known && known.Gold == UserData.Instance.Gold,
            "the reward of a lesson");
        Seconds(1);
        CheckAccount();
        // The last check runs on freshly loaded data, so nothing can pass just because the client
        // remembers it.
        DiscardDataAndSignIn();
        CheckAccount();
    }

    [Test]
    public async Task Choice_to_keep_what_research_needs_stays_after_things_were_taken_apart()
    {
        await Begin();
        Change(FillInventory);
        DiscardDataAndSignIn();
        EnterMainView();
        ToChipMixPopup.SHOW(Fablemarch.Rules.ToChipYield.Kind.Mod);
        Seconds(1);
        Tap("ExceptResearch");
        Tap("Ranks/Normal");
        Tap("Ranks/Normal");
        var page = Loop.Scenes.Get<ToChipManager>()!;
        int chips = UserData.Instance.Chip;
        Hold("ExcuteManager/Hold", 2.1f);
        Until(() => UserData.Instance.Chip > chips, "the mods are converted to chips");
        // The page is refreshed after a conversion, and the choice has to outlast that.
        Seconds(3);
        Assert.That(page.CheckExceptResearch.Active, Is.True);
    }

    /// <summary>
    /// Pauses first so that rewards and animations can finish, and closes the daily popups, which
    /// could cover the button that is tapped next.
    /// </summary>
    void Home()
    {
        Seconds(2.5f);
        Lobby.GoMain();
        WaitForView(View.main);
        CloseDailyPopups();
    }
}
