/*
 * Operates the line-up view with clicks and drags and compares the result with what LineupManager
 * holds. Position i of a line-up belongs to position i of its formation, so a hero changes his
 * cell either by a new cell number or by trading places with another member. Changes are confirmed
 * by the server later, hence the calls of Settle between an action and its check. Where a test
 * signs in again after discarding its data, it proves that the server has stored the change. Most
 * tests begin with Enter, or with SignInAs followed by EnterView.
 */
using System.Text.Json.Nodes;
using static Fablemarch.Game.LineupManager;

namespace Fablemarch.Lobby.Tests;

/// <summary>The line-up view: members, formation, chain attack and recommended line-ups.</summary>
public sealed class LineupViewTests : TwoDeviceBed
{
    static LineupManager Lineups => LineupManager.Instance;

    /// <summary>
    /// Looked up at each use rather than stored, so that a test which signs in again doesn't hold
    /// on to an earlier view.
    /// </summary>
    static LineupView Camp => UIViewManager.Instance.GetUIView(View.lineup)!.Object.Get<LineupView>()!;

    /// <summary>
    /// The account is changed first, because the game learns of the new values through the sign-in
    /// that follows. The rank matters to the tests: 30 opens chain attacks.
    /// </summary>
    void Enter(KIND kind, int rank)
    {
        Change(account =>
        {
            foreach (var hero in account["Heroes"]!.AsArray()) hero!["r"] = rank;
        });
        DiscardDataAndSignIn();
        EnterView(View.lineup, LineupView.BuildInitData(kind));
    }

    /// <summary>Returns the visible face of a hero in a list.</summary>
    static SceneObject FaceOf(HeroData hero, HeroListForPanel list)
    {
        var faces = new List<HeroFace>();
        list.Object.CollectBelow(faces);
        // A list may filter heroes by race, so a missing face fails here with the hero's name
        // rather than later with a null.
        var shown = faces.Find(face => face.heroData == hero);
        Assert.That(shown != null, $"{hero} is not listed");
        return shown!.Object;
    }

    /// <summary>
    /// Returns a copy, so that a test can swap its entries to build the expected line-up without
    /// touching the manager's array.
    /// </summary>
    static int[] Five(KIND kind) => [.. Lineups.GetLineupInfo(kind)!.line_up];

    /// <summary>
    /// Waits for the callback of WhenSettled. Reading a line-up without this could show a state
    /// that the server has yet to confirm.
    /// </summary>
    void Settle()
    {
        bool isSettled = false;
        Lineups.WhenSettled(_ => isSettled = true);
        Until(() => isSettled, "the server has answered");
    }

    [Test]
    public void Two_heroes_can_swap_places_and_keep_the_selected_chain_attack()
    {
        Enter(KIND.WORLD, rank: 30);
        Ui.Click(Camp, "OnClickChainAttackSetting");
        var endings = new List<ChainAttackSet>();
        Camp.ChainAttackController.Object.CollectBelow(endings);
        Assert.That(endings, Has.Count.GreaterThan(1));
        Ui.Click(endings[^1].Object);
        Settle();
        int[] chosen = [.. Lineups.GetChainAttack(KIND.WORLD)];
        // Clicking the last entry must choose the last set, with 0 for an empty position, and must
        // also close the chooser.
        Assert.That((chosen, Camp.ChainAttackController.Object.Active),
            Is.EqualTo(
                (LineupManager.ChainAttackSets(Lineups.GetLineup(KIND.WORLD, completed: false))[^1].Select(hero =>
                    hero?.ID ?? 0).ToArray(), false)));

        int[] lineup = Five(KIND.WORLD);
        Camp.HeroList.SelectHeroFromData(HeroData.GET(lineup[3]));
        // Marks the card at index 1 as the place to fill. The hero from index 3 is then chosen
        // twice, once to select him and once to place him, and since he is already a member, the
        // two trade places.
        Ui.Click(Camp.LineupPanel.Infos.Object.Children[1].Get<HeroPRT>()!, "OnClick");
        Camp.HeroList.SelectHeroFromData(HeroData.GET(lineup[3]));
        Camp.HeroList.SelectHeroFromData(HeroData.GET(lineup[3]));
        Settle();
        (lineup[1], lineup[3]) = (lineup[3], lineup[1]);
        Assert.That(Five(KIND.LEAGUE), Is.EqualTo(lineup),
            "a line-up that was never changed follows that of the world map");
        // Both the order and the chosen chain attack must come back from the server.
        DiscardDataAndSignIn();
        Assert.That((string.Join(',', Five(KIND.WORLD)), Lineups.GetChainAttack(KIND.WORLD)),
            Is.EqualTo((string.Join(',', lineup), chosen)));
    }

