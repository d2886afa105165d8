using Fablemarch.Rules;
using static Fablemarch.Game.TutorialScript;
using static Fablemarch.Game.UIPopupManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Table of all actions that tutorial steps can ask for, by the number in the steps' rows. Add the actions of a new
/// screen here.
/// </summary>
public static class TutorialActions
{
    public static IReadOnlyDictionary<SELECT, TutorialAction> All { get; } = Create();

    /// <summary>Whether the action leaves the current scene, unless it is refused.</summary>
    public static bool LeadsAway(SELECT select) =>
        select is SELECT.WORLD_NORMAL_BATTLE or SELECT.BATTLE_RESULT_MAIN or SELECT.BATTLE_RESULT_EXIT
            or SELECT.LEAGUE_BATTLE_START or SELECT.LEAGUE_BATTLE_START_GOLD_OK or SELECT.LINEUP_BATTLE_START;

    /// <summary>Whether the action is a step back or ends a lesson. The back key then does the same.</summary>
    public static bool LeadsBack(SELECT select) =>
        select is SELECT.BACK or SELECT.BATTLE_RESULT_MAIN or SELECT.BATTLE_RESULT_EXIT or SELECT.HERO_SPRAY_CANCLE
            or SELECT.CLICK_SCHOOL_END;

    /// <summary>
    /// Returns a function that finds the element to highlight, or null if a touch anywhere is enough.
    /// </summary>
    public static Func<SceneObject?>? ControlOf(TutorialScript row) => All.GetValueOrDefault(row.select)?.Control;

    /// <summary>
    /// Runs the action of a step. If the button for it is missing, the tutorial continues nevertheless.
    /// </summary>
    public static void Do(TutorialScript row)
    {
        try
        {
            if (All.TryGetValue(row.select, out var action) && !action.Do())
                Loop.Current.Log.Warn($"Row {row.tutorial_Id} asks for {row.select}, and nothing of it is shown.");
        }
        catch (Exception fault)
        {
            Loop.Current.Log.Fault(fault, TutorialManager.Instance);
        }
    }

    /// <summary>Closes the reward. Does nothing if the player has closed it already.</summary>
    static void CloseReward()
    {
        if (Loop.Current.Scenes.Get<PopupReward>() is { } reward) reward.OnClick();
    }

    /// <summary>
    /// Acts on a part of the world map. Does nothing if the player has opened something else during the talk.
    /// </summary>
    static void ActOnMap<T>(Action<T> act) where T : Component
    {
        if (FindInView<T>(View.world) is { } part) act(part);
    }

    static SceneObject? ScreenOf(View view) =>
        UIViewManager.IsOpen && UIViewManager.Instance.NowView() == view
            ? UIViewManager.Instance.GetUIView(view)?.Object
            : null;

    /// <summary>Whether the player has left a view, and the tutorial could open another one.</summary>
    static bool HasClosed(View view) => TutorialScreens.IsReached() && ScreenOf(view) == null;

    static SceneObject? FindInView(View view, string name)
    {
        var screen = ScreenOf(view);
        return screen == null ? null : FindVisible(screen, name);
    }

    static T? FindInView<T>(View view) where T : Component
    {
        var screen = ScreenOf(view);
        return screen == null ? null : screen.GetBelow<T>();
    }

    static SceneObject? FindInTopPanel(string name) =>
        TopPanel.IsThere ? FindVisible(TopPanel.Instance.Object, name) : null;

    static SceneObject? FindInPopup(POP_UP_KIND kind, string name) =>
        GET_TRANSFORM() != null && GET_POPUP(kind) is { ActiveInScene: true } popup ? FindVisible(popup, name) : null;

    static SceneObject? Result(Func<ResultUIManager, Button> button) =>
        BattleContext.IsOpen
            && BattleContext.Field.ResultUIManager is { Destroyed: false, Object.ActiveInScene: true } result
            ? button(result).Object
            : null;

    static SceneObject? FindVisible(SceneObject from, string name)
    {
        foreach (var child in from.Children)
        {
            if (!child.Active) continue;
            if (child.Name == name) return child;
            if (FindVisible(child, name) is { } found) return found;
        }
        return null;
    }

    static void Push(View view, string? data = null) => UIViewManager.Instance.PushView(view, data);

    static void Close(POP_UP_KIND kind) => GET_POPUP(kind)?.Get<Popup>()?.Close();

