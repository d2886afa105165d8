namespace Fablemarch.Battle;

// Creates what the scene doesn't contain, before the factory of the mode uses it.
public sealed partial class StageResourceManager
{
    /// <summary>
    /// Length of the area behind a unit that the unit hides from the camera, as a multiple of the unit's width.
    /// </summary>
    const float HiddenDepth = 4;

    /// <summary>
    /// Assumed distance of the camera, for choosing positions where units don't hide each other. A constant, so that
    /// the camera can't influence the battle.
    /// </summary>
    const float SpectatorDistance = 22;

    protected override void OnCreate()
    {
        Loop.Navigation.Positioning.Depth = HiddenDepth;
        Loop.Navigation.Positioning.Distance = SpectatorDistance;
        LoadTemplates();
        enviromentmanager = Object.Add<EnvironmentManager>();
        if (mobAppearDirection == null) mobAppearDirection = Object.GetOrAdd<MobAppearDirection>();
        if (skillrangemanager == null) skillrangemanager = Object.GetOrAdd<SkillRangeManager>();
        SetWall();
        FindManagers();
        MakeCanvasParents();
        MakeChainAttackFilm();
        bossAppearUI = Renewed(null, "BossAppearUI", popupCanvas);
        StageUICanvas = StageUI.Get<Canvas>()!;
        BattleUICanvas = BattleUI.Get<Canvas>()!;
        BattleUICanvas.Object.Active = true;
    }

    protected override void OnFirstFrame()
    {
        SetResultUI();
        ResultWin = Renewed(ResultWin, "ResultWin", BattleUI)!;
        ResultDefeat = Renewed(ResultDefeat, "ResultDefeat", BattleUI)!;
    }

    void LoadTemplates()
    {
        HeroFxNumber = Template("HeroFxNumber")!;
        HeroFxNumberCritical = Template("HeroFxNumberCritical")!;
        HeroFxNumberStrength = Template("HeroFxNumberStrength")!;
        MobFxNumber = Template("MobFxNumber")!;
        MobFxNumberCritical = Template("MobFxNumberCritical")!;
        MobFxNumberStrength = Template("MobFxNumberStrength")!;
        FxNumberMiss = Template("FxNumberMiss")!;
        KnockDownFxNumber = Template("KnockDownFxNumber")!;
        ChainAttackFxNumber = Template("ChainAttackFxNumber")!;
        BuffText = Template("BuffText")!;
        ExitEffect = Template("exit");
        AppearEffect = Template("appear");
    }

    void FindManagers()
    {
        var scenes = Loop.Scenes;
        if (skillmessage == null) skillmessage = scenes.Get<SkillMessage>()!;
        if (buffmanager == null) buffmanager = scenes.Get<BuffManager>()!;
        if (targetmanager == null) targetmanager = Object.GetOrAdd<BattleTargetManager>();
        if (bufftextmanager == null) bufftextmanager = Object.GetOrAdd<BuffTextManager>();
        if (chainAttackManager == null) chainAttackManager = Object.GetOrAdd<ChainAttackManager>();
        if (HeroHPUI == null) HeroHPUI = scenes.Find("HeroHPCanvas")!;
        if (battleManager == null) battleManager = scenes.Get<BattleManager>(hiddenToo: true)!;
        if (BattleUI == null) BattleUI = scenes.Find("BattleUI")!;
        if (DeathDirecting == null) DeathDirecting = StageUI.FindInChildrenWithName<DeathDirecting>("DeathDirecting")!;
        if (gameTimeManager == null) gameTimeManager = Object.GetOrAdd<GameTimeManager>();
        worldStageDirectionManager = scenes.Get<WorldStageDirectionManager>();
    }

    void SetWall()
    {
        foreach (var wall in (ReadOnlySpan<Collider>)[worldWall, leagueWall, summonWall, defenceWall])
            wall.Object.Active = false;
        ActiveWall = BattleMode.Current.Wall(this);
        if (BattleMode.Current.HasStory) worldMapSettingManager = Object.Add<WorldMapSettingManager>();
        SetWallEnable(true);
    }

    void MakeCanvasParents()
    {
        foreach (var ui in (ReadOnlySpan<SceneObject>)[BuffTextUI, DamageHealUI, BubbleUI, SkillImageUI, SkillRangeUI,
            HeroHPUI])
            ui.GetOrAdd<Group>();
        MakeSides(DamageHealUI, "Damage");
        MakeSides(SkillImageUI, "Skill");
        MakeSides(HeroHPUI, "HPGauge");
        MakeSides(SkillRangeUI, "SkillRange");
    }

    /// <summary>Creates a group for each of the two teams.</summary>
    void MakeSides(SceneObject parent, string name)
    {
        for (int side = 0; side < 2; side++)
        {
            var child = new SceneObject($"{name}{side}", parent);
            _ = child.Add<Group>().Rect; // Objects below it are only visible if it has a rectangle.
            canvas2dChildren.Add(child);
        }
    }

    /// <summary>
    /// Reserves memory for damage numbers, texts and marks, so that showing them during the fight allocates none.
    /// </summary>
    internal void MakeRoomForSigns(int count)
    {
        foreach (var parent in canvas2dChildren) parent.Children.Reserve(count);
        BuffTextUI.Children.Reserve(count);
        BubbleUI.Children.Reserve(count);
    }

    void MakeChainAttackFilm()
    {
        if (Template("ChainAttackCinemaPlay") is not { } template) return;
        var film = template.Copy(Object);
        chainAttackManager.cinemaPlay = film.Get<CinemaPlay>();
    }

    void SetResultUI()
    {
        ResultUIManager = Renewed(ResultUIManager.OrNull()?.Object, "ResultUI", Object.Parent)?.Get<ResultUIManager>()!;
        if (ResultUIManager != null) ILobby.Current.OnResultScreenCreated(ResultUIManager);
    }

    /// <summary>
    /// Destroys the old object and returns a new hidden copy of the template object. Null if there is no template.
    /// </summary>
    static SceneObject? Renewed(SceneObject? before, string template, SceneObject? parent)
    {
        if (before != null) before.Destroy();
        if (Template(template) is not { } fresh) return null;
        var copy = fresh.Copy();
        copy.Active = false;
        copy.SetParent(parent, keepPlace: false);
        return copy;
    }

    static SceneObject? Template(string name) => Resources.Load<SceneObject>(name);
}
