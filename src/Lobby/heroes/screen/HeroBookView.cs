using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>One of the player's heroes stands on the stage of his race. Here he is read about, raised, dressed and equipped.</summary>
public sealed class HeroBookView : Screen
{
    /// <summary>Each so many levels of craft open one more place for a bookmark.</summary>
    public const int REQ_MOD_TECH = EquipmentRules.SkillForPlace;

    ShownState state;

    /// <summary>Whoever was sent here to raise somebody goes back from there to where he came from.</summary>
    bool isSentToRaise;

    /// <param name="HeroID">0 for none in particular.</param>
    /// <param name="LineupKind">Of whose heroes one is to be raised.</param>
    /// <param name="MainToHero">Whoever was looked at last.</param>
    public sealed record InitData(int HeroID, LineupManager.KIND LineupKind, bool MainToHero);

    /// <summary>All that the pages depend on.</summary>
    readonly record struct ShownState(HeroData Hero, int Rank, int Tech, int Skill, ItemScript? Item, SkinScript? Skin, SprayScript? Spray,
        (int, int, int, int, int) Mods, int PlannedRank, int PlannedTech, bool IsRaised, int Missions, LineupManager.KIND? Lineup);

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

    /// <summary>Leads to the bookmarks for a place that has just opened.</summary>
    public required Button NewPlace { get; set; }

    public required Label InfoTitles { get; set; }
    public required Image Race { get; set; }
    public required StageView Ground { get; set; }

    /// <summary>The hero who is shown; none before the first.</summary>
    [NotCopied]
    public HeroData? LastUpdateHeroData { get; set; }

    /// <summary>What lies open in place of the menu.</summary>
    [NotCopied]
    public HeroScreenLayout.Scene SubPanel { get; private set; } = HeroScreenLayout.Scene.Rest;

    HeroScreenLayout Theatre => Object.Get<HeroScreenLayout>()!;

    public OverclockSeries Overclock => Object.Get<OverclockSeries>()!;

    /// <summary>The parameter that opens this view from the hub.</summary>
    internal static string HubInitData => BuildInitData(0, LineupManager.KIND.MAX, main_to_hero: true);

    public static string BuildInitData(int hero_id, LineupManager.KIND lineup_kind, bool main_to_hero) =>
        JsonSerializer.Serialize(new InitData(hero_id, lineup_kind, main_to_hero));

    public void InitAction(string? data)
    {
        var opened = string.IsNullOrEmpty(data) ? null : JsonSerializer.Deserialize<InitData>(data);
        var last = LastUpdateHeroData == null ? null : HeroData.GET(LastUpdateHeroData.ID); // Somebody else may have signed in.
        (LastUpdateHeroData, state) = (null, default);
        CloseSubPanel();
        if (HeroList.ShownLineup != null) HeroList.OnChangeButtons();
        var joined = RecordManager.Instance.GetNewItemList(RecordManager.Kind.Hero)?.Select(HeroData.GET).FirstOrDefault(hero => hero is { IsOwn: true });
        // The mark on the way here has promised him.
        if (opened is not { MainToHero: false }) HeroList.SelectHeroFromData(joined ?? (last is { IsOwn: true } ? last : null));
        else HeroList.SelectHeroFromData(opened.HeroID == 0 ? null : HeroData.GET(opened.HeroID));
        if (opened is { MainToHero: false, HeroID: not 0, LineupKind: < LineupManager.KIND.MAX })
        {
            OnClickMenuUpgrade();
            isSentToRaise = true;
            HeroList.OnClickLineup(opened.LineupKind);
        }
    }

    /// <summary>As a lesson begins: nothing is open but the first page, of whoever costs least to raise if it is about nobody else.</summary>
    public void InitForTutorial(HeroData? hero = null)
    {
        CloseSubPanel();
        HeroList.SelectHeroFromData(hero ?? HeroData.HEROES_LIST.Where(static hero => hero.IsOwn).MinBy(static hero => hero.Rank + hero.Tech));
        HeroInfoPanels.OnClickMainPanel();
    }

    public void OnClickMenuUpgrade() => Open(HeroScreenLayout.Scene.Raise);

    public void OnClickMenuSkin() => Open(HeroScreenLayout.Scene.Skin);

    public void OnClickMenuSpray() => Open(HeroScreenLayout.Scene.Spray);

    /// <summary>Whatever he has tried on he takes off again.</summary>
    public void CloseSubPanel()
    {
        Overclock.End();
        LastUpdateHeroData?.EndPreview();
        (SubPanel, isSentToRaise, NewPlace.Object.Active) = (HeroScreenLayout.Scene.Rest, false, false);
    }

    /// <summary>As long as he is raised: afterwards one sees it on his cord.</summary>
    public void OfferPlace(int slot) => (NewPlace.Object.Active, NewPlace.Tapped) = (true, () => OnClickModSlot(slot));

    public void OnClickItemSlot() => Visit(View.item, $"{LastUpdateHeroData!.ID}");

    public void OnClickModSlot(int slot)
    {
        if (EquipmentRules.IsOpen(slot, LastUpdateHeroData!.Tech)) Visit(View.mod, ModView.BuildInitData(LastUpdateHeroData.ID, slot));
    }

    /// <summary>What his seal means.</summary>
    public void OnClickRace() => UIPopupManager.ShowHeroTypeInfoToolTip();