    /// <summary>Shows a popup with the heroes of the player's lineup and a text. Null hides the popup.</summary>
    static void ShowFive(string? words)
    {
        var lineup = GET_POPUP(POP_UP_KIND.TUTORIAL_HERO_IMAGE)!;
        if (words != null) lineup.FindBelow("Text")!.Get<Label>()!.Text = words;
        lineup.Active = words != null;
        TopPanel.SetHidden(words != null);
    }

    /// <summary>Shows the button to the tombstones on the world map, with an effect.</summary>
    static void ShowStones(WorldView map)
    {
        const float BurstTime = 0.4f; // Seconds for which an effect is shown when the button appears.
        var tombstone = map.Object.FindBelow("Tombstone")!;
        var burst = tombstone.Part("TombstoneAppearEffect");
        tombstone.Active = burst.Active = true;
        map.After(BurstTime, () => burst.Active = false);
    }

    /// <summary>Opens the hero screen on its first page.</summary>
    static void OpenHero()
    {
        var known = UIViewManager.Instance.Views.GetBelow<HeroBookView>(hiddenToo: true);
        if (known != null) known.InitForTutorial();
        FindInView(View.main, "Heroes")!.Get<Button>()!.Tap();
    }

    /// <summary>Opens the formation board and waits until the player has moved a hero.</summary>
    static void AskForMove()
    {
        var lineupView = FindInView<LineupView>(View.lineup)!;
        var board = lineupView.FormationPanel;
        if (!board.Object.Active) lineupView.OnClickFormation();
        board.AskForMove();
        TutorialManager.Instance.WaitForPlayer(() => board.HasMoved,
            () => board is not { Destroyed: false, Object.ActiveInScene: true });
    }

    /// <summary>
    /// Returns a slot in which a mod would help the shown hero, if possible an empty one. The first one if there is no
    /// such mod.
    /// </summary>
    static SceneObject? FindModSlot()
    {
        if (FindInView<HeroBookView>(View.hero).OrNull()?.LastUpdateHeroData is not { } hero) return null;
        return FindInView(View.hero,
            $"ModSlot{EquipmentAdvice.Mods(hero).OrderBy(advice => hero.ModID[advice.Place] > 0).FirstOrDefault().Place}");
    }

    /// <summary>
    /// Opens the mods and waits until the player has equipped one. If no hero needs one, the tutorial goes on at once.
    /// </summary>
    static void AskForMod()
    {
        FindModSlot()!.Get<Button>()!.Tap();
        if (EquipmentAdvice.FindForMod() == null) return;
        int[] before = Worn();
        TutorialManager.Instance.WaitForPlayer(() => !Worn().SequenceEqual(before),
            static () => HasClosed(View.mod));

        static int[] Worn() => [.. HeroData.HEROES_LIST.SelectMany(static hero => hero.ModID)];
    }

    /// <summary>
    /// Opens the items for the hero and waits until the player has changed a hero's item. If no hero needs a better
    /// one, the tutorial goes on at once.
    /// </summary>
    static void AskForItem()
    {
        FindInView(View.hero, "ItemSlot")!.Get<Button>()!.Tap();
        if (EquipmentAdvice.FindBadlyArmed() == null) return;
        int[] before = Carried();
        TutorialManager.Instance.WaitForPlayer(() => !Carried().SequenceEqual(before),
            static () => HasClosed(View.item));

        static int[] Carried() => [.. HeroData.HEROES_LIST.Select(static hero => hero.Item?.ID ?? 0)];
    }

    /// <summary>
    /// Opens the popup for taking equipment apart and combining it, and waits until the player has made his first
    /// chips. A piece that he can spare is already selected. Combining is only shown to him.
    /// </summary>
    static void AskForChips()
    {
        if (FindInView<ItemView>(View.item) is { } items) items.OnClickToChips();
        else FindInView<ModView>(View.mod)!.OnClickToChips();
        var popup = GET_POPUP(POP_UP_KIND.COMBINATION_SPLIT)!;
        if (TutorialManager.Instance.tutorialScript?.sort == SORT.GUIDE_CLICK_SCHOOL_ID_80)
            popup.Get<ToChipMixPopup>()!.OnClickCombine();
        else if (ToChipManager.FindSpare() is var (kind, thing))
        {
            popup.Get<ToChipMixPopup>()!.ToChipManager.Offer(kind, thing);
            WaitForChips(popup);
        }
    }

    /// <summary>Waits until the player has taken something apart.</summary>
    static void WaitForChips(SceneObject popup)
    {
        int had = UserData.Instance.Chip;
        TutorialManager.Instance.WaitForPlayer(() => UserData.Instance.Chip > had, () => !popup.ActiveInScene);
    }

