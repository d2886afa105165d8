/*
 * Plays a player's way through the lobby by clicks and drags, then compares what the views show
 * with the client's data and the stored account. Tests that need a special account edit it through
 * Change and sign in again, since the client learns of the edit only then. Until waits for a state
 * that a reply or a scene change brings, while Seconds lets an animation run for a set time. A
 * second sign-in near the end of a test throws the client's data away, so the assertions after it
 * see what the server kept.
 */
using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>The daily routine of a player: a stage on the map, the line-up, the battle and back.</summary>
public sealed class WorldMapTests : TwoDeviceBed
{
    static LineupManager Lineups => LineupManager.Instance;

    /// <summary>
    /// Resolved on each use instead of being stored, so it also works after a new sign-in or a
    /// return from the battle. The view has to exist by then, or the access fails.
    /// </summary>
    static WorldView Map => UIViewManager.Instance.GetUIView(View.world)!.Object.Get<WorldView>()!;

    static LineupView Camp => UIViewManager.Instance.GetUIView(View.lineup)!.Object.Get<LineupView>()!;

    /// <summary>
    /// The first owned hero outside the line-up. First throws when there is none, so tests call
    /// Join beforehand. The answer changes once that hero is lined up, which is why tests keep it
    /// in a local variable.
    /// </summary>
    static HeroData Newcomer =>
        HeroData.GET_HERO_DATAS().First(hero => hero.IsOwn && !Lineups.IsLineup(hero.ID, useSlot: false));

    /// <summary>
    /// A snapshot of the line-up in the client's data. Joining the numbers into text lets two plans
    /// be compared by content, and later moves can't alter a plan already taken.
    /// </summary>
    static (string Heroes, string Cells) Plan =>
        (string.Join(',', Lineups.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up),
            string.Join(',', Lineups.GetFormation(LineupManager.KIND.WORLD)));

    /// <summary>
    /// The cell in which the hero at this line-up position stands, used as the starting point of a
    /// drag. Positions run from 0 to 4.
    /// </summary>
    static int Cell(int position) => Lineups.GetFormation(LineupManager.KIND.WORLD)[position];

    /// <summary>
    /// The plan made in the line-up view is checked twice: against the fighters in the battle and,
    /// after a new sign-in, against what the server stored.
    /// </summary>
    [Test]
    public void Selected_heroes_fight_in_their_places_and_the_map_opens_at_the_last_stage()
    {
        // Without a sixth hero nobody would be left outside the line-up, and Newcomer would throw.
        Change(Join);
        DiscardDataAndSignIn();
        EnterView(View.main);
        Tap("Middle/World");
        Until(() => Shows(View.world), "the map");
        Tap("WorldStages/1");
        // Sorted by the left edge on the screen, so the comparison covers the visible order and
        // not the order of objects in the scene.
        var faces = FacesBelow(Map.HeroLineupController.LineupButton)
            .OrderBy(face => face.Object.Get<Rect>()!.ScreenBox().Left);
        Assert.That(faces.Select(face => face.Object.Part<Image>("Face").Sprite),
            Is.EqualTo(
                Lineups.GetLineup(LineupManager.KIND.WORLD, completed: true)!.Select(hero =>
                    HeroFace.GET_FACE_SPRITE(hero!.GetFace()))),
            "the first hero stands at the left, as in the line-up view");
        Tap("LineupButton");
        Until(() => Shows(View.lineup), "the line-up view");

        // Must be read before the clicks: once this hero is lined up, Newcomer no longer returns
        // him.
        var newcomer = Newcomer;
        // The hero at position 0 gives way to the newcomer, so his ID must be missing from the
        // plan later.
        int left = Lineups.GetLineup(LineupManager.KIND.WORLD, 0)!.ID;
        Ui.Click(FacesBelow(Camp.HeroList.Object).Find(face => face.heroData == newcomer)!, "OnClick");
        Seconds(0.2f);
        // The face is searched for again, so the second click reaches whichever object shows the
        // hero by now.
        Ui.Click(FacesBelow(Camp.HeroList.Object).Find(face => face.heroData == newcomer)!, "OnClick");
        Until(() => Lineups.GetLineup(LineupManager.KIND.WORLD, 0) == newcomer, "the hero is in the line-up");
        Seconds(0.5f);
        Tap("Signs/Formation");
        // Drags from the newcomer's present cell to cell 1. The formation holds one cell for each
        // line-up position, so its entry 0 has to become 1.
        DragHero(Cell(0), 1);
        Until(() => Lineups.GetFormation(LineupManager.KIND.WORLD)[0] == 1, "the hero has moved");
        var plan = Plan;
        // Split first, so that whole IDs are compared: in the joined text, 1 would also be found
        // inside 12.
        Assert.That(plan.Heroes.Split(','), Does.Contain($"{newcomer.ID}").And.Not.Contain($"{left}"));

        Tap("BattleStartButton");
        Until(() =>
            GameMaster.Instance.LoadedScene == GameMaster.SceneType.STAGE && GameMaster.Instance.isLoadingComplete,
            "the battle");
        // An empty place becomes 0 instead of being dropped, which keeps the others at their
        // positions in the joined text.
        var fighters = BattleStatistics.Fighters(bothSides: false)
            .Select(status => status == null ? 0 : status.GetHeroData().ID);
        var places = BattleContext.Field.placementmanager.GetHeroVecs();
        // The newcomer, moved to cell 1, has to stand further along X than the third hero and
        // further along Z than the second.
        Assert.That((string.Join(',', fighters), places[0].X > places[2].X, places[0].Z > places[1].Z),
            Is.EqualTo((plan.Heroes, true, true)), "positions follow the formation");

        Until(() => IsResultShown, "the result", step: 0.5f);
        Seconds(3);
        // The first battle is sometimes lost.
        if (BattleContext.Field.ResultUIManager.Object.Find("Campfire")!.Active) Tap("ToUnitButton");
        Tap("Buttons/Exit");
        Until(() => Shows(View.world), "the map again");
        // Leaving the battle has to open the page of stage 1 again, not just the bare map.
        Assert.That((Map.WorldStageInfo.Object.Active, GameMaster.Instance.SelectedStageID), Is.EqualTo((true, 1)));
        DiscardDataAndSignIn();
        Assert.That(Plan, Is.EqualTo(plan));
    }

