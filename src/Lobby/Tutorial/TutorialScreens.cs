using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>Opens the screens to which tutorial steps belong. A screen that is already open stays as it is.</summary>
public static class TutorialScreens
{
    /// <summary>Largest number of popups that can lie above a screen.</summary>
    const int MostOpen = 4;

    /// <summary>Whether no screen is changing any more, so that the next one can be opened.</summary>
    public static bool IsReached() =>
        !LanternScene.IsWaning && (!UIViewManager.IsOpen || !UIViewManager.Instance.IsChangingView());

    public static void OpenScreenOf(TutorialScript row)
    {
        if (!UIViewManager.IsOpen) return; // The step is shown above a battle or its result.
        var master = GameMaster.Instance;
        var place = row.background_Number;
        if (place is BACKGROUND.BLACK or BACKGROUND.BLACK_VR) LanternScene.Fall();
        else LanternScene.Leave();
        if (place == BACKGROUND.HERO_SELECT) Choose(row);
        if (place is BACKGROUND.NOW or BACKGROUND.HERO_SELECT) return;
        TopPanel.SetEnable(true);
        switch (place)
        {
            case BACKGROUND.MAIN or BACKGROUND.BLACK or BACKGROUND.BLACK_VR: UIViewManager.Instance.GoMain(); break;
            case BACKGROUND.MISSION: To(View.mission); break;
            case BACKGROUND.RELAY_STATION: To(View.relayStation); break;
            case BACKGROUND.HERO: OpenHeroes(row.sort); break;
            case BACKGROUND.BOOK: To(View.book); break;
            case BACKGROUND.WORLD when row.sort == SORT.GUIDE_CLICK_SCHOOL_ID_64:
                To(View.world, WorldView.BuildInitData(WorldView.View.weekMission, 0));
                break;
            case BACKGROUND.WORLD: To(View.world); break;
            case BACKGROUND.LEAGUE: To(View.league); break;
            case BACKGROUND.WAR_ISLAND: To(View.WarIsland); break;
            case BACKGROUND.DEFENCE_VIEW: To(View.WarIsland, "defence"); break;
            case BACKGROUND.SUMMON_VIEW: To(View.WarIsland, "summon"); break;
            case BACKGROUND.CONQUEST: To(View.WarIsland, "conquest"); break;
            case BACKGROUND.CLAN_GUEST_VIEW: To(View.clan, ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.NONE)); break;
            case BACKGROUND.RESEARCH_VIEW: To(View.research); break;
            case BACKGROUND.ITEM: To(View.item); break;
            case BACKGROUND.CLICK_SCHOOL or BACKGROUND.CLICK_SCHOOL_FIRST:
                int lesson = ClickSchoolScript.GET(row.sort)?.id ?? -1;
                To(View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, lesson));
                break;
            case BACKGROUND.WORLD_LINEUP: To(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD)); break;
            case BACKGROUND.LEAGUE_LINEUP: To(View.lineup, LineupView.BuildInitData(LineupManager.KIND.LEAGUE)); break;
        }
    }

    /// <summary>Opens the heroes. Lessons about equipment need a hero for whom the player has something.</summary>
    static void OpenHeroes(SORT lesson)
    {
        var hero = lesson switch
        {
            SORT.GUIDE_CLICK_SCHOOL_ID_22 => EquipmentAdvice.FindForMod(),
            SORT.GUIDE_CLICK_SCHOOL_ID_40 => EquipmentAdvice.FindBadlyArmed(),
            _ => null,
        } ?? HeroBookView.FindPupil();
        // The screen selects the hero itself, because it may open later, when it has loaded.
        string data = HeroBookView.BuildInitData(hero.ID, LineupManager.KIND.MAX, main_to_hero: false);
        if (To(View.hero, data))
            UIViewManager.Instance.GetUIView(View.hero)!.Object.Get<HeroBookView>()!.HeroInfoPanels.OnClickMainPanel();
    }

    static void Choose(TutorialScript row)
    {
        var views = UIViewManager.Instance;
        if (views.NowView() == View.tutorialHeroSelect)
            views.GetUIView(View.tutorialHeroSelect)!.Object.Get<TutorialHeroSelectView>()!.initHero(row);
        else views.GoView(View.tutorialHeroSelect, TutorialHeroSelectView.BuildInitData(row));
    }

    /// <summary>Opens a screen and closes all popups. Returns false if the screen was already open.</summary>
    static bool To(View view, string? data = null)
    {
        var views = UIViewManager.Instance;
        if (views.NowView() == view) return false;
        for (int open = 0; open < MostOpen && PopupManager.Instance.ClosePopup(); open++) { }
        views.GoView(view, data);
        return true;
    }
}
