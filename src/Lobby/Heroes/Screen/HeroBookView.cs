using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Screen about one of the player's heroes, on which he is described, upgraded and equipped.</summary>
public sealed class HeroBookView : Screen, IEarlyLoader
{
    /// <summary>Number of tech levels that open one more mod slot.</summary>
    public const int REQ_MOD_TECH = EquipmentRules.TechForPlace;

    ShownState state;

    /// <summary>
    /// Whether another screen has opened this one to upgrade a hero. The back button then returns to that screen at
    /// once.
    /// </summary>
    bool isSentToRaise;

    /// <summary>Parameter with which the hero screen is opened.</summary>
    /// <param name="HeroID">0 for no particular hero.</param>
    /// <param name="LineupKind">Kind of lineup whose heroes can be upgraded.</param>
    /// <param name="MainToHero">Whether a new hero is shown, or else the last one, as when the player comes from the
    /// hub.</param>
    public sealed record InitData(int HeroID, LineupManager.KIND LineupKind, bool MainToHero);

    /// <summary>All values on which the panels depend.</summary>
    readonly record struct ShownState(HeroData Hero, int Rank, int Tech, int Skill, ItemScript? Item, SkinScript? Skin,
        SprayScript? Spray, (int, int, int, int, int) Mods, int PlannedRank, int PlannedTech, bool IsRaised,
        int Missions, LineupManager.KIND? Lineup);

    public required HeroListForPanel HeroList { get; set; }
    public required Hero3DViewer HeroViewer { get; set; }
    public required HeroInfoPanels HeroInfoPanels { get; set; }
    public required HeroEquipmentSlots SlotsPanel { get; set; }
    public required SceneObject MenusPanel { get; set; }
    public required HeroUpgradePanel UpgradePanel { get; set; }
    public required HeroSkinPanel SkinPanel { get; set; }
    public required HeroSprayPanel SprayPanel { get; set; }
    public required DaZoMissionPanel Friend { get; set; }
    public required HeroScanPanel ScanPanel { get; set; }
    public required SceneObject HeroTalk { get; set; }

    /// <summary>Button that leads to a mod slot which has just been unlocked.</summary>
    public required Button NewPlace { get; set; }

    public required Label InfoTitles { get; set; }
    public required Image Race { get; set; }
    public required StageView Ground { get; set; }

    /// <summary>The shown hero; null before the first one.</summary>
    [NotCopied]
    public HeroData? LastUpdateHeroData { get; set; }

    /// <summary>Panel that is open in place of the menu.</summary>
    [NotCopied]
    public HeroScreenLayout.Scene SubPanel { get; private set; } = HeroScreenLayout.Scene.Rest;

    HeroScreenLayout Theatre => Object.Get<HeroScreenLayout>()!;

    public OverclockSeries Overclock => Object.Get<OverclockSeries>()!;

    /// <summary>Parameter with which the lobby's main screen opens this view.</summary>
    internal static string HubInitData => BuildInitData(0, LineupManager.KIND.MAX, main_to_hero: true);

    public static string BuildInitData(int hero_id, LineupManager.KIND lineup_kind, bool main_to_hero) =>
        JsonSerializer.Serialize(new InitData(hero_id, lineup_kind, main_to_hero));

    public void InitAction(string? data)
    {
        var opened = string.IsNullOrEmpty(data) ? null : JsonSerializer.Deserialize<InitData>(data);
        // Another account may have signed in.
        var last = LastUpdateHeroData == null ? null : HeroData.GET(LastUpdateHeroData.ID);
        (LastUpdateHeroData, state) = (null, default);
        CloseSubPanel();
        Theatre.Restart();
        if (HeroList.ShownLineup != null) HeroList.OnChangeButtons();
        var wanted = FindWanted(opened);
        if (wanted != null) HeroList.ListAndSelect(wanted);
        else HeroList.SelectHeroFromData(opened is not { MainToHero: false } && last is { IsOwn: true } ? last : null);
        if (opened is { MainToHero: false, HeroID: not 0, LineupKind: < LineupManager.KIND.MAX })
        {
            OnClickMenuUpgrade();
            isSentToRaise = true;
            // On the lineup screen, the player can also select heroes who aren't in the lineup.
            if (LineupManager.Instance.GetLineupIndex(opened.LineupKind, opened.HeroID) >= 0)
                HeroList.OnClickLineup(opened.LineupKind);
        }
    }

    /// <summary>Returns the hero with whom the screen must open; null if it can be any hero.</summary>
    static HeroData? FindWanted(InitData? opened)
    {
        if (opened is { MainToHero: false }) return HeroData.GET(opened.HeroID);
        // The badge in the hub has announced a new hero, so he is shown first.
        return RecordManager.Instance.GetNewItemList(RecordManager.Kind.Hero)?.Select(HeroData.GET)
            .FirstOrDefault(static hero => hero is { IsOwn: true });
    }