    [Test]
    public void Hero_dragged_to_a_card_takes_its_position_in_the_lineup()
    {
        Enter(KIND.WORLD, rank: 30);
        int[] lineup = Five(KIND.WORLD);
        // The fifth hero goes to the third card, and the hero who was there takes the fifth place.
        Drag(FaceOf(HeroData.GET(lineup[4])!, Camp.HeroList), CardAt(2));
        Settle();
        (lineup[2], lineup[4]) = (lineup[4], lineup[2]);
        Assert.That(Five(KIND.WORLD), Is.EqualTo(lineup));
        Drag(CardAt(2), CardAt(0));
        Settle();
        (lineup[0], lineup[2]) = (lineup[2], lineup[0]);
        Assert.That(Five(KIND.WORLD), Is.EqualTo(lineup), "dragged from another card");
        // The viewer is no place in the line-up, so the order stays and the picture that followed
        // the pointer disappears.
        Drag(CardAt(0), Camp.HeroViewer.Object);
        Settle();
        Assert.That((string.Join(',', Five(KIND.WORLD)), Camp.DraggedHero.Object.Active),
            Is.EqualTo((string.Join(',', lineup), false)), "dropped elsewhere, he returns");

        static SceneObject CardAt(int position) => Camp.LineupPanel.Infos.Object.Children[position];

        void Drag(SceneObject from, SceneObject to)
        {
            // Both centres are read before the press, so that nothing that moves during the drag
            // can shift the target.
            var (start, end) = (from.Get<Rect>()!.ScreenBox().Center, to.Get<Rect>()!.ScreenBox().Center);
            Ui.Pointer.Down(start);
            // The pointer covers the way in five steps with a frame after each, at 0.2, 0.4 and so
            // on up to 1, so that the view sees a drag and not a jump.
            for (int i = 1; i <= 5; i++)
            {
                Ui.Pointer.Move(Vector2.Lerp(start, end, i / 5f));
                Frame();
            }
            Ui.Pointer.Up(end);
            Seconds(0.3f);
        }
    }

    [Test]
    public void Arrow_beside_the_shown_hero_raises_him_and_a_hero_who_has_left_is_not_shown()
    {
        Enter(KIND.WORLD, rank: 30);
        var shown = HeroData.GET(Five(KIND.WORLD)[3])!;
        Camp.HeroList.SelectHeroFromData(shown);
        Ui.Click("LineupView/Left/ToUpgrade");
        // NowView may name the new view while the change is still running, so both conditions are
        // needed before the screen is used.
        Until(() => UIViewManager.Instance.NowView() == View.hero && !UIViewManager.Instance.IsChangingView(),
            "the hero's screen", step: 0.1f);
        Assert.That(Loop.Scenes.Get<HeroBookView>()!.LastUpdateHeroData, Is.EqualTo(shown));
        shown.IsOwn = false; // As after he was combined with others.
        Ui.Press(Key.Back);
        Until(() => UIViewManager.Instance.NowView() == View.lineup && !UIViewManager.Instance.IsChangingView(),
            "the lineup", step: 0.1f);
        // The hero selected before is no longer owned, so the view must have moved its selection
        // to another one.
        Assert.That(Camp.HeroList.SelectedHeroFace!.heroData!.IsOwn);
    }