    public void OnClickHeroTalk() => Visit(View.book, BookView.BuildInitData(LastUpdateHeroData!.ID, showCommentView: false, 0));

    protected override void OnCreate()
    {
        if (Object.Get<UIView>() is { } view) (view.InitAction, view.ReturnAction, view.StepBack) = (InitAction, Renew, ClosePanel);
        HeroTalk.Active = UIViewManager.IsOpen;
        SlotsPanel.Open(UIViewManager.IsOpen, UIViewManager.IsOpen ? OnClickModSlot : null);
    }

    protected override void OnShow()
    {
        HeroListForPanel.OnChangeSelectedHeroEvent += Pick;
        HeroListForPanel.OnDoubleClickHeroEvent += PickAgain;
    }

    protected override void OnHide()
    {
        HeroListForPanel.OnChangeSelectedHeroEvent -= Pick;
        HeroListForPanel.OnDoubleClickHeroEvent -= PickAgain;
        LastUpdateHeroData?.EndPreview();
        RecordManager.Instance.SaveData(RecordData.Kind.New); // Whom the player has looked at is nobody new tomorrow either.
    }

    /// <summary>Whatever changes him, a rise, a reply, another screen, is seen here without being told.</summary>
    protected override void OnFrame()
    {
        if (LastUpdateHeroData is not { } hero) return;
        bool isRaised = SubPanel == HeroScreenLayout.Scene.Raise;
        var plan = isRaised ? UpgradePanel.Plan : null;
        var scene = Overclock.Hero != null ? Overclock.Scene : plan is { IsOverclock: true } ? HeroScreenLayout.Scene.Wind : SubPanel;
        Theatre.Play(scene, hasList: Overclock.Hero == null || plan is { Repeats: > 0 });
        int[] mods = hero.ModID;
        var now = new ShownState(hero, hero.Rank, hero.Tech, hero.AdditionalSkillIndex, hero.Item, hero.activeSkinScript, hero.activeSprayScript,
            (mods[0], mods[1], mods[2], mods[3], mods[4]),
            plan?.Rank ?? hero.Rank, plan?.Tech ?? hero.Tech, isRaised, UserRecord.Instance.DazoMissionRewardId, HeroList.ShownLineup);
        if (now == state) return;
        if (now.Skin != state.Skin && now.Hero == state.Hero) HeroList.UpdateHeroFace();
        state = now;
        ShowHero(hero, now.PlannedRank, now.PlannedTech);
    }

    static void Visit(View view, string? data) => UIViewManager.Instance.PushView(view, data);

    /// <summary>What other screens have done shows, too.</summary>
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
        Ground.Stage = Loop.Assets.Load<Stage>($"hero_{(int)race}");
        Race.Sprite = HeroFace.GET_RACE_SPRITE(race);
        InfoTitles.Text = UIColor.OnDark(hero.GetName());
        HeroInfoPanels.SetData(hero, rank, tech, state.IsRaised);
        SlotsPanel.SetData(hero, tech);
        ShowMenu(hero);
        Friend.SetData(hero);
        ScanPanel.SetData(hero, state.Lineup);
        HeroViewer.UpdateRankTechText(rank, tech);
        HeroViewer.UpdatePower((rank, tech) == (hero.Rank, hero.Tech) ? hero.Power : new HeroData(hero.ID, rank, tech) { Item = hero.Item }.Power);
    }

    void ShowMenu(HeroData hero)
    {
        MenusPanel.Part<Image>("Skin/SkinSlotRank").Color = HeroEquipmentSlots.GemOf(hero.GetSkinRank());
        MenusPanel.Part<Image>("Spray/SpraySlotRank").Color = HeroEquipmentSlots.GemOf(hero.GetSprayRank());
        bool isOverclock = new UpgradePlan(hero).IsOverclock;
        MenusPanel.Part<Label>("Upgrade/Line/Label").Text = Lang.MSG(isOverclock ? "OVERCLOCK" : "UPGRADE");
        MenusPanel.Part<Image>("Upgrade/Line/Icon").Sprite = Resources.Load<Sprite>(isOverclock ? "nav/overclock" : "nav/upgrade");
    }

    void Open(HeroScreenLayout.Scene panel)
    {
        if (LastUpdateHeroData is not { } hero) return;
        (SubPanel, NewPlace.Object.Active) = (panel, false);
        Theatre.Play(panel, hasList: true); // What is hidden has no size to be filled by.
        if (panel == HeroScreenLayout.Scene.Raise) UpgradePanel.SetData(hero);
        else if (panel == HeroScreenLayout.Scene.Skin) SkinPanel.SetData(hero);
        else if (panel == HeroScreenLayout.Scene.Spray) SprayPanel.SetData(hero);
    }

    /// <summary>What is open stays open for the next one.</summary>
    void Pick(HeroFace face)
    {
        Overclock.End();
        LastUpdateHeroData?.EndPreview();
        LastUpdateHeroData = face.heroData;
        HeroViewer.SetData(face.heroData);
        Open(SubPanel);
    }

    void PickAgain()
    {
        LastUpdateHeroData ??= HeroList.SelectedHeroFace!.heroData;
        HeroViewer.SetData(LastUpdateHeroData);
    }
}