    /// <summary>
    /// Loads the hero with whom the screen will open and the place around him, so that both appear together.
    /// </summary>
    bool IEarlyLoader.IsLoaded(string? data)
    {
        if (!Loop.View.HasWindow) return true;
        var opened = string.IsNullOrEmpty(data) ? null : JsonSerializer.Deserialize<InitData>(data);
        var hero = (data == null ? null : FindWanted(opened)) ?? LastUpdateHeroData
            ?? HeroData.HEROES_LIST.Where(static hero => hero.IsOwn).MaxBy(static hero => (hero.Rank, -hero.ID));
        if (hero == null) return true;
        bool hasHall = Loop.Meshes.Prepare(HallOf(hero));
        bool hasFigure = Portraits.Of(Loop).Prepare(Outfit.From(hero).Figure);
        return hasHall && hasFigure;
    }

    /// <summary>Returns the place in which heroes of the hero's race are shown.</summary>
    Stage HallOf(HeroData hero) => Loop.Assets.Load<Stage>($"hero_{(int)hero.UNIT_SCRIPT.race}")!;

    /// <summary>
    /// Prepares the screen for a tutorial: closes the panels, opens the first page and selects <see cref="FindPupil"/>.
    /// </summary>
    public void InitForTutorial()
    {
        CloseSubPanel();
        HeroList.SelectHeroFromData(FindPupil());
        HeroInfoPanels.OnClickMainPanel();
    }

    /// <summary>
    /// Returns the hero with the lowest levels, who is the cheapest to upgrade. Heroes in the lineup for the world map
    /// come first, so that the player spends nothing on a hero who doesn't fight.
    /// </summary>
    internal static HeroData FindPupil() => HeroData.HEROES_LIST.Where(static hero => hero.IsOwn)
        .MinBy(static hero => (!IsInWorldLineup(hero), hero.Rank + hero.Tech))!;

    static bool IsInWorldLineup(HeroData hero) =>
        LineupManager.Instance.GetLineupIndex(LineupManager.KIND.WORLD, hero.ID) >= 0;

    public void OnClickMenuUpgrade() => Open(HeroScreenLayout.Scene.Raise);

    public void OnClickMenuSkin() => Open(HeroScreenLayout.Scene.Skin);

    public void OnClickMenuSpray() => Open(HeroScreenLayout.Scene.Spray);

    /// <summary>Closes the open panel. The hero takes off the skin or spray that he has only tried on.</summary>
    public void CloseSubPanel()
    {
        Overclock.End();
        LastUpdateHeroData?.EndPreview();
        SubPanel = HeroScreenLayout.Scene.Rest;
        isSentToRaise = false;
        NewPlace.Object.Active = false;
    }

    /// <summary>Shows a button that leads to a new mod slot, until the upgrade panel is closed.</summary>
    public void OfferPlace(int slot) => (NewPlace.Object.Active, NewPlace.Tapped) = (true, () => OnClickModSlot(slot));

    public void OnClickItemSlot() => OpenView(View.item, $"{LastUpdateHeroData!.ID}");

    /// <summary>
    /// Opens the list of mods for a slot. If the slot is still locked, opens the upgrade panel, which says at which
    /// tech the next one opens.
    /// </summary>
    public void OnClickModSlot(int slot)
    {
        if (EquipmentRules.IsOpen(slot, LastUpdateHeroData!.Tech))
            OpenView(View.mod, ModView.BuildInitData(LastUpdateHeroData.ID, slot));
        else OnClickMenuUpgrade();
    }

    /// <summary>Explains the hero's race. Called when the player taps its icon.</summary>
    public void OnClickRace() => UIPopupManager.ShowHeroTypeInfoToolTip();

    public void OnClickHeroTalk() =>
        OpenView(View.book, BookView.BuildInitData(LastUpdateHeroData!.ID, showCommentView: false, 0));

    protected override void OnCreate()
    {
        if (Object.Get<UIView>() is { } view)
        {
            view.InitAction = InitAction;
            view.ReturnAction = Renew;
            view.StepBack = ClosePanel;
        }
        HeroTalk.Active = UIViewManager.IsOpen;
        SlotsPanel.Open(UIViewManager.IsOpen, UIViewManager.IsOpen ? OnClickModSlot : null);
    }

    protected override void OnShow()
    {
        HeroListForPanel.OnChangeSelectedHeroEvent += Pick;
        HeroListForPanel.OnDoubleClickHeroEvent += RestoreHero;
    }

    protected override void OnHide()
    {
        HeroListForPanel.OnChangeSelectedHeroEvent -= Pick;
        HeroListForPanel.OnDoubleClickHeroEvent -= RestoreHero;
        LastUpdateHeroData?.EndPreview();
    }

