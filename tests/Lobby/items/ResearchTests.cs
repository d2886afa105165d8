/*
 * Plays the research desk through its real views against a server, in two tests. The first looks a
 * hero up, pays, chooses who rests for her, then signs in again and compares gold, sprays, rank
 * and line-ups with what was there before. The second lays an altered research table over the
 * game's own and expects the tutorial named there once the hero has introduced herself. Both call
 * Begin first, stock the account with Give, and only then enter the view.
 */
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Madam Colophon's desk before a true server.</summary>
public sealed class ResearchTests : KeptBed
{
    /// <summary>
    /// Both tests pass it to ResearchScript.GET, and the second also matches it as text against the
    /// first column of research.csv.
    /// </summary>
    const int RedHood = 501;

    static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>
    /// An object that is not found counts as not shown, because null == true is false.
    /// </summary>
    bool Shows(string path) => Loop.Scenes.Find(path)?.ActiveInScene == true;

    [Test]
    public async Task Whoever_is_looked_up_comes_along_and_is_paid_for_once()
    {
        await Begin();
        var research = ResearchScript.GET(RedHood)!;
        var others = ResearchScript.GET_LIST(ResearchScript.KIND.HERO).Where(other => other.ID != RedHood).ToList();
        Change(account =>
        {
            // Nine finished studies make hers the tenth, which the tutorial check further down
            // relies on. At least ten others must exist: with ten, indexes 0 to 8 go in here and
            // others[^1] is index 9.
            account.Researches.AddRange(others.Take(9).Select(other => other.ID));
            account.Join(others[^1].Reward, GameContent.Find()); // He came by himself, and is none of the ten.
            account.Heroes.Find(hero => hero.id == StageUnitScript.GET("xiangyu")!.id)!.r++;
        });
        // Two sprays and 5000 gold are more than one study takes, so paying twice would show in
        // the remainders checked at the end.
        Give($"'$.Sprays', json('{{\"{research.SprayID}\":2}}'), '$.Gold', 5000, '$.Exp', 5000, '$.Stages[0].stage_now', 99");
        Assert.That(research.isMeetCondition(), "what the walk needs");
        EnterView(View.research, "HERO");
        Loop.Scenes.Get<ResearchView>()!.HeroList.RowOf(0)!.Get<Button>("Study/Stamp")!.Tap();
        // NowView alone is not enough: the view must also have finished changing before the next
        // step.
        Until(() => Lobby.NowView() == View.book && !Lobby.IsChangingView(), "her page in the book", step: 0.1f);
        Lobby.PopView();
        Until(() => Lobby.NowView() == View.research && !Lobby.IsChangingView(), "back at the desk", step: 0.1f);
        var desk = Loop.Scenes.Get<ResearchView>()!;
        desk.OnClickBottomButton(ResearchScript.KIND.BANNER);
        var card = desk.HeroList.RowOf(0)!.Get<ResearchPanel>("Study")!;
        card.OnClickReward();
        Until(() => card.DescText.Text.Contains("<color=violetD>"), "what the banner would boast of");
        desk.OnClickBottomButton(ResearchScript.KIND.HERO);
        Until(() => !IgnoreClicks.isOn, "the desk can be touched", step: 0.1f);
        Ui.Click("Study/ResearchButton");
        desk.OnClickBottomButton(ResearchScript.KIND.MOD); // Whoever has paid may look elsewhere.
        var newcomer = HeroData.GET(research.Reward)!;
        Until(() => Ui.Reaches("Again/Along"), "she steps into the light", step: 0.1f);
        Assert.That((newcomer.IsOwn, Loop.Scenes.Find("Inside/Speech/Words")!.Get<Label>()!.Text, RecordManager.Instance.isKindNew(RecordManager.Kind.Hero)),
            Is.EqualTo((true, newcomer.UNIT_SCRIPT.hero_speech1, true)));
        var lineup = LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: true)!;
        string offered = Loop.Scenes.Find("Resting/Who")!.Get<Label>()!.Text;
        // Single throws unless exactly one name in the line-up begins the offered text, so a name
        // that is the start of another's would fail here.
        var spared = lineup.Single(hero => offered.StartsWith(hero!.GetName()))!;
        Assert.That((spared.UNIT_SCRIPT.feature, spared.Rank), Is.EqualTo((Unit.FEATURE.ATTACK, lineup.Min(hero => hero!.Rank))),
            "others strike, too, and the player has raised one of them above him");
        Ui.Click("Resting/Five/HeroFace"); // The player wants another to rest.
        Ui.Click("Again/Along");
        Until(() => Shows("Again/Marching"), "she marches with the others", step: 0.1f);
        Ui.Click("Again/Ok");
        Until(() => LineupManager.Instance.GetLineupIndex(LineupManager.KIND.DEFENCE, newcomer.ID) >= 0, "on the bridge, too");
        Assert.That((research.IsComplete(), UserData.Instance.Gold), Is.EqualTo((true, 5000 - research.Gold)));
        Assert.That(TutorialManager.Instance.tutorialScript?.sort, Is.EqualTo(TutorialScript.SORT.GUIDE_RESEARCH_HERO_COMPELTE), "ten heroes were looked up");
        // Taken before signing in anew, to be compared with what the account holds afterwards.
        var first = (HeroData.GET(research.Reward)!.Rank, HeroData.GET(research.Reward)!.Item!.ID);
        SignInAnew();
        UserData.Instance.GetSprayCount(research.SprayID, out int left);
        // She must hold the last place in all three line-ups; in one of five that is index 4.
        foreach (var kind in (LineupManager.KIND[])[LineupManager.KIND.WORLD, LineupManager.KIND.LEAGUE, LineupManager.KIND.DEFENCE])
            Assert.That(LineupManager.Instance.GetLineupIndex(kind, research.Reward), Is.EqualTo(lineup.Length - 1), $"{kind}: tomorrow, too");
        // One spray of the two is left, and the price has gone from the gold only once.
        Assert.That((left, UserData.Instance.Gold, HeroData.GET(research.Reward)!.IsOwn,
            (HeroData.GET(research.Reward)!.Rank, HeroData.GET(research.Reward)!.Item!.ID)),
            Is.EqualTo((1, 5000 - research.Gold, true, first)));
    }

    [Test]
    public async Task What_a_study_has_explained_follows_it()
    {
        const int Explained = (int)TutorialScript.SORT.GUIDE_RESEARCH_HERO_COMPELTE;
        int column = Fablemarch.Content.Tables.GoalTables.Research.Column("tutorial_id");
        // Cells are split at bare commas, so the column index fits only if no earlier cell in her
        // row contains one.
        var rows = Loop.Assets.Text("tables/research.csv")!.Split('\n').Select(row => row.Split(',')).ToList();
        rows.Find(row => row[0] == $"{RedHood}")![column] = $"{Explained}";
        Directory.CreateDirectory(Path.Combine(FileInOutput.Folder, "own/tables"));
        File.WriteAllLines(Path.Combine(FileInOutput.Folder, "own/tables/research.csv"), rows.Select(row => string.Join(',', row)));
        Loop.Assets.Files = new LayeredFiles(new FolderFiles(Path.Combine(FileInOutput.Folder, "own")), Loop.Assets.Files);
        // The table was already read above, so the assets are forgotten once the new layer is in
        // place, and before Begin.
        Loop.Assets.Forget();

        await Begin();
        var research = ResearchScript.GET(RedHood)!;
        Give($"'$.Sprays', json('{{\"{research.SprayID}\":2}}'), '$.Gold', 5000, '$.Exp', 5000, '$.Stages[0].stage_now', 99");
        EnterView(View.research, "HERO");
        Ui.Click("Study/ResearchButton");
        Until(() => Ui.Reaches("Again/Ok"), "she has introduced herself", step: 0.1f);
        Ui.Click("Again/Ok");
        Until(() => TutorialManager.Instance.isPlayTutorial() && TutorialManager.Instance.getTutorialID() == Explained, "it is explained");
    }
}