    /// <summary>Opens the sprays and waits until the player has tried one on, which costs nothing.</summary>
    static void AskForSpray()
    {
        var heroes = FindInView<HeroBookView>(View.hero)!;
        heroes.OnClickMenuSpray();
        TutorialManager.Instance.WaitForPlayer(HasTriedOne,
            () => heroes == null || heroes.SubPanel != HeroScreenLayout.Scene.Spray);

        bool HasTriedOne() =>
            heroes.LastUpdateHeroData is { PreviewSprayScript: { } tried } hero && tried.ID != hero.GetSprayID();
    }

    /// <summary>
    /// The way to the explorations of a race with a hero who can go now, or of history if there is none.
    /// </summary>
    static SceneObject? FindExploration()
    {
        var ways = new List<ExplorationStatus>();
        ScreenOf(View.world)?.CollectBelow(ways);
        var race = WorldExplorationInfo.FindRace();
        return ways.OrderByDescending(way => way.Race == race).Select(static way => way.Object).FirstOrDefault();
    }

    /// <summary>Creates the action to open a view with a button of the main screen.</summary>
    static TutorialAction ToView(string button, View view, Func<string?>? data = null) =>
        new(() => FindInView(View.main, button), () => Push(view, data?.Invoke()));

    static Dictionary<SELECT, TutorialAction> Create()
    {
        Dictionary<SELECT, TutorialAction> all = [];
        // Hub.
        Enter(SELECT.HERO, new(() => FindInView(View.main, "Heroes"), OpenHero));
        Enter(SELECT.BOOK, ToView("Book", View.book));
        Enter(SELECT.MOD, ToView("Mods", View.mod));
        Enter(SELECT.MISSION, ToView("Missions", View.mission));
        Enter(SELECT.ITEM, ToView("Items", View.item));
        Enter(SELECT.LEAGUE, ToView("League", View.league));
        Enter(SELECT.WORLD, new(() => FindInView(View.main, "World")));
        Enter(SELECT.CLAN_GUEST,
            ToView("ClanButton", View.clan, () => ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.NONE)));
        Enter(SELECT.WARISLAND, ToView("WarislandButton", View.WarIsland));
        Enter(SELECT.RELAY_STATION, new(() => FindInView(View.main, "Station")));
        Enter(SELECT.RESEARCH, ToView("Research", View.research));
        Enter(SELECT.GOALS, ToView("School", View.click_school));
        Enter(SELECT.CLICK_SCHOOL_MAIN, all[SELECT.GOALS]);

        // Top bar and popups.
        Enter(SELECT.SMART_GOGGLE, new(() => FindInTopPanel("Goggles"), () => TopPanel.Instance.OnClickSmartGoggles()));
        Enter(SELECT.SMART_GOGGLE_CLOSE, new(null, () => GET_POPUP(POP_UP_KIND.SMART_GOGGLE)!.Active = false));
        Enter(SELECT.BACK, new(() => FindInTopPanel("BackButton")));
        Enter(SELECT.SPLIT_COMBINE_OPEN,
            new(() => FindInView(View.mod, "ToChips") ?? FindInView(View.item, "ToChips"), AskForChips));
        Enter(SELECT.SPLIT_COMBINE_CLOSE, new(null, () => Close(POP_UP_KIND.COMBINATION_SPLIT)));
        Enter(SELECT.COMBINE, new(() => FindInPopup(POP_UP_KIND.COMBINATION_SPLIT, "DivisionButton1")));
        Enter(SELECT.DROP_ITEM_POPUP_CLOSE, new(null, () => DropItemPopupManager.GET()!.OnClose()));
        Enter(SELECT.TUTORIAL_SKIP_POPUP,
            new(null,
                () =>
                    GET_POPUP(POP_UP_KIND.TUTORIAL_SKIP)!.Get<TutorialSkipPopup>()!.Open(
                        TutorialManager.Instance.tutorialScript!)));
        Enter(SELECT.HERO_IMAGE_OPEN,
            new(null,
                () =>
                    ShowFive(TutorialScript.GET(TutorialManager.Instance.tutorialScript?.next_Id ?? 0)?.description)));
        Enter(SELECT.HERO_IMAGE_CLOSE, new(null, () => ShowFive(null)));
        Enter(SELECT.STAMP_SUPERPASS_EFFECT, new(null, () => TutorialManager.Instance.tutorialCanvas!.ShowPass()));
        Enter(SELECT.SUPERPASS_POPUP_CLOSE,
            new(null, () => TutorialManager.Instance.tutorialCanvas!.PopupSupassDesc.Done()));
        Enter(SELECT.VR_CLASS, new(() => LanternScene.Lamp, LanternScene.Light));