    [TestCase(true)]
    [TestCase(false)]
    public void Arrow_beside_a_hero_opens_his_page_with_a_list_that_contains_him(bool isInLineup)
    {
        SignInAs("OwlAtNoon");
        int[] lineup = Five(KIND.WORLD);
        // The last owned hero who is in the line-up or outside it, as the case demands.
        var hero = HeroData.HEROES_LIST.Last(one => one.IsOwn && lineup.Contains(one.ID) == isInLineup);
        EnterView(View.hero, HeroBookView.HubInitData);
        // Picks a race that isn't his, so that the hero page is left with a filter that hides him:
        // a hero of HISTORY gets MYTHOLOGY, and any other gets HISTORY.
        var others = hero.UNIT_SCRIPT.race == Unit.RACE.HISTORY ? Unit.RACE.MYTHOLOGY : Unit.RACE.HISTORY;
        Ui.Click($"ButtonsForDefault/ButtonDefault{(int)others}"); // The list still shows them on the next visit.
        EnterView(View.lineup, LineupView.BuildInitData(KIND.WORLD));
        Ui.Click(FaceOf(hero, Camp.HeroList));
        Ui.Click("LineupView/Left/ToUpgrade");
        Until(() => UIViewManager.Instance.NowView() == View.hero && !UIViewManager.Instance.IsChangingView(),
            "the hero's screen", step: 0.1f);
        var screen = Loop.Scenes.Get<HeroBookView>()!;
        Assert.That((screen.LastUpdateHeroData, FaceOf(hero, screen.HeroList).Find("Border")!.Active),
            Is.EqualTo((hero, true)));
        // For a member, the hero page lists the line-up he came from. For others it shows no
        // line-up, which is null.
        Assert.That(screen.HeroList.ShownLineup, Is.EqualTo(isInLineup ? KIND.WORLD : (KIND?)null));
    }

    [Test]
    public void Line_under_the_lineup_says_that_a_replaced_hero_has_changed_the_chain_attack()
    {
        SignInAs("OwlAtNoon");
        EnterView(View.lineup, LineupView.BuildInitData(KIND.WORLD));
        Ui.Click(Camp, "OnClickChainAttackSetting");
        var endings = new List<ChainAttackSet>();
        Camp.ChainAttackController.Object.CollectBelow(endings);
        Ui.Click(endings[^1].Object);
        Settle();
        int[] chosen = [.. Lineups.GetChainAttack(KIND.WORLD)];
        // The player chose this chain attack himself, so the line doesn't present it as new.
        Assert.That(Camp.Tellers.Text, Is.EqualTo(ChainAttackController.NoticeOf(chosen, isNew: false)));
        int[] lineup = Five(KIND.WORLD);
        int other = HeroData.HEROES_LIST.First(hero => hero.IsOwn && !lineup.Contains(hero.ID)).ID;
        // The fifth hero is replaced and then brought back. The members end up as before, but the
        // chain attack chosen by hand is lost on the way, and that is what the line must report.
        foreach (int id in (int[])[other, lineup[4]])
        {
            // The place is selected again in each round, because a hero who joins can move the
            // selection on.
            Ui.Click(Camp.LineupPanel.Infos.Object.Children[4].Get<HeroPRT>()!, "OnClick");
            for (int i = 0; i < 2; i++) Camp.HeroList.SelectHeroFromData(HeroData.GET(id));
            Settle();
        }
        Assert.That(Five(KIND.WORLD), Is.EqualTo(lineup));
        int[] chain = Lineups.GetChainAttack(KIND.WORLD);
        Assert.That(chain, Is.Not.EqualTo(chosen));
        Assert.That(Camp.Tellers.Text, Is.EqualTo(ChainAttackController.NoticeOf(chain, isNew: true)));
    }

