/*
 * Drives the hero view against a real server and checks that client, server and battle agree about
 * a hero. A test edits the account either with ChangeAndSignIn, after which the client has the new
 * values, or with Change, which the client doesn't notice, so that its next request can be
 * refused. Most tests then call Open, which puts a copy of the hero screen into the scene and
 * keeps it in screen for the steps that follow. Responses arrive later, so the tests wait with
 * Until for the expected state. Signing in again with local data discarded shows what the server
 * has stored.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The hero view with a real server: upgrades and equipment are the same on both sides.</summary>
public sealed class HeroScreenTests : AccountBed
{
    /// <summary>
    /// Enough gold that the price doesn't limit a test. The back key case also subtracts one price
    /// from it to prove that a single try was paid.
    /// </summary>
    const int Rich = 9_000_000;

    HeroBookView screen = null!;
    int[] lineup = [];

    static HeroData Shown(int id) => HeroData.GET(id)!;

    [SetUp]
    public async Task Register()
    {
        await Begin();
        // The tests rely on the account storing its heroes in the order of this lineup: they edit
        // $.Heroes[0] and then look at lineup[0].
        lineup = LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up;
    }

    [Test]
    public void Upgraded_and_equipped_hero_appears_so_in_the_battle()
    {
        // Needs a hero with at least one skin in the lineup. Array.Find returns 0 if there is
        // none, and the next lookup would then work with an id that isn't in the lineup.
        int id = Array.Find(lineup, hero => SkinScript.GET_LIST_FROM_HERO(hero).Count > 0),
            skin = SkinScript.GET_LIST_FROM_HERO(id)[0].ID;
        ChangeAndSignIn(
            $"'$.Gold', {Rich}, '$.Chip', 90000, '$.Skins', json('[{skin}]'), '$.Sprays', json('{{\"3\":1}}')");
        EnterView(View.main);
        RecordManager.Instance.SetCheckNewItem(RecordManager.Kind.Hero, lineup[^1]);
        Tap("Heroes");
        Until(() => UIViewManager.Instance.NowView() == View.hero && !UIViewManager.Instance.IsChangingView(),
            "the hero view");
        screen = UIViewManager.Instance.GetUIView(View.hero)!.Object.Get<HeroBookView>()!;
        Assert.That((screen.LastUpdateHeroData!.ID, RecordManager.Instance.isKindNew(RecordManager.Kind.Hero)),
            Is.EqualTo((lineup[^1], false)), "a new hero is shown first and then isn't new any more");
        screen.HeroList.SelectHeroFromData(Shown(id));
        Tap("SlotsPanel/Mods/ModSlot4"); // A locked slot leads to the upgrades.
        // Eleven taps plan the way from rank 1 to 12. Nothing is sent until Apply, so the whole
        // step is one upgrade.
        for (int i = 1; i < 12; i++) Tap("UpgradeUI/RankUp");
        Tap("UpgradePanel/Buttons/Apply");
        Until(() => Shown(id).Rank == 12, "the upgrade");
        Seconds(0.2f);
        Assert.That(screen.HeroInfoPanels.SkillPanel.SkillName.DisplayedText,
            Does.StartWith(Shown(id).GetAdditionalSkill1().SkillName), "the new skill is shown");
        var other = Shown(Array.Find(lineup, hero => hero != id));
        Assert.That(IgnoreClicks.isOn, Is.False, "the next upgrade needn't wait for the animation");
        screen.HeroList.SelectHeroFromData(other);
        Seconds(0.1f);
        Assert.That(screen.HeroInfoPanels.MainButton.On, "the next hero has learned nothing");
        int rank = other.Rank;
        // From here the test doesn't wait for responses: one rank for the other hero, then eight
        // taps from 12 to 20 for the first, and after Apply one more tap that only plans 21. The
        // check below proves that late responses neither mix up the heroes nor reset the plan.
        Tap("UpgradeUI/RankUp");
        Tap("UpgradePanel/Buttons/Apply");
        screen.HeroList.SelectHeroFromData(Shown(id));
        for (int i = 12; i < 20; i++) Tap("UpgradeUI/RankUp");
        Tap("UpgradePanel/Buttons/Apply");
        Tap("UpgradeUI/RankUp");
        SecondsOnline(0.5f);
        Assert.That((other.Rank, Shown(id).Rank, screen.UpgradePanel.Plan!.Rank), Is.EqualTo((rank + 1, 20, 21)),
            "quick upgrades of several heroes, and a level that is planned before the response");
        // Takes back the planned rank 21, so that the next Apply contains only the nine tech
        // levels from 1 to 10.
        Tap("UpgradeUI/RankDown");
        for (int i = 1; i < 10; i++) Tap("UpgradeUI/TechUp");
        Until(() => screen.UpgradePanel.Apply.Usable, "the next upgrade is possible");
        Tap("UpgradePanel/Buttons/Apply");
        Until(() => Shown(id).Tech == 10, "the tech upgrade");
        Seconds(0.2f);
        Assert.That(screen.HeroViewer.Speech!.Get<Label>("Words")!.Text, Is.EqualTo(Lang.Format("HERO_MEDAL", 10)));
        Tap("NewPlace");
        Until(() => UIViewManager.Instance.NowView() == View.mod && !UIViewManager.Instance.IsChangingView(),
            "the mod view");
        Assert.That(UIViewManager.Instance.GetUIView(View.mod)!.Object.Get<ModView>()!.EquipPanel.EquipIndex,
            Is.EqualTo(1));
        GameMaster.Instance.GoBack();
        Until(() => UIViewManager.Instance.NowView() == View.hero && !UIViewManager.Instance.IsChangingView(),
            "the hero view again");
        Seconds(0.5f);
        // The upgrade panel is still open after the return from the mods and has to be closed
        // before the other buttons are used.
        Tap("UpgradePanel/Buttons/Cancel");

        Tap("InfoButtons/MainButton");
        Tap("Skills/SkillContainer3");
        Tap("ChangeSkillButton");
        Until(() => Shown(id).AdditionalSkillIndex == 1, "the selected skill is active");
        Tap("MenusPanel/Skin");
        TryOn(1);
        Tap("SkinPanel/Buttons/Apply");
        // Waiting for the skin alone would not be enough: the screen must also be back at Rest
        // before the spray menu is tapped.
        Until(() => Shown(id).GetSkinID() == skin && screen.SubPanel == HeroScreenLayout.Scene.Rest,
            "the hero wears the skin");
        Seconds(0.2f);
        Tap("MenusPanel/Spray");
        var dyes = new List<SprayPanel>();
        screen.SprayPanel.Object.CollectBelow(dyes);
        // Looks for the spray by its ID, so the test doesn't depend on its place in the panel. The
        // account had exactly one, which is why it is no longer owned after Apply.
        Ui.Click(dyes.Find(dye => dye.ID == 3)!, "OnClick");
        Seconds(0.2f);
        Tap("SprayPanel/Buttons/Apply");
        Until(() => Shown(id).GetSprayID() == 3, "the skin has the colour of the spray");
        Assert.That(UserData.Instance.IsOwnSpray(3), Is.False, "a spray is used up");

        (int, int, short, int, short) his = (20, 10, 1, skin, 3);
        GameMaster.Instance.SetSelectedStage(1);
        GameMaster.Instance.SceneToWorldWithQuestion();
        Until(() => FactoryManager.Instance?.SettingManager.OrNull()?.blueInfos != null, "the battle's initial data");
        // The expected tuple is rank 20, tech 10, additional skill 1, the skin and spray 3. It is
        // compared twice: with the data the battle received, and after the new sign-in with what
        // the server stored.
        Assert.That(
            FactoryManager.Instance!.SettingManager.blueInfos!.Where(one => one.id == id)
                .Select(one => (one.r, one.t, one.s, one.skin, one.spray)), Is.EqualTo(new[] { his }));
        Until(() => IsResultShown, "the result", step: 0.5f);
        DiscardDataAndSignIn();
        Assert.That(
            (Shown(id).Rank, Shown(id).Tech, (short)Shown(id).AdditionalSkillIndex, Shown(id).GetSkinID(),
                (short)Shown(id).GetSprayID()), Is.EqualTo(his));
    }

    /// <summary>
    /// Each case ends a series of overclocks in another way: by reaching the goal, by lack of gold,
    /// by a refusal of the server, or by the player, who selects another hero, leaves the screen or
    /// presses the back key. Whether a try succeeds is left to chance, so only the done case
    /// expects a fixed rank.
    /// </summary>
    [TestCase("done")]
    [TestCase("money short")]
    [TestCase("refused")]
    [TestCase("another hero")]
    [TestCase("left")]
    [TestCase("back key")]
    public void Automatic_overclock_ends_correctly(string end)
    {
        // The price of one try from 50 to 51. In the money short case it is all the gold there is,
        // so the second try can't be paid.
        int id = lineup[0], other = lineup[1], price = HeroUpgradeScript.GOODS_FOR_RANK(50, 51);
        ChangeAndSignIn(
            $"'$.Gold', {(end == "money short" ? price : Rich)}, '$.Heroes[0].r', 50, '$.Heroes[0].t', 50, '$.Heroes[1].r', 50, '$.Heroes[1].t', 50");
        Open(id);
        Tap("MenusPanel/Upgrade");
        Tap("RankOverclock");
        Tap("RankOverclock");
        // Two taps set rank 51 as the goal, which the done case checks at the end. The other cases
        // tap a third time, and money short expects its popup even if the first try succeeded.
        if (end != "done") Tap("RankOverclock");
        else
            Assert.That(Loop.Scenes.Find("RankPercentText")!.Get<Label>()!.DisplayedText, Is.EqualTo("50%"),
                "the chance of the next level");
        // Takes the gold away on the server only. The client still believes it is rich and sends a
        // request that the server refuses.
        if (end == "refused") Change("'$.Gold', 0");
        Tap("UpgradePanel/Buttons/Apply");
        Assert.That(screen.Overclock.Hero, Is.EqualTo(Shown(id)));
        if (end == "another hero") screen.HeroList.SelectHeroFromData(Shown(other));
        else if (end == "left") screen.Object.Destroy();
        else if (end == "back key")
        {
            // Clicks are blocked while the result of a try is shown. Pressing the key at that
            // moment stops the series after one payment, and the upgrade panel stays open.
            Until(() => IgnoreClicks.isOn, "the result of the first try");
            Ui.Press(Key.Back);
        }
        // In the left case the screen itself is gone, otherwise the overclock has let go of its
        // hero. No HttpAgent may remain either, because a response that is still on its way could
        // change the values compared below.
        Until(() => (screen == null || screen.Overclock.Hero == null) && Loop.Scenes.Get<HttpAgent>() == null,
            "the series of upgrades has ended", step: 0.1f);
        if (end == "done") Assert.That(Shown(id).Rank, Is.EqualTo(51));
        if (end == "back key")
            Assert.That((UserData.Instance.Gold, screen!.UpgradePanel.Object.ActiveInScene),
                Is.EqualTo((Rich - price, true)), "one try");
        // Gives the server back the gold the client still shows, since the comparison after the
        // sign-in would otherwise fail because of the test's own change.
        if (end == "refused") Change($"'$.Gold', {Rich}");
        if (end == "money short")
        {
            Assert.That((UserData.Instance.Gold, Loop.Scenes.Get<PopupMessage>() != null), Is.EqualTo((0, true)));
            // The only try may have succeeded or failed. After a success the label is empty, at
            // rank 50 it names the failure.
            Assert.That(screen.Overclock.Try.Part<Label>("Outcome").DisplayedText,
                Is.EqualTo(Shown(id).Rank > 50 ? "" : Lang.MSG("HERO_OVERCLOCK_FAILED")));
        }
        Assert.That((Shown(other).Rank, Shown(other).Tech), Is.EqualTo((50, 50)), "the other hero is unchanged");
        (int, int, int, int) here = (UserData.Instance.Gold, UserData.Instance.Chip, Shown(id).Rank, Shown(id).Tech);
        // Compares the client's last values with the stored ones instead of fixed numbers, so the
        // check holds for each random outcome.
        DiscardDataAndSignIn();
        Assert.That((UserData.Instance.Gold, UserData.Instance.Chip, Shown(id).Rank, Shown(id).Tech), Is.EqualTo(here));
    }

    [Test]
    public void Overclock_of_another_hero_can_be_started_as_soon_as_the_game_sends_it()
    {
        int price = HeroUpgradeScript.GOODS_FOR_RANK(50, 51);
        // The gold covers exactly two tries, so its amount tells how many were paid: one price
        // left after the first, 0 after the second.
        ChangeAndSignIn(
            $"'$.Gold', {2 * price}, '$.Heroes[0].r', 50, '$.Heroes[0].t', 50, '$.Heroes[1].r', 50, '$.Heroes[1].t', 50");
        Open(lineup[0]);
        Tap("MenusPanel/Upgrade");
        Tap("RankOverclock");
        Tap("UpgradePanel/Buttons/Apply");
        Until(() => UserData.Instance.Gold == price, "the first overclock is paid");
        screen.HeroList.SelectHeroFromData(Shown(lineup[1]));
        Seconds(0.3f);
        Tap("RankOverclock");
        // The other hero's overclock is already planned, but Apply stays locked for a while after
        // the first one. It must unlock by itself, without another tap.
        Assert.That(screen.UpgradePanel.Apply.Usable, Is.False, "the game wouldn't send it yet");
        Until(() => screen.UpgradePanel.Apply.Usable, "the next overclock is possible");
        Tap("UpgradePanel/Buttons/Apply");
        Until(() => UserData.Instance.Gold == 0, "the second overclock is paid", 10);
    }

    [Test]
    public void Skin_view_shows_what_the_server_decides()
    {
        int id = Array.Find(lineup, hero => SkinScript.GET_LIST_FROM_HERO(hero).Count > 0),
            skin = SkinScript.GET_LIST_FROM_HERO(id)[0].ID;
        ChangeAndSignIn($"'$.Skins', json('[{skin}]')");
        Open(id);
        Tap("MenusPanel/Skin");
        TryOn(1);
        Tap("SkinPanel/Buttons/Cancel");
        // Cancel must reset the preview too, or the hero would go on wearing a skin that was never
        // applied.
        Assert.That((Shown(id).GetSkinID(), Shown(id).GetPreviewSkinID()), Is.EqualTo((0, 0)));
        Seconds(0.3f);
        Tap("MenusPanel/Skin");
        TryOn(1);
        Tap("SkinPanel/Buttons/Apply");
        Until(() => Shown(id).GetSkinID() == skin, "the response");
        Seconds(0.3f);
        // After the response the preview equals the real skin, and the figure on the stage is the
        // one GetFace names for it.
        Assert.That((Shown(id).GetPreviewSkinID(), screen.HeroViewer.HeroPlace.Figure),
            Is.EqualTo((skin, Shown(id).GetFace())));
        Tap("MenusPanel/Skin");
        TryOn(0);
        Tap("SkinPanel/Buttons/Apply");
        Until(() => Shown(id).GetSkinID() == 0, "the next choice", 10);
    }

    [Test]
    public void Hero_missions_are_paid_one_by_one_and_a_refused_mod_is_named()
    {
        // Gives a first mod to four heroes only. The mission needs five, so its button is locked
        // until the fifth hero gets one below.
        ChangeAndSignIn(
            "'$.Heroes[0].m0', 3, '$.Heroes[1].m0', 3, '$.Heroes[2].m0', 3, '$.Heroes[3].m0', 3, '$.Heroes[0].t', 10, '$.Heroes[1].t', 10, '$.Mods', json('{\"13\":2}')");
        Open(lineup[0]);
        Tap("MissionButton");
        Assert.That(screen.Friend.CompelteButton.Usable, Is.False, "the mission needs five mods");
        Ui.Pointer.Down(new(640, 360));
        Ui.Pointer.Up(new(640, 360));
        Assert.That(screen.Friend.MissionPanel.Active, Is.False, "a touch beside the mission closes it");
        // Removes the old screen first, because Open adds a new copy and the taps should find only
        // that one.
        screen.Object.Destroy();
        ChangeAndSignIn("'$.Heroes[4].m0', 3");
        Open(lineup[4]);
        for (int mission = 1; mission <= 3; mission++)
        {
            var (gold, chip) = (UserData.Instance.Gold, UserData.Instance.Chip);
            // The mission panel may still be open after the previous reward, and a tap on the
            // button is only needed if it isn't.
            if (!screen.Friend.MissionPanel.Active) Tap("MissionButton");
            Tap("CompelteButton");
            Seconds(0.5f);
            var popup = Loop.Scenes.Get<DazoRecommendPopup>()!;
            // The promised amounts are read before the reward is taken and later compared as text,
            // so the real gain is formatted with the same thousands separators, such as 10,000.
            var promised = (popup.GoldCount.Text, popup.ChipCount.Text);
            Tap("RewardButton");
            Until(() => UserRecord.Instance.DazoMissionRewardId == mission, $"the reward of mission {mission}");
            Assert.That(UserData.Instance.Gold - gold,
                Is.EqualTo(mission switch { 1 => 500, 2 => 10_000, _ => 15_000 }));
            Assert.That(($"{UserData.Instance.Gold - gold:#,##0}", $"{UserData.Instance.Chip - chip:#,##0}"),
                Is.EqualTo(promised));
            Seconds(0.5f);
        }
        Assert.That((screen.Friend.RecommendModButton.Active, screen.Friend.MissionButton.Active),
            Is.EqualTo((true, false)));

        PinAll(lineup[1]);
        Until(() => Boxes().Contains(Lang.MSG("MOD_RECOMMEND_EQUIP_OK")), "all mods are equipped", step: 0.1f);
        // Mod 3 was already in the first slot and stays there, mod 13 fills the second, and the
        // others remain empty for lack of mods.
        Assert.That(Shown(lineup[1]).ModID, Is.EqualTo(new[] { 3, 13, 0, 0, 0 }));
        Tap("Answers/Ok");
        // The sign-ins below replace the stock of mods. This count is kept to give the account its
        // mod 13 back for the last part.
        int spare = UserData.Instance.GetAllMods()[13];
        ChangeAndSignIn("'$.Mods', json('{\"101\": 1}'), '$.Gold', 100000, '$.Chip', 100");
        PinAll(lineup[1]);
        Tap("Answers/No"); // The game asks, because a legendary mod would be lost.
        Tap("NoButton");
        int last = ModScript.GET_LIST().First(mod => mod.Rank == UIDefine.RANK.SUPER).ID;
        ChangeAndSignIn($"'$.Mods', json('{{\"{last}\": 1}}'), '$.Gold', 100000, '$.Chip', 100");
        PinAll(lineup[2]);
        Tap("Answers/Yes"); // A legendary mod is lost here, too.
        Seconds(0.4f);
        // The price label also contains 100,000. Only a text longer than 20 characters can be the
        // question.
        Assert.That(
            (Loop.Scenes.Get<DazoRecommendPopup>()!.CopyPrice.Active,
                Boxes().Any(text => text.Contains("100,000") && text.Length > 20)), Is.EqualTo((true, true)),
                "the price of a copy stands in the popup and in the question");
        Tap("Answers/No");
        Seconds(0.5f);
        Assert.That(Boxes(), Has.Some.EqualTo(Lang.MSG("MOD_RECOMMEND_BEST")),
            "the advice for a player who doesn't pay");
        Tap("OkButton");
        // Neither refusing the copy nor closing the advice may cost anything.
        Assert.That(UserData.Instance.Gold, Is.EqualTo(100_000));
        ChangeAndSignIn($"'$.Mods', json('{{\"13\": {spare}}}')");
        Change("'$.Mods', json('{}')"); // As if another device had used the mod first.
        PinAll(lineup[0]);
        // The client still counts mod 13 as available and sends it. The server refuses, and the
        // message must name that mod.
        Until(() => Boxes().Any(text => text.Contains(ModScript.GET(13)!.name)), "the name of the refused mod",
            step: 0.1f);
    }

    [Test]
    public void Mod_recommendation_without_mods_names_their_sources()
    {
        ChangeAndSignIn("'$.Mods', json('{}')");
        Open(lineup[0]);
        DazoRecommendPopup.SHOW_RECOMMEND(lineup[0]);
        Seconds(0.5f);
        var popup = Loop.Scenes.Get<DazoRecommendPopup>()!;
        Assert.That(
            (popup.GetPathGroup.Active, popup.CompareGroup.Object.Active, popup.EquipButton.Object.Active,
                popup.OkButton.Object.Active), Is.EqualTo((true, false, false, true)));
        Tap("OkButton");
        Seconds(0.3f);
        Assert.That(popup.Object.Active, Is.False);
        // OkButton only deactivates the popup, and the second call shows the same object again.
        // Its alpha must be back at 1, or it would be active but invisible.
        DazoRecommendPopup.SHOW_RECOMMEND(lineup[0]);
        Seconds(0.5f);
        Assert.That(popup.Object.Get<Group>()!.Alpha, Is.EqualTo(1), "the popup is also visible the second time");
    }

    [Test]
    public void Lesson_about_mods_selects_a_hero_of_the_lineup_whose_first_mod_slot_is_empty()
    {
        // This hero is outside the lineup, so the advice must not choose it.
        HeroData.HEROES_LIST.First(static hero => !hero.IsOwn).Purchase(); // Could use a mod, too.
        UserData.Instance.IncMod(3, 1);
        // Only lineup[2] gets an empty first slot, together with rank 6. The others have rank 5
        // and already wear mod 3, which leaves one correct answer.
        foreach (int id in lineup)
            (Shown(id).Rank, Shown(id).ModID[0]) = (id == lineup[2] ? 6 : 5, id == lineup[2] ? 0 : 3);
        Open(lineup[0]);
        // The screen was opened with lineup[0], so the check below can only pass if this call
        // really moves it to the advised hero.
        screen.InitAction(HeroBookView.BuildInitData(EquipmentAdvice.FindForMod()!.ID, LineupManager.KIND.MAX,
            main_to_hero: false));
        Seconds(0.3f);
        Assert.That(screen.LastUpdateHeroData, Is.EqualTo(Shown(lineup[2])));
    }

    [Test]
    public void Battle_that_waited_for_a_change_begins_only_once()
    {
        ChangeAndSignIn($"'$.Gold', {Rich}");
        // Both kinds of change are sent right before the battle is requested, without waiting for
        // the response. The battle must still begin.
        foreach (var change in (Action[])[Upgrade, MoveHero])
        {
            change();
            GameMaster.Instance.SetSelectedStage(1);
            GameMaster.Instance.SceneToWorldWithQuestion();
            Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the battle", step: 0.1f);
            // Returns to the lobby from the battle and sends another change. If the first wait
            // were still pending, this response would start the battle again, so after three
            // seconds the lobby must still be loaded.
            change();
            SecondsOnline(3);
            Assert.That((GameMaster.Instance.LoadedScene, GameMaster.Instance.isLoadingComplete),
                Is.EqualTo((GameMaster.SceneType.UIFLOW, true)));
        }

        void Upgrade()
        {
            EnterView(View.hero, HeroBookView.BuildInitData(lineup[0], LineupManager.KIND.WORLD, main_to_hero: false));
            // The upgrade panel can already be open, and then the menu button can't be reached.
            if (Ui.Reaches("MenusPanel/Upgrade")) Tap("MenusPanel/Upgrade");
            Tap("UpgradeUI/RankUp");
            Ui.Click("UpgradePanel/Buttons/Apply");
        }

        void MoveHero()
        {
            EnterView(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD));
            Tap("Signs/Formation");
            SecondsOnline(1);
            int[] cells = LineupManager.Instance.GetFormation(LineupManager.KIND.WORLD);
            // Moves the hero on the highest occupied cell to the lowest free one other than 17, so
            // each call is a real change. With 7, 12, 17, 22 and 27 it drags 27 to 0, and the next
            // time 22 to 1.
            DragHero(cells.Max(), Enumerable.Range(0, 35).First(cell => cell != 17 && !cells.Contains(cell)));
        }
    }

    /// <summary>
    /// Opens the recommendation for a hero and accepts it. What follows depends on the account, so
    /// the caller handles the message or question that comes next.
    /// </summary>
    void PinAll(int hero)
    {
        DazoRecommendPopup.SHOW_RECOMMEND(hero);
        Seconds(0.5f);
        Tap("EquipButton");
        Seconds(0.4f);
    }

    IEnumerable<string> Boxes()
    {
        var labels = new List<Label>();
        Loop.Scenes.Root.CollectBelow(labels);
        // Select is evaluated lazily: the labels are collected now, but their texts are read when
        // the caller goes through the result.
        return labels.Select(label => label.DisplayedText);
    }

    /// <summary>
    /// Shows the screen without the way through the lobby, so the parent for popups has to be
    /// created if there is none yet. The waits let the copy start before InitAction selects the
    /// hero, and let the selection finish before the test taps.
    /// </summary>
    void Open(int hero)
    {
        if (UIPopupManager.GET_TRANSFORM() == null) Resources.Load<SceneObject>("lobby/ui/popups")!.Copy();
        screen = ScreensExhibit.Copy(Loop, "heroes").Object.GetBelow<HeroBookView>()!;
        Seconds(0.1f);
        screen.InitAction(HeroBookView.BuildInitData(hero, LineupManager.KIND.MAX, false));
        Seconds(0.3f);
    }

    /// <summary>
    /// The parameter is the position in the skin panel, not a skin ID: 0 is the hero without a
    /// skin, 1 the first skin. This only changes the preview until Apply is tapped.
    /// </summary>
    void TryOn(int costume)
    {
        Ui.Click(screen.SkinPanel.Object.FindBelow("Content")!.Children[costume].Get<HeroFace>("HeroFace")!, "OnClick");
        Seconds(0.2f);
    }
}