        // World map and lineup.
        Enter(SELECT.WORLD_MAIN_STAGE, new(() => FindInView<WorldView>(View.world)?.WorldStages.Children[0]));
        Enter(SELECT.WORLD_NORMAL_BATTLE, new(() => FindInView(View.world, "BattleButton")));
        Enter(SELECT.WORLD_MAIN_LINEUP, new(() => FindInView(View.world, "LineupButton")));
        Enter(SELECT.WORLD_MAIN_LINEUP_WORLD_1_DROP_ITEM_POPUP_OPEN,
            new(() => FindInView(View.world, "DropItemButton")));
        // The player decides himself whether to make a stage harder.
        Enter(SELECT.WORLD_MAIN_LINEUP_WORLD_1_UPGRADE,
            new(() => FindInView(View.world, "UpgradeButton"),
                () => FindInView<WorldView>(View.world)!.WorldStageInfo.ShowHarder()));
        Enter(SELECT.WORLD_MAIN_LINEUP_WORLD_1_DOWNGRADE, new(() => FindInView(View.world, "DowngradeButton")));
        Enter(SELECT.WORLD_CLOSE_STAGE_INFO,
            new(null, () => ActOnMap<WorldView>(static map => map.WorldStageInfo.Close())));
        Enter(SELECT.WORLD_MAIN_LINEUP_DR_SPARK_WEEKLY_MISSION, new(() => FindInView<EventStage>(View.world)?.Object));
        Enter(SELECT.WORLD_SUPER_BALL_1_CLICK, all[SELECT.WORLD_MAIN_LINEUP_DR_SPARK_WEEKLY_MISSION]);
        Enter(SELECT.WORLD_TOMBSTONE,
            new(() => FindInView(View.world, "TombstoneButton01") ?? FindInView(View.world, "TombstoneButton02")));
        Enter(SELECT.WORLD_TOMBSTONE_CREATE, new(null, () => ActOnMap<WorldView>(ShowStones)));
        Enter(SELECT.WORLD_SUPER_BALL_1_CLOSE, new(null, CloseReward));
        Enter(SELECT.WORLD_JOE_HIDE, new(null, () => ActOnMap<JoeOnWorldMap>(static joe => joe.PlayJoeButtonOff())));
        Enter(SELECT.WORLD_MAIN_EXPLORATION_HISTORY, new(FindExploration));
        Enter(SELECT.WORLD_MAIN_LINEUP_FORMATION, new(() => FindInView(View.lineup, "Formation"), AskForMove));
        Enter(SELECT.WORLD_MAIN_LINEUP_CHAIN_ATTACK, new(() => FindInView(View.lineup, "ChainAttackSettingButton")));
        Enter(SELECT.LINEUP_BATTLE_START, new(() => FindInView(View.lineup, "BattleStartButton")));

        // War island, league and the result of a battle.
        Enter(SELECT.WARISLAND_DEFENCE, new(() => FindInView(View.WarIsland, "Defence")));
        Enter(SELECT.WARISLAND_SUMMON, new(() => FindInView(View.WarIsland, "Summon")));
        Enter(SELECT.WARISLAND_CONQUEST, new(() => FindInView(View.WarIsland, "Conquest")));
        Enter(SELECT.LEAGUE_BATTLE_START,
            new(() => FindInView(View.league, "BattleButton"), () => GameMaster.Instance.SceneToLeague(isStart: true)));
        Enter(SELECT.LEAGUE_BATTLE_START_GOLD_OK, all[SELECT.LEAGUE_BATTLE_START]);
        Enter(SELECT.BATTLE_RESULT_EXIT, new(() => Result(result => result.exitButton)));
        Enter(SELECT.BATTLE_RESULT_MAIN, new(() => Result(result => result.homeButton)));