    /// <summary>
    /// Places count from 0. The hero joins at 1, so the selection goes to 2 unless the player has
    /// picked 4 in the meantime.
    /// </summary>
    [TestCase(false, 2, TestName = "Next free place is selected after a hero has joined")]
    [TestCase(true, 4, TestName = "Place that the player selects before the server answers stays selected")]
    public void Selected_place(bool selectsAnother, int expected)
    {
        Enter(KIND.WORLD, rank: 1);
        int[] lineup = Five(KIND.WORLD);
        // A 0 marks a free place. This empties all but the first place in the game's own data,
        // without a request to the server.
        Lineups.GetLineupInfo(KIND.WORLD)!.line_up = [lineup[0], 0, 0, 0, 0];
        Select(1);
        for (int i = 0; i < 2; i++) Ui.Click(FaceOf(HeroData.GET(lineup[1])!, Camp.HeroList));
        // Must come before Settle, as the case is about a selection made while the answer is
        // pending.
        if (selectsAnother) Select(4);
        Settle();
        Seconds(0.1f);
        Assert.That(Five(KIND.WORLD), Is.EqualTo(new[] { lineup[0], lineup[1], 0, 0, 0 }));
        // The index is that of the first place with a visible border, or -1 if none has one.
        Assert.That(Places.FindIndex(place => place.Part("Border").Active), Is.EqualTo(expected));

        void Select(int place) => Ui.Click(Places[place].Get<HeroPRT>()!, "OnClick");
    }

    static List<SceneObject> Places => [.. Camp.LineupPanel.Infos.Object.Children];

    /// <summary>
    /// The first, a middle and the last of the ten sets, so that the list has to be scrolled by
    /// different amounts.
    /// </summary>
    [TestCase(0)]
    [TestCase(4)]
    [TestCase(9)]
    public void Selected_chain_attack_is_scrolled_into_view(int which)
    {
        Enter(KIND.WORLD, rank: 30);
        // By their chain attack positions, two of them start, two continue and one finishes.
        int[] lineup = [1, 2, 3, 7, 5];
        // Ownership and rank are set in the game's data, since the account needn't contain these
        // five heroes.
        foreach (int id in lineup) (HeroData.GET(id)!.IsOwn, HeroData.GET(id)!.Rank) = (true, 30);
        Lineups.GetLineupInfo(KIND.WORLD)!.line_up = [.. lineup];
        var ending = ChainAttackSets(Lineups.GetLineup(KIND.WORLD, completed: false))[which];
        // The set is stored before the chooser opens, because it is the opening that must scroll
        // to it.
        Lineups.SetChainAttack(KIND.WORLD, string.Join(',', ending.Select(hero => hero?.ID ?? 0)));
        Ui.Click(Camp, "OnClickChainAttackSetting");
        Seconds(0.1f);
        var endings = new List<ChainAttackSet>();
        Camp.ChainAttackController.Object.CollectBelow(endings);
        var view = Camp.ChainAttackController.View.Rect.ScreenBox();
        var row = endings[which].Object.Get<Rect>()!.ScreenBox();
        // Screen heights grow upwards, so the row is fully visible if its bottom isn't below that
        // of the view and its top isn't above. The rows have the same order as ChainAttackSets,
        // which lets one index serve for both.
        Assert.That((endings.Count, endings[which].Used.Active, row.Bottom >= view.Bottom, row.Top <= view.Top),
            Is.EqualTo((10, true, true, true)));
    }