    /// <summary>
    /// First the server refuses a change and the view must go back. Then two quick changes are
    /// accepted and must both be stored.
    /// </summary>
    [Test]
    public void Refused_or_late_lineup_change_is_not_shown()
    {
        EnterView(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD));
        Tap("Signs/Formation");
        var plan = Plan;
        // As if another device had sent the hero on an exploration.
        Change(account => account["Work"]!["exploration_hero"]![0] = int.Parse(plan.Heroes.Split(',')[0]));
        // The client hasn't signed in since the edit, so it still takes the hero for free and
        // sends the change. Only the server can refuse it.
        DragHero(Cell(0), 1);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the refusal");
        // Plan reads the client's data and Shown reads the grids. Both have to be back at the old
        // cells, because either could keep the refused move alone.
        Assert.That((Plan, Shown()), Is.EqualTo((plan, plan.Cells)));
        Tap("Answers/Ok");

        // Frees the hero again, so that the same drag is now accepted.
        Change(account => account["Work"]!["exploration_hero"]![0] = 0);
        DragHero(Cell(0), 1);
        DragHero(Cell(1), 2); // Within the half second that the request waits for further changes.
        // Positions 0 and 1 have moved to cells 1 and 2, while the other three heroes keep 17, 23
        // and 29.
        Until(() => Shown() == "1,2,17,23,29", "both heroes have moved");
        DiscardDataAndSignIn();
        Assert.That(Plan.Cells, Is.EqualTo("1,2,17,23,29"));
    }

    [Test]
    public void Path_to_the_next_stage_is_coloured_once()
    {
        EnterView(View.world);
        float before = Map.ClearedPath.Size.X;
        // Sets the progress in the client alone, without a sign-in. One more than the number of
        // sub-stages means that the stage is complete.
        UserData.Instance.SetStageNow(1, StageDataScript.GET(1)!.SubStageCount + 1);
        // The path is coloured when the map opens, so the map has to be left and entered again.
        Return();
        Seconds(0.5f);
        // Taken while the path is still growing. A width between the first and the last one proves
        // that it grows gradually.
        float half = Map.ClearedPath.Size.X;
        Seconds(3);
        float after = Map.ClearedPath.Size.X;
        Return();
        // The last width is read straight after the second return. It equals the final one only if
        // the path isn't coloured a second time.
        Assert.That((before < half, half < after, Map.ClearedPath.Size.X), Is.EqualTo((true, true, after)));

        // Waits for the main view before tapping, because the button that leads to the map is
        // there.
        void Return()
        {
            UIViewManager.Instance.GoMain();
            Until(() => Shows(View.main), "the main view");
            Tap("Middle/World");
            Until(() => Shows(View.world), "the map");
        }
    }

    [Test]
    public void All_stages_have_complete_pages_at_every_challenge_level()
    {
        Change(account =>
        {
            foreach (var stage in account["Stages"]!.AsArray())
            {
                stage!["stage_now"] = StageDataScript.GET((int)stage["id"]!)!.SubStageCount + 1;
                stage["s_f"] = new JsonArray(0, 0, 0, 0, 0, 0, 0, 0, 1); // Opens all levels.
            }
        });
        DiscardDataAndSignIn();
        EnterView(View.world);
        // Fixes the number of stages, so the loop below can't pass by running over a shortened
        // list.
        Assert.That(StageDataScript.GET_LIST(), Has.Length.EqualTo(15));
        foreach (var stage in StageDataScript.GET_LIST())
        {
            Seconds(0.6f); // The map moves to the stage before.
            Ui.Click($"WorldStages/{stage.ID}");
            for (int level = 0; level <= StageDataScript.CHALLENGE_MAX; level++)
            {
                // Touches are blocked for a while after a change of page or level, and a click in
                // that time wouldn't count.
                Until(() => !IgnoreClicks.isOn, "touches are possible");
                // A page opens at level 0 here, so the first round only checks it. Later rounds go
                // up by one level each.
                if (level > 0) Ui.Click(Map.WorldStageInfo, "OnClickUpgrade");
                Until(() => WorldStage.LevelOf(stage) == level, $"{stage.Name} at {100 + level} %");
                Assert.That(
                    Blank(Map.WorldStageInfo.Object)
                        .Concat(Blank(Map.HeroLineupController.Object.Find("LineupButton")!)), Is.Empty,
                        $"{stage.Name} at {100 + level} %");
                var page = Map.WorldStageInfo;
                // A hidden panel needs no icon, but a visible one without a sprite fails.
                Assert.That((page.Place.Sprite != null, !page.EnvPanel.Active || page.EnvIcon.Sprite != null),
                    Is.EqualTo((true, true)));
                // At level 0 there is no way down and no red title. Levels 1 to 8 have both
                // buttons and a red title. Level 9 has no way up and isn't red, because the last
                // entry of s_f marks it as won.
                Assert.That(
                    (page.DowngradeButton.Object.Active, page.UpgradeButton.Object.Active,
                        page.Title.Text.Contains("<color=red")),
                        Is.EqualTo((level > 0, level < 9, level is > 0 and < 9)),
                        "the level is marked until it is won");
            }
        }
    }

    [Test]
    public void Arrow_leads_to_no_challenge_level_that_cannot_be_played()
    {
        Change(account =>
        {
            // Stage 1 opens at level 4, as each step beyond SubStageCount + 1 adds one level.
            // Levels 1 to 4 are won, so 5 can be played but 6 can't.
            account["Stages"]![0]!["stage_now"] = StageDataScript.GET(1)!.SubStageCount + 5;
            account["Stages"]![0]!["s_f"] = new JsonArray(1, 1, 1, 1, 0, 0, 0, 0, 0);
        });
        DiscardDataAndSignIn();
        EnterView(View.world);
        Seconds(0.6f);
        Ui.Click("WorldStages/1");
        Until(() => !IgnoreClicks.isOn, "touches are possible");
        Ui.Click(Map.WorldStageInfo, "OnClickUpgrade");
        // Raw pointer events repeat the click at the same spot while touches are blocked. Ui.Click
        // would throw there instead of letting the game ignore it.
        Ui.Pointer.Down(Ui.Pointer.At);
        Ui.Pointer.Up(Ui.Pointer.At);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "a double click isn't refused");
        Until(() => WorldStage.LevelOf(StageDataScript.GET(1)!) == 5 && !IgnoreClicks.isOn, "105 %");
        Ui.Click(Map.WorldStageInfo, "OnClickUpgrade");
        // Level 6 stays closed until 5 is won, so this click brings a message that names 105 %.
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Does.Contain("105%"));
    }

    /// <summary>
    /// One hour brings one kind of item and 10 points, eight hours bring three and 80. The clock
    /// jumps between two sign-ins, as if the game had been closed.
    /// </summary>
    [TestCase("Short", 1, 10)]
    [TestCase("Long", 8, 80)]
    public void Exploration_ends_while_the_game_is_closed_and_is_paid_once(string way, int hours, int points)
    {
        Change(account =>
        {
            // Join comes before the loop, so the added hero gets the same values as the others.
            Join(account);
            account["Gold"] = 90_000;
            foreach (var node in account["Heroes"]!.AsArray()) (node!["r"], node["t"]) = (30, 30);
        });
        DiscardDataAndSignIn();
        var hero = Newcomer;
        EnterView(View.world, WorldView.BuildInitData(WorldView.View.exploration, (int)hero.UNIT_SCRIPT.race));
        // Faces without a hero are left out, since only filled ones can be sent away.
        var free = FacesBelow(Map.Object).FindAll(face => face.heroData != null);
        Assert.That(free.Select(face => face.heroData), Is.EqualTo(new[] { hero }), "only this hero is free");
        var pay = GameContent.Find().Economy.exploration;
        // The averages are cut to whole numbers, as the constants in the guide are integers.
        Assert.That((HeroExplorationStart.ShortChips, HeroExplorationStart.LongChips),
            Is.EqualTo(((int)pay.chip_short.Average(), (int)pay.chip_long.Average())),
            "the guide names what a hero really brings");
        Ui.Click(free[0], "OnClick");
        Seconds(0.4f);
        Tap(way);
        Tap("Yes");
        Until(() => HeroData.GET(hero.ID)!.IsWork(), "the exploration has started");

        Loop.Clock.Utc = Loop.Clock.Utc.AddHours(hours);
        DiscardDataAndSignIn();
        EnterView(View.world, WorldView.BuildInitData(WorldView.View.exploration, (int)hero.UNIT_SCRIPT.race));
        Tap("RewardButton");
        Until(() => Loop.Scenes.Get<PopupReward>() != null, "the found items");
        var books = new List<PopupRewardItem>();
        Loop.Scenes.Get<PopupReward>()!.Object.CollectBelow(books);
        Assert.That((books.Count, HeroData.GET(hero.ID)!.IsWork(), Points()),
            Is.EqualTo((hours == 1 ? 1 : 3, false, points)));
        // Stays null until the reply arrives, which tells a refusal (false) from a missing answer.
        bool? again = null;
        HeroExplorationEnd.Request(1, reply => again = reply.IsSucceed());
        Until(() => again != null, "the second request");
        // The refused request must also leave the points unchanged, or the reward would have been
        // paid twice.
        Assert.That((again, Points()), Is.EqualTo((false, points)));
    }

    /// <summary>
    /// IsOpen is tested first, so that the lobby's manager isn't asked while another scene is
    /// loaded. A view counts only after its transition and the loading have ended.
    /// </summary>
    static bool Shows(View view) =>
        UIViewManager.IsOpen && UIViewManager.Instance.NowView() == view && !UIViewManager.Instance.IsChangingView()
        && GameMaster.Instance.isLoadingComplete;

    /// <summary>Names of empty labels, and of portraits without a hero.</summary>
    static IEnumerable<string> Blank(SceneObject page)
    {
        // Both kinds of gaps go into one list, so a complete page gives an empty list and a failed
        // test prints the names of the gaps.
        var (labels, faces) = (new List<Label>(), new List<Portrait>());
        page.CollectBelow(labels);
        page.CollectBelow(faces);
        return [.. labels.Where(label => label.DisplayedText == "").Select(label => label.Object.Name),
            .. faces.Where(face => face.Figure == "").Select(face => face.Object.Name)];
    }

    static List<HeroFace> FacesBelow(SceneObject place)
    {
        var faces = new List<HeroFace>();
        place.CollectBelow(faces);
        return faces;
    }

    /// <summary>The cells of the shown formation, in the order of the line-up.</summary>
    static string Shown()
    {
        // Takes the heroes from the client's line-up but their cells from the grids on the screen.
        // Grids with a hidden face are skipped, since they may still hold an old figure. A hero
        // without a grid makes the helper fail instead of leaving a gap.
        var grids = new List<FormationGrid>();
        Camp.FormationPanel.GridPanel.Object.CollectBelow(grids);
        return string.Join(',',
            from position in Enumerable.Range(0, 5)
                let face = Lineups.GetLineup(LineupManager.KIND.WORLD, position)!.GetFace()
                select grids.Find(grid =>
                    grid.HeroFaceImage.Object.Active && grid.HeroFaceImage.Figure == face)!.Index);
    }

    /// <summary>Adds a sixth hero to the account.</summary>
    static void Join(JsonNode account)
    {
        // The copy is needed because a JSON node can have only one parent: adding the first hero
        // himself would throw. The new ID makes the copy a different hero.
        var heroes = account["Heroes"]!.AsArray();
        var newcomer = heroes[0]!.DeepClone();
        newcomer["id"] = StageUnitScript.GET("hare")!.id;
        heroes.Add(newcomer);
    }

    static int Points()
    {
        // Uses Change only to read. The value is right because the callback has run by the time
        // Change returns.
        int points = 0;
        Change(account => points = (int)account["Today"]!["TreasurePoints"]!);
        return points;
    }
}