    /// <summary>Redraws the panels when any displayed value has changed, whatever the cause.</summary>
    protected override void OnFrame()
    {
        if (LastUpdateHeroData is not { } hero) return;
        bool isRaised = SubPanel == HeroScreenLayout.Scene.Raise;
        var plan = isRaised ? UpgradePanel.Plan : null;
        var scene = plan is { IsOverclock: true } ? HeroScreenLayout.Scene.Wind : SubPanel;
        if (Overclock.Hero != null) scene = Overclock.Scene;
        Theatre.Play(scene, hasList: Overclock.Hero == null || plan is { Repeats: > 0 });
        int[] mods = hero.ModID;
        var now = new ShownState(hero, hero.Rank, hero.Tech, hero.AdditionalSkillIndex, hero.Item,
            hero.activeSkinScript, hero.activeSprayScript, (mods[0], mods[1], mods[2], mods[3], mods[4]),
            plan?.Rank ?? hero.Rank, plan?.Tech ?? hero.Tech, isRaised, UserRecord.Instance.DazoMissionRewardId,
            HeroList.ShownLineup);
        if (now == state) return;
        if (now.Skin != state.Skin && now.Hero == state.Hero) HeroList.UpdateHeroFace();
        state = now;
        ShowHero(hero, now.PlannedRank, now.PlannedTech);
    }

    static void OpenView(View view, string? data) => UIViewManager.Instance.PushView(view, data);

    /// <summary>Updates the screen when the player returns to it from another one.</summary>
    void Renew()
    {
        state = default;
        HeroViewer.SetData(LastUpdateHeroData);
        Open(SubPanel);
    }

    bool ClosePanel()
    {
        if (Friend.MissionPanel.Active)
        {
            Friend.OnClickMission();
            return true;
        }
        if (SubPanel == HeroScreenLayout.Scene.Rest || isSentToRaise) return false;
        CloseSubPanel();
        return true;
    }

    void ShowHero(HeroData hero, int rank, int tech)
    {
        var race = hero.UNIT_SCRIPT.race;
        Race.Sprite = HeroFace.GET_RACE_SPRITE(race);
        InfoTitles.Text = UIColor.OnDark(hero.GetName());
        HeroInfoPanels.SetData(hero, rank, tech, state.IsRaised);
        SlotsPanel.SetData(hero, tech);
        ShowMenu(hero);
        Friend.SetData(hero);
        ScanPanel.SetData(hero, state.Lineup);
        HeroViewer.UpdateRankTechText(rank, tech);
        HeroViewer.UpdatePower(
            (rank, tech) == (hero.Rank, hero.Tech)
                ? hero.Power
                : new HeroData(hero.ID, rank, tech) { Item = hero.Item }.Power);
    }

    void ShowMenu(HeroData hero)
    {
        MenusPanel.Part<Image>("Skin/SkinSlotRank").Color = HeroEquipmentSlots.GemOf(hero.GetSkinRank());
        MenusPanel.Part<Image>("Spray/SpraySlotRank").Color = HeroEquipmentSlots.GemOf(hero.GetSprayRank());
        bool isOverclock = new UpgradePlan(hero).IsOverclock;
        MenusPanel.Part<Label>("Upgrade/Line/Label").Text = Lang.MSG(isOverclock ? "OVERCLOCK" : "UPGRADE");
        MenusPanel.Part<Image>("Upgrade/Line/Icon").Sprite =
            Resources.Load<Sprite>(isOverclock ? "nav/overclock" : "nav/upgrade");
    }

    void Open(HeroScreenLayout.Scene panel)
    {
        if (LastUpdateHeroData is not { } hero) return;
        (SubPanel, NewPlace.Object.Active) = (panel, false);
        // The panel must be visible before it is filled, because hidden elements have no size.
        Theatre.Play(panel, hasList: true);
        if (panel == HeroScreenLayout.Scene.Raise) UpgradePanel.SetData(hero);
        else if (panel == HeroScreenLayout.Scene.Skin) SkinPanel.SetData(hero);
        else if (panel == HeroScreenLayout.Scene.Spray) SprayPanel.SetData(hero);
    }

    /// <summary>Shows another hero. The open panel stays open.</summary>
    void Pick(HeroFace face)
    {
        Overclock.End();
        LastUpdateHeroData?.EndPreview();
        bool isFirst = LastUpdateHeroData == null;
        LastUpdateHeroData = face.heroData!;
        EnterHall(HallOf(LastUpdateHeroData), isFirst);
        HeroViewer.SetData(face.heroData);
        Open(SubPanel);
    }

    /// <summary>Shows a hall while a picture of the previous one fades.</summary>
    /// <param name="isFirst">Whether the screen is just opening, and the player hasn't seen another hall.</param>
    void EnterHall(Stage hall, bool isFirst)
    {
        var before = isFirst || Ground.Stage == hall ? null : Loop.View.Capture();
        Ground.Stage = hall;
        if (before != null) Afterimage.FadeBehind(HeroViewer.Object, before);
    }

    void RestoreHero()
    {
        LastUpdateHeroData ??= HeroList.SelectedHeroFace!.heroData;
        HeroViewer.SetData(LastUpdateHeroData);
    }
}