    [Test]
    public void Middle_cell_is_reserved_in_a_summon_formation_and_a_hero_dropped_on_another_swaps_places()
    {
        Enter(KIND.SUMMON, rank: 1);
        Ui.Click(Camp, "OnClickFormation");
        Seconds(0.2f);
        int[] lineup = Five(KIND.SUMMON), cells = [.. Lineups.GetFormation(KIND.SUMMON)];
        // Cell 17 is the middle of the 35 cells. The hero must return to his own.
        DragHero(cells[4], 17);
        Settle();
        Assert.That(Lineups.GetFormation(KIND.SUMMON), Is.EqualTo(cells));
        // The cells keep their order and the heroes trade places: A, B, C, D, E becomes E, B, C,
        // D, A, so that E now stands on the first cell.
        DragHero(cells[4], cells[0]);
        Settle();
        (lineup[0], lineup[4]) = (lineup[4], lineup[0]);
        Assert.That((Five(KIND.SUMMON), Lineups.GetFormation(KIND.SUMMON)), Is.EqualTo((lineup, cells)));
    }

    [TestCase(Drop.Outside)]
    [TestCase(Drop.OnHisOwnCell)]
    [TestCase(Drop.OnAFreeCell)]
    [TestCase(Drop.OnAnotherHero)]
    public void Hero_who_was_dragged_is_marked_and_is_the_one_who_is_replaced(Drop drop)
    {
        SignInAs("OwlAtNoon");
        EnterView(View.lineup, LineupView.BuildInitData(KIND.WORLD));
        Ui.Click(Camp, "OnClickFormation");
        Seconds(0.2f);
        int[] lineup = Five(KIND.WORLD), cells = Lineups.GetFormation(KIND.WORLD);
        switch (drop)
        {
            case Drop.Outside:
                DragHero(cells[2], new Vector2(0, -1000));
                break;
            case Drop.OnHisOwnCell:
                // A shift of 12 stays within the cell, so this drag moves nobody but still selects
                // the hero.
                DragHero(cells[2], new Vector2(12, 0));
                break;
            case Drop.OnAFreeCell:
                // The first of the 35 cells on which no member stands.
                DragHero(cells[2], Enumerable.Range(0, 35).First(cell => !cells.Contains(cell)));
                break;
            case Drop.OnAnotherHero:
                DragHero(cells[2], cells[3]);
                break;
        }
        Settle();
        // He is identified by his face, because after a swap with another hero he is at index 3
        // and no longer at 2.
        Assert.That(Marked(), Is.EqualTo(HeroData.GET(lineup[2])!.GetFace()));

        var other = HeroData.HEROES_LIST.First(hero => hero.IsOwn && !lineup.Contains(hero.ID));
        for (int i = 0; i < 2; i++) Ui.Click(FaceOf(other, Camp.HeroList));
        Settle();
        // Except ignores the order, so the result is the hero who left, even if the drag swapped
        // two members before.
        Assert.That(lineup.Except(Five(KIND.WORLD)), Is.EqualTo([lineup[2]]));
        Assert.That(Marked(), Is.EqualTo(other.GetFace()));

        static string? Marked()
        {
            var grids = new List<FormationGrid>();
            Camp.FormationPanel.GridPanel.Object.CollectBelow(grids);
            // Returns the face on the first cell with a visible border, or null if no cell is
            // marked.
            return grids.Find(grid => grid.HeroBorderImage.Active)?.HeroFaceImage.Figure;
        }
    }

