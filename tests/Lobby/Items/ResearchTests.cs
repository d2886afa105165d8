/*
 * Tests research from the conditions on the cards to the reward, including the new hero's place in
 * the line-ups and the tutorial that follows. Each test calls Begin first, changes the account,
 * signs in so that the game loads it, and then opens the research view or sends a request itself.
 * Results are read from the game's data and from the scene; where the server's copy matters, the
 * test signs in once more and compares again.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>The research view on a real server.</summary>
public sealed class ResearchTests : AccountBed
{
    /// <summary>
    /// The id of a research and not of a hero; the hero it brings is found through its Reward.
    /// </summary>
    const int RedHood = 501;

    static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>
    /// A path that leads to nothing counts as not shown, since null is not equal to true.
    /// </summary>
    bool Shows(string path) => Loop.Scenes.Find(path)?.ActiveInScene == true;

    [Test]
    public async Task Research_uses_up_its_items_and_is_complete_for_an_owned_skin()
    {
        const int Mission = 201, OfSkin = 301, Item = 1109;
        await Begin();
        Change(account =>
        {
            account.Gold = account.Chip = 1_000_000;
            account.Exp = 500_000;
            account.Records.TotalSummonWin = account.Records.TotalSummon = 100;
            account.Records.SetRankOf(9400, 5);
            account.Items[Item] = 3;
            // The account gets the skin but no entry in Researches, so the research counts as
            // complete through ownership alone.
            account.Skins.Add(1);
        });
        DiscardDataAndSignIn();
        Assert.That(ResearchScript.GET(OfSkin)!.IsComplete());
        EnterView(View.main);
        // Stays null until the reply comes, which keeps a missing reply apart from success, the
        // default value of ErrorCode.
        ErrorCode? error = null;
        ResearchReward.Request(Mission, reply => error = reply.E);
        Until(() => error != null, "the research");
        UserData.Instance.GetItemCount(Item, out int left);
        // The research takes two of the three items, so one is left.
        Assert.That((error, left), Is.EqualTo((default(ErrorCode), 1)));
    }

    [Test]
    public async Task Advice_leaves_the_bookmarks_that_a_hero_at_the_desk_needs()
    {
        const int LampBearer = 503, Needed = 21;
        await Begin();
        // Both rounds use the same account, so gold and bookmarks are set anew each time. Without
        // battles some owned hero is advised to take the bookmark; after 100 no hero is, although
        // the research is not complete and two bookmarks are there.
        foreach (int battles in (int[])[0, 100])
        {
            Change(account =>
            {
                account.Gold = 0;
                account.Mods[Needed] = 2;
                account.Records.TotalWorld = battles;
            });
            DiscardDataAndSignIn();
            Assert.That(ResearchScript.GET(LampBearer)!.IsComplete(), Is.False);
            Assert.That(
                HeroData.GET_HERO_DATAS()
                    .Any(hero => hero.IsOwn && ModAdvice.Get(hero).Changes.Any(row => row.Better!.ID == Needed)),
                    Is.EqualTo(battles == 0), $"after {battles} battles");
        }
    }

    [Test]
    public async Task Click_during_a_celebration_starts_the_research_that_the_player_sees()
    {
        await Begin();
        Change(account =>
        {
            account.Gold = account.Chip = 1_000_000;
            account.Exp = 500_000;
            account.Stages[0].stage_now = account.Stages[1].stage_now = 99;
            // Fifty of each ingredient are enough for several researches, so a card that starts
            // nothing isn't held back by a lack of them.
            foreach (int ingredient in (int[])[1, 11, 21, 31, 41, 51]) account.Mods[ingredient] = 50;
        });
        DiscardDataAndSignIn();
        EnterView(View.research, "MOD");
        var list = Loop.Scenes.Get<ResearchView>()!.HeroList;
        var labels = new List<Label>();
        list.RowOf(0)!.Part("Study/Desc").CollectBelow(labels);
        // The texts of all labels are joined because the conditions are spread over several. Five
        // pieces of mod 1 must be announced as used up.
        Assert.That(string.Join(' ', labels.Select(static label => label.DisplayedText)),
            Does.Contain($"{Lang.Format("RESEARCH_USES_UP", ModScript.GET(1)!.name)} 5"));
        // Names and position are taken before the first click, as the later checks compare against
        // what the player saw then.
        string[] names = Names();
        var place = Button(0).Get<Rect>()!.ScreenBox().Center;
        Ui.Click(Button(0));
        Until(() => list.RowOf(0)!.Part("Study/ResearchEffect").Active, "the reward");
        // Presses the raw position while the first card celebrates. If the cards had moved up,
        // this click would start another research.
        Ui.Pointer.Down(place);
        Ui.Pointer.Up(place);
        Ui.Click(Button(1));
        // Waits for exactly two rewards; the three seconds after it leave time for an unwanted
        // third one to arrive.
        Until(() => Gained().Count == 2, "the second reward");
        Seconds(3);
        Assert.That(Gained(), Is.EquivalentTo(names[..2]), "an impatient click on the first card does nothing");
        Assert.That(Names(), Is.EqualTo(names), "no card moves under the pointer");

        SceneObject Button(int card) => list.RowOf(card)!.Part("Study/ResearchButton");
        string[] Names() =>
            [.. Enumerable.Range(0, 4).Select(card => list.RowOf(card)!.Part<Label>("Study/Title").Text)];
        // Repeats each name as often as its mod is owned, so a reward paid twice shows up twice.
        // This works only while no reward is one of the six ingredients, since their fifty pieces
        // would be counted too.
        List<string> Gained() => [.. ResearchScript.GET_LIST(ResearchScript.KIND.MOD).SelectMany(research =>
        {
            UserData.Instance.GetModCount(research.Reward, out int count);
            return Enumerable.Repeat(research.Name, count);
        })];
    }

    [Test]
    public async Task Finished_banner_says_what_it_is_for_although_its_price_could_not_be_paid_again()
    {
        await Begin();
        // Needs a banner that costs gold; with the gold set to 0 it could not be paid for again,
        // although it is already researched.
        var banner = ResearchScript.GET_LIST(ResearchScript.KIND.BANNER).First(static research => research.Gold > 0);
        ChangeAndSignIn($"'$.Researches', json('[{banner.ID}]'), '$.Gold', 0");
        EnterView(View.research, "HERO");
        var desk = Loop.Scenes.Get<ResearchView>()!;
        // The value of the kind is used as the index of the button, so the buttons must stand in
        // the order of the enum.
        Ui.Click(desk.BottomButtons.Children[(int)ResearchScript.KIND.BANNER]);
        Seconds(0.5f);
        ResearchPanel card;
        int row = 0;
        // Scrolls before it reads, and raises row only after RowOf has used it, so each pass
        // examines the row it has just scrolled to. The short wait lets the list follow. The loop
        // relies on the banner being in the list.
        do
        {
            desk.HeroList.ScrollTo(row);
            Seconds(0.1f);
            card = desk.HeroList.RowOf(row++)!.Get<ResearchPanel>("Study")!;
        }
        while (card.Title.Text != banner.Name);
        Assert.That((card.EquipButton.Active, card.Where.Text), Is.EqualTo((true, Lang.MSG("BANNER_USE"))));
    }

    [Test]
    public async Task Researched_hero_joins_and_is_paid_for_once()
    {
        await Begin();
        var research = ResearchScript.GET(RedHood)!;
        var others = ResearchScript.GET_LIST(ResearchScript.KIND.HERO).Where(other => other.ID != RedHood).ToList();
        Change(account =>
        {
            // Nine researches are done beforehand, so the one in this test is the tenth. The last
            // hero of the list is added by ownership only and must not be among the nine, which
            // takes at least ten other hero researches.
            account.Researches.AddRange(others.Take(9).Select(other => other.ID));
            // The player owns this hero without research, so he isn't one of the ten researched ones.
            account.AddHero(others[^1].Reward, GameContent.Find());
            account.Heroes.Find(hero => hero.id == StageUnitScript.GET("xiangyu")!.id)!.r++;
        });
        // Two sprays and 5000 gold, so that a second payment would be seen in what is left.
        ChangeAndSignIn(
            $"'$.Sprays', json('{{\"{research.SprayID}\":2}}'), '$.Gold', 5000, '$.Exp', 5000, '$.Stages[0].stage_now', 99");
        Assert.That(research.isMeetCondition(), "all conditions are met");
        EnterView(View.research, "HERO");
        var list = Loop.Scenes.Get<ResearchView>()!.HeroList;
        Ui.Pointer.Move(list.RowOf(0)!.Part("Study/Desc/NeedsView").Get<Rect>()!.ScreenBox().Center);
        Ui.Pointer.Wheel(-1);
        Assert.That(list.Area.Offset.X, Is.GreaterThan(0),
            "the wheel scrolls the cards although the pointer is over the conditions of one");
        // Back to the start, so that the next click meets the first card in its usual place.
        list.Area.Offset = Vector2.Zero;
        Ui.Click(Loop.Scenes.Get<ResearchView>()!.HeroList.RowOf(0)!.Part("Study/Stamp"));
        Until(() => Lobby.NowView() == View.book && !Lobby.IsChangingView(), "the hero's page in the book", step: 0.1f);
        Lobby.PopView();
        Until(() => Lobby.NowView() == View.research && !Lobby.IsChangingView(), "the research view again", step: 0.1f);
        // Looks the view up again after the visit to the book instead of relying on the object
        // found before.
        var desk = Loop.Scenes.Get<ResearchView>()!;
        // Visits the banners and returns, so the hero card is tested after its panel has shown
        // something else.
        Ui.Click(desk.BottomButtons.Children[(int)ResearchScript.KIND.BANNER]);
        var card = desk.HeroList.RowOf(0)!.Get<ResearchPanel>("Study")!;
        Ui.Click(card, "OnClickReward");
        Until(() => card.DescText.Text.Contains("<color=violetD>"), "the description of the banner");
        Ui.Click(desk.BottomButtons.Children[(int)ResearchScript.KIND.HERO]);
        // Clicks are ignored for a while after the change of kind, and a click made then would be
        // lost.
        Until(() => !IgnoreClicks.isOn, "the research view accepts clicks", step: 0.1f);
        Ui.Click("Study/ResearchButton");
        var newcomer = HeroData.GET(research.Reward)!;
        Until(() => Ui.Reaches("Again/Along"), "the new hero is shown", step: 0.1f);
        Assert.That(
            (newcomer.IsOwn, Loop.Scenes.Find("Inside/Speech/Words")!.Get<Label>()!.Text,
                RecordManager.Instance.isKindNew(RecordManager.Kind.Hero)),
                Is.EqualTo((true, newcomer.UNIT_SCRIPT.hero_speech1, true)));
        // Taken before the newcomer joins: the suggestion is checked against these heroes, and the
        // length gives the last place used further down.
        var lineup = LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: true)!;
        string offered = Loop.Scenes.Find("Resting/Who")!.Get<Label>()!.Text;
        // Single fails unless exactly one hero's name begins the text, so no name in the line-up
        // may be the beginning of another one.
        var spared = lineup.Single(hero => offered.StartsWith(hero!.GetName()))!;
        Assert.That((spared.UNIT_SCRIPT.feature, spared.Rank),
            Is.EqualTo((Unit.FEATURE.ATTACK, lineup.Min(hero => hero!.Rank))), "the weakest attacker is suggested");
        Ui.Click("Resting/Five/HeroFace"); // Replaces another hero than the one that was suggested.
        Ui.Click("Again/Along");
        Until(() => Shows("Again/Marching"), "the hero is in the line-up", step: 0.1f);
        Ui.Click("Again/Ok");
        // Joining the shown line-up must also reach the one for defence; an index below 0 means
        // that the hero isn't in it.
        Until(() => LineupManager.Instance.GetLineupIndex(LineupManager.KIND.DEFENCE, newcomer.ID) >= 0,
            "the hero is in the line-up for defence, too");
        Assert.That((research.IsComplete(), UserData.Instance.Gold), Is.EqualTo((true, 5000 - research.Gold)));
        Assert.That(TutorialManager.Instance.tutorialScript?.sort,
            Is.EqualTo(TutorialScript.SORT.GUIDE_RESEARCH_HERO_COMPELTE),
            "the tenth researched hero starts this tutorial");
        // Rank and item as the game set them on arrival. The comparison after the sign-in shows
        // that the server gave the hero the same ones.
        var first = (HeroData.GET(research.Reward)!.Rank, HeroData.GET(research.Reward)!.Item!.ID);
        DiscardDataAndSignIn();
        UserData.Instance.GetSprayCount(research.SprayID, out int left);
        foreach (var kind in (LineupManager.KIND[])[LineupManager.KIND.WORLD, LineupManager.KIND.LEAGUE,
            LineupManager.KIND.DEFENCE])
            Assert.That(LineupManager.Instance.GetLineupIndex(kind, research.Reward), Is.EqualTo(lineup.Length - 1),
                $"{kind}: the last place in the line-up");
        // One of the two sprays is used up and the price is taken once, also in the server's
        // account.
        Assert.That((left, UserData.Instance.Gold, HeroData.GET(research.Reward)!.IsOwn,
            (HeroData.GET(research.Reward)!.Rank, HeroData.GET(research.Reward)!.Item!.ID)),
            Is.EqualTo((1, 5000 - research.Gold, true, first)));
    }

    [Test]
    public async Task Research_is_followed_by_its_tutorial()
    {
        // The same tutorial also follows the tenth researched hero. Here no other research is
        // added, so it has to come from the table.
        const int Explained = (int)TutorialScript.SORT.GUIDE_RESEARCH_HERO_COMPELTE;
        int column = Fablemarch.Content.Tables.GoalTables.Research.Column("tutorial_id");
        // Cells are split at plain commas and joined with them again, so other rows keep their
        // content. The found row is an array within rows, and changing its cell changes what is
        // written below.
        var rows = Loop.Assets.Text("tables/research.csv")!.Split('\n').Select(row => row.Split(',')).ToList();
        rows.Find(row => row[0] == $"{RedHood}")![column] = $"{Explained}";
        Directory.CreateDirectory(Path.Combine(FileInOutput.Folder, "own/tables"));
        File.WriteAllLines(Path.Combine(FileInOutput.Folder, "own/tables/research.csv"),
            rows.Select(row => string.Join(',', row)));
        // Puts the folder with the altered table on top of the usual files; everything else still
        // comes from those. This and Forget must come before Begin, so that the game loads the
        // altered table.
        Loop.Assets.Files =
            new LayeredFiles(new FolderFiles(Path.Combine(FileInOutput.Folder, "own")), Loop.Assets.Files);
        Loop.Assets.Forget();

        await Begin();
        var research = ResearchScript.GET(RedHood)!;
        ChangeAndSignIn(
            $"'$.Sprays', json('{{\"{research.SprayID}\":2}}'), '$.Gold', 5000, '$.Exp', 5000, '$.Stages[0].stage_now', 99");
        EnterView(View.research, "HERO");
        Ui.Click("Study/ResearchButton");
        Until(() => Ui.Reaches("Again/Ok"), "the new hero is shown", step: 0.1f);
        Ui.Click("Again/Ok");
        Until(() => TutorialManager.Instance.isPlayTutorial() && TutorialManager.Instance.getTutorialID() == Explained,
            "the explanation");
    }
}