        // Hero screen.
        Enter(SELECT.HERO_UPGRADE, new(() => FindInView(View.hero, "Upgrade")));
        Enter(SELECT.FIRST_MOD_SELECT, new(FindModSlot, AskForMod));
        Enter(SELECT.HERO_WEAPON, new(() => FindInView(View.hero, "ItemSlot"), AskForItem));
        Enter(SELECT.HERO_ABILITY,
            new(() => FindInView(View.hero, "AbilityButton"),
                () => FindInView<HeroInfoPanels>(View.hero)!.OnClickAbilityPanel()));
        Enter(SELECT.HERO_SKILL,
            new(() => FindInView(View.hero, "SkillButton"),
                () => FindInView<HeroInfoPanels>(View.hero)!.OnClickSkillPanel(isDefault: true)));
        Enter(SELECT.HERO_WORK,
            new(() => FindInView(View.hero, "ContentsButton"),
                () => FindInView<HeroInfoPanels>(View.hero)!.OnClickContentsPanel()));
        Enter(SELECT.HERO_CONTENTS_PANEL, all[SELECT.HERO_WORK]);
        Enter(SELECT.UPGRADE_SELECT_RANK,
            new(() => FindInView(View.hero, "RankUp"), () => FindInView<HeroUpgradePanel>(View.hero)!.OnClickRankUp()));
        Enter(SELECT.UPGRADE_SELECT_TECH,
            new(() => FindInView(View.hero, "TechUp"), () => FindInView<HeroUpgradePanel>(View.hero)!.OnClickTechUp()));
        Enter(SELECT.UPGRADE_SELECT_UPGRADE, new(() => FindInView<HeroUpgradePanel>(View.hero)?.Apply.Object));
        Enter(SELECT.HERO_SPRAY, new(() => FindInView(View.hero, "Spray"), AskForSpray));
        Enter(SELECT.HERO_SPRAY_CANCLE,
            new(() =>
                FindInView<HeroSprayPanel>(View.hero) is { } sprays ? FindVisible(sprays.Object, "Cancel") : null));
        Enter(SELECT.HERO_SEAL, new(() => FindInView(View.hero, "Race")));
        Enter(SELECT.HERO_SKIN, new(() => FindInView(View.hero, "Skin")));

        // Relay station, research, lessons, items and the book of heroes.
        Enter(SELECT.RELAY_STATION_DROP_POPUP, new(() => FindInView(View.relayStation, "DropButton")));
        Enter(SELECT.RELAY_STATION_BALL_SUPER, new(() => FindInView(View.relayStation, "SuperBall")?.Find("Basket")));
        Enter(SELECT.RELAY_STATION_OPEN, new(() => FindInView(View.relayStation, "OpenButton"), () =>
        {
            FindInView(View.relayStation, "OpenButton")!.Get<Button>()!.Tap();
            if (BallSeries.IsOn) TutorialManager.Instance.Suspend();
        }));
        Enter(SELECT.RESEARCH_TAB, new(() => FindInView(View.research, "Tab5")));
        Enter(SELECT.RESEARCH_HERO, new(() => FindInView(View.research, "Tab2")));
        Enter(SELECT.RESEARCH_BANNER, new(() => FindInView(View.research, "Tab4")));
        Enter(SELECT.CLICK_SCHOOL_DIVISION_1, new(() => FindInView(View.click_school, "Sort1")));
        Enter(SELECT.CLICK_SCHOOL_DIVISION_2, new(() => FindInView(View.click_school, "Sort2")));
        Enter(SELECT.CLICK_SCHOOL_DIVISION_3, new(() => FindInView(View.click_school, "Sort3")));
        Enter(SELECT.CLICK_SCHOOL_DIVISION_4, new(() => FindInView(View.click_school, "Sort4")));
        Enter(SELECT.RESEARCH_INFO, new(() => FindInView(View.research, "Stamp")));
        Enter(SELECT.RESEARCH_START, new(() => FindInView(View.research, "ResearchButton")));
        Enter(SELECT.CLICK_SCHOOL_START, new(() => FindInView(View.click_school, "studyButton")));
        Enter(SELECT.CLICK_SCHOOL_END, all[SELECT.CLICK_SCHOOL_START]);
        Enter(SELECT.CLICK_SCHOOL_SET_BUTTON_END,
            new(() => FindInView(View.click_school, "studyButton"),
                () =>
                    FindInView<ClickSchoolListData>(View.click_school)!.studyButton.Object.Part<Label>("Label").Text =
                        Lang.MSG("CLICK_SCHOOL_LEARNING_END")));
        Enter(SELECT.CLICK_SCHOOL_EXERCISE, new(null, LessonExercise.Begin));
        Enter(SELECT.ITEM_FIRST, new(() => FindInView(View.item, "Thing")));
        Enter(SELECT.ITEM_ROUTE, new(() => FindInView(View.item, "PathButton")));
        Enter(SELECT.ITEM_HERO, new(() => FindInView(View.item, "HeroButton")));
        Enter(SELECT.BOOK_MYTH_FIRST_HERO,
            new(() => FindInView<BookView>(View.book)?.MythlogyContent.Object.Children[0]));
        Enter(SELECT.BOOK_MYTH_FIRST_HERO_COMMENT_INFO, new(() => FindInView(View.book, "CommentInfoButton")));
        return all;

        void Enter(SELECT select, TutorialAction action) => all[select] = action;
    }
}