    [Test]
    public void Hero_who_returns_to_the_lineup_does_not_slide_from_his_former_cell()
    {
        SignInAs("OwlAtNoon");
        EnterView(View.lineup, LineupView.BuildInitData(KIND.WORLD));
        Ui.Click(Camp, "OnClickFormation");
        Seconds(0.2f);
        int[] cells = [.. Lineups.GetFormation(KIND.WORLD)];
        // The hero at index 2 is taken here first, which makes this the former cell that he must
        // not slide from later.
        int free = Enumerable.Range(0, 35).First(cell => !cells.Contains(cell));
        DragHero(cells[2], free);
        Settle();

        var hero = HeroData.GET(Five(KIND.WORLD)[2])!;
        DragHero(free, new Vector2(12, 0)); // Selects him.
        Replace(HeroData.HEROES_LIST.First(other => other.IsOwn && !Five(KIND.WORLD).Contains(other.ID)));
        // The substitute carries the place back to its first cell, so the hero returns to a
        // different cell from the one he left.
        DragHero(free, cells[2]);
        Settle();
        // Gives the slide of the substitute time to end, so that it can't be mistaken for one of
        // the returning hero.
        Seconds(0.5f);
        Replace(hero);
        var place = Camp.FormationPanel.GridPanel.Object.Children[cells[2]].Get<FormationGrid>()!.Hero;
        // False both when there is no SlideIn and when there is one that is disabled.
        Assert.That(place.Get<SlideIn>() is { Enabled: true }, Is.False);

        void Replace(HeroData next)
        {
            for (int i = 0; i < 2; i++) Ui.Click(FaceOf(next, Camp.HeroList));
            // Waits in steps of a single frame, so that the check comes right after he joins,
            // while a slide would still be running.
            Until(() => Five(KIND.WORLD)[2] == next.ID, $"{next} has joined", step: FrameTime);
        }
    }

    /// <summary>
    /// The two pauses and three grabbing points combine to six cases. With a pause of 0 the press,
    /// move and release follow each other without any time between them.
    /// </summary>
    [Test]
    public void Hero_is_moved_wherever_he_is_grabbed_and_however_few_pictures_are_drawn(
        [Values(0, 0.2f)] float pause, [Values("tile", "corner", "head")] string grabbed)
    {
        SignInAs("OwlAtNoon");
        EnterView(View.lineup, LineupView.BuildInitData(KIND.WORLD));
        Ui.Click(Camp, "OnClickFormation");
        Seconds(0.2f);
        int[] cells = [.. Lineups.GetFormation(KIND.WORLD)];
        // The hero on the highest cell stands in front, so no other face covers the point where he
        // is grabbed.
        int from = cells.Max(), to = Enumerable.Range(0, 35).Last(cell => !cells.Contains(cell));
        var list = Camp.HeroList.Object.Part<ScrollArea>("HeroFaceView");
        // An offset other than 0 makes it noticeable if the drag scrolls the list or resets it.
        var offset = list.Offset = new(0, 40);
        // The head lies 60 above the centre of the cell, so the hero must be found by his picture
        // as well as by his tile.
        Ui.Pointer.Down(PlaceOf(from) + grabbed switch
        {
            "corner" => new(30, -20),
            "head" => new Vector2(0, 60),
            _ => default,
        });
        Loop.Advance(pause);
        Ui.Pointer.Move(PlaceOf(to) + new Vector2(5, 5));
        Loop.Advance(pause);
        Ui.Pointer.Up(PlaceOf(to));
        Settle();
        // His place in the line-up stays the same and its cell number changes, while the other
        // four keep theirs.
        cells[Array.IndexOf(cells, from)] = to;
        Assert.That((string.Join(' ', Lineups.GetFormation(KIND.WORLD)), list.Offset),
            Is.EqualTo((string.Join(' ', cells), offset)), "his card was visible, so the list needn't scroll");

        static Vector2 PlaceOf(int cell) =>
            Camp.FormationPanel.GridPanel.Object.Children[cell].Get<Rect>()!.ScreenBox().Center;
    }

