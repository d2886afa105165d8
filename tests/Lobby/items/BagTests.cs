/*
 * Walks one rich account through research, heroes, items, missions and school, using in each place
 * something that was put into the account beforehand. Begin, Change and SignInAnew come first, so
 * that the client loads the prepared goods. Each stop is entered from the square and left through
 * Home, and Agree is called after the steps that change something. The last sign-in repeats that
 * check on a freshly loaded client.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>A day with the things that one has found, from the square and back.</summary>
public sealed class BagTests : BagBed
{
    const int RedHood = 501, Sharper = 1101, Pinned = 13;

    [Test]
    public async Task After_the_first_tale_everything_that_was_found_is_good_for_something()
    {
        await Begin();
        var research = ResearchScript.GET(RedHood)!;
        // The hero is taken from those linked to item kind 1, and is the one who gets both the
        // item and the mod below.
        int hero = ItemKindScript.GET(1)!.LinkedHeroes[0];
        Change(account =>
        {
            (account.Gold, account.Chip, account.Exp, account.Stages[0].stage_now, account.Records.DailyWorld) = (500_000, 500, 10_000, 99, 5);
            account.Hero(hero).t = 20;
            (account.Sprays[research.SprayID], account.Items[Sharper], account.Items[1001], account.Mods[Pinned], account.Mods[2]) = (2, 4, 3, 2, 5);
            (account.Today.Missions, account.Today.MissionsPaid) = ([1, 11, 21], [0, 0, 0]);
        });
        SignInAnew();
        EnterSquare();

        Tap("Research");
        Arrive(View.research);
        Tap("Tab2");
        Tap("Study/ResearchButton");
        Until(() => HeroData.GET(research.Reward)!.IsOwn, "Red Riding Hood has come");
        Agree();
        Home();

        Tap("Heroes");
        Arrive(View.hero);
        var heroes = Loop.Scenes.Get<HeroBookView>()!;
        heroes.HeroList.SelectHeroFromData(HeroData.GET(hero)!);
        Seconds(0.5f);
        Tap("ItemSlot");
        Arrive(View.item);
        Give(Loop.Scenes.Get<ItemView>()!, cell => cell is ItemPanel { ItemId: Sharper });
        Arrive(View.hero);
        Agree();
        Tap("ModSlot0");
        Arrive(View.mod);
        // The tabs of the divisions begin at Tab2, so division 0 is Tab2 and division 1 is Tab3.
        Tap($"Giving/Middle/Tabs/Tab{2 + (int)ModScript.GET(Pinned)!.GetDivision()}");
        Give(Loop.Scenes.Get<ModView>()!, cell => cell is ModPanel { ModID: Pinned });
        Until(() => HeroData.GET(hero)!.ModID[0] == Pinned, "it is pinned");
        Agree();
        Home();

        Tap("Items");
        Arrive(View.item);
        Tap("ToChips");
        foreach (string rank in (string[])["Ranks/Normal", "Ranks/Rare"])
        {
            Tap(rank);
            Tap(rank);
        }
        // Noted before the hold, since success is seen by the number of chips growing past it.
        int buttons = UserData.Instance.Chip;
        Hold("ExcuteManager/Hold", 2.1f);
        Until(() => UserData.Instance.Chip > buttons, "the rest is taken apart");
        Seconds(1);
        Agree();
        Loop.Scenes.Get<ToChipMixPopup>()!.GoHome();
        Home();

        Tap("Missions");
        Arrive(View.mission);
        Tap("Errand1/RewardButton");
        Until(() => UserRecord.Instance.IsCompletedMission(1), "the errand is paid");
        Agree();
        Home();

        Tap("School");
        Arrive(View.click_school);
        Tap("Sort2");
        Press(Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object);
        // Waits for the lesson to be entered in the account and for the gold to be equal on both
        // sides; one without the other would let Agree run too early.
        Until(() => Known() is { ClickSchool.Count: > 0 } known && known.Gold == UserData.Instance.Gold, "a lesson is paid");
        Seconds(1);
        Agree();
        SignInAnew();
        Agree();
    }

    void Home()
    {
        // Leaves time for what the last step still shows before the view is changed.
        Seconds(2.5f);
        Lobby.GoMain();
        Arrive(View.main);
        CloseGreetings();
    }
}