    [Test]
    public void Lineup_tells_that_it_follows_the_world_map_until_it_is_changed()
    {
        Enter(KIND.LEAGUE, rank: 1);
        string before = Hint();
        Ui.Click(Camp, "OnClickFormation");
        Seconds(0.2f);
        // Moving one hero to cell 0 is enough to make this line-up independent of the world map.
        DragHero(Lineups.GetFormation(KIND.LEAGUE)[0], 0);
        Settle();
        string changed = Hint();
        // The line must stay empty after a new sign-in, which shows that the independence was
        // stored.
        DiscardDataAndSignIn();
        EnterView(View.lineup, LineupView.BuildInitData(KIND.LEAGUE));
        string later = Hint();
        EnterView(View.lineup, LineupView.BuildInitData(KIND.WORLD));
        // The last Hint is read here, while the view shows the world map, whose line says that
        // others follow it.
        Assert.That((before, changed, later, Hint()),
            Is.EqualTo((Lang.MSG("LINEUP_FOLLOWS"), "", "", Lang.MSG("LINEUP_LEADS"))));

        string Hint()
        {
            Seconds(0.1f);
            return Camp.Followers.Text;
        }
    }

    [Test]
    public void Recommended_lineup_belongs_to_the_selected_hero_and_needs_owned_heroes()
    {
        Enter(KIND.SUMMON, rank: 1);
        Ui.Click(Camp, "OnClickRecommendInfo");
        var (panel, stranger) = (Camp.RecommendPanel, HeroData.GET_HERO_DATAS().First(hero => !hero.IsOwn));
        int own = Five(KIND.SUMMON)[1];
        panel.SetData(KIND.SUMMON, HeroData.GET(own)!);
        // No time passes between the calls, so an answer for the first hero must not replace what
        // belongs to the second.
        panel.SetData(KIND.SUMMON, stranger); // The response for the first hero is still to come.
        Until(() => panel.HeroRank.Text != "", "the recommendation");
        Seconds(1);
        Ui.Click(panel.Popular.Faces.Object.Children[0]); // A touch on any of its heroes selects the lineup.
        // The popular line-up can be selected, but it contains a hero who isn't owned and so can't
        // be saved.
        Assert.That(
            (panel.Popular.Heroes.Contains(stranger.ID), panel.Popular.Object.Get<Image>()!.Sprite!.Name,
                panel.FormationSaveButton.Usable), Is.EqualTo((true, "list/row_on", false)));
    }

    [Test]
    public void Question_before_a_recommended_lineup_is_saved_names_a_hero_who_is_far_behind()
    {
        const int Yeti = 7;
        Change(account =>
        {
            var heroes = account["Heroes"]!.AsArray();
            var others = RecommendLineupScript.GET_RECOMMEND_LINEUP(Yeti, KIND.LEAGUE)!.Where(id =>
                !heroes.Any(hero => (int)hero!["id"]! == id));
            // The list is built in full before heroes are added, because its filter reads the same
            // array that the loop below extends.
            JsonNode[] added = [.. others.Select(id => new JsonObject { ["id"] = id, ["r"] = 31, ["t"] = 31 })];
            // Runs before the newcomers are added, so that they keep 31 while the others get 63.
            // The question can then be checked for both numbers.
            foreach (var hero in heroes) hero!["r"] = 63;
            foreach (var hero in added) heroes.Add(hero);
        });
        DiscardDataAndSignIn();
        EnterView(View.lineup, LineupView.BuildInitData(KIND.LEAGUE));
        Ui.Click(Camp, "OnClickRecommendInfo");
        Camp.RecommendPanel.SetData(KIND.LEAGUE, HeroData.GET(Yeti)!);
        Seconds(1);
        var levels = new List<Label>();
        Camp.RecommendPanel.Recommended.Object.CollectBelow(levels);
        Assert.That(levels.Select(label => label.Text), Does.Contain(Lang.Format("HERO_RANK_NUMBER", 31)));
        Ui.Click(Camp.RecommendPanel, "OnClickSave");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the question");
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Does.Contain("31").And.Contain("63"));
    }

    /// <summary>
    /// A new value needs its own branch in the switch of the drag test, since without one no hero
    /// is dragged or selected.
    /// </summary>
    public enum Drop
    {
        Outside,
        OnHisOwnCell,
        OnAFreeCell,
        OnAnotherHero,
    }
}
