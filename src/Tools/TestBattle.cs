namespace Fablemarch.Tools;

/// <summary>
/// Battle for tests and development scenes: a field with all its managers, but without the rules of a game mode. Units
/// are placed one by one.
/// </summary>
public sealed class TestBattle
{
    /// <param name="control">Adds the battle's controller to the given object. Null for the usual one.</param>
    /// <param name="kind">The kind of battle that units and managers believe to be in.</param>
    public TestBattle(Loop loop, Func<SceneObject, StagePlayController>? control = null,
        GameMaster.SceneType kind = GameMaster.SceneType.STAGE, string scene = "stage_1")
    {
        ScriptManager.LoadAllScripts(true);
        var master = GameMaster.Instance;
        master.LoadedScene = kind;
        master.SelectedBattle.StageID = 1;
        master.SelectedBattle.Progress = 1;
        master.SelectedBattle.Seed = "seed";
        Field = loop.Assets.Load<SceneObject>($"scenes/{scene}")!.Copy().GetBelow<StageResourceManager>()!;
        Field.battleManager = Resources.Load<SceneObject>("BattleManager")!.Copy().Get<BattleManager>()!;
        var services = new Services(Field);
        FactoryManager.SetFactorMananger(services);
        services.CameraManager.initData(0);

        var commands = CommandManager.Instance;
        commands.init();
        commands.addTargetName(Field.Object, "pc");
        commands.addTargetName(Field.battleManager!.Object, "heromanager");
        Controller = (control ?? (static root => root.Add<StagePlayController>()))(Field.battleManager!.Object);
    }

    public StageResourceManager Field { get; }

    public StagePlayController Controller { get; }

    /// <summary>
    /// Places a unit from the tables. It can be attacked, but does nothing itself before <see cref="Fight"/>.
    /// </summary>
    public SceneObject Place(int id, bool isBlue, float x, float z, int rank = 1) =>
        Place(new HeroData(id, rank, 0), isBlue, x, z);

    /// <summary>
    /// Places a unit that may have its own skin or weapon. It does nothing itself before <see cref="Fight"/>.
    /// </summary>
    public SceneObject Place(HeroData hero, bool isBlue, float x, float z)
    {
        var placement = Field.placementmanager;
        var unit = placement.SetComponents(hero, isBlue ? 0 : 1)
            ?? throw new ArgumentException($"There is no unit {hero.ID}, or it has no figure.", nameof(hero));
        unit.Transform.LocalPosition = new(x, 0, z);
        unit.Transform.LocalEuler = new(0, isBlue ? 90 : 270, 0);
        if (hero.UNIT_SCRIPT.kind == Unit.KIND.HERO) placement.SetHero(unit, isBlue, BattleContext.Heroes.heros.Count);
        else unit.Get<StageAIHandler>()!.SetTeam(isBlue);
        if (hero.UNIT_SCRIPT.kind == Unit.KIND.SUPERMONSTER)
            placement.InitSuperMonsterParts(unit, new PlacementUnitData(), 0, hero);
        unit.Active = true;
        if (isBlue) Field.unitController.AddBlueTeam(unit, isSummon: false, isLinkUnit: false, 0);
        else Field.unitController.AddRedTeam(unit, isSummon: false, isLinkUnit: false, 0);
        return unit;
    }

    /// <summary>Takes a unit off the field as if it had never been there.</summary>
    public void Remove(SceneObject unit)
    {
        Field.unitController.RemoveDieUnit(unit);
        unit.DestroyNow();
    }

    /// <summary>Loads the assets of all units on the field, as a loading screen does.</summary>
    public void Preload()
    {
        List<SceneObject> units = [.. Field.unitController.Placed];
        foreach (var unit in units)
            BattleContext.MapSettings.PreloadUnit(unit.Get<StageUnitStatus>()!.GetHeroData(), unit);
        BattlePreloader.Preload(Field, units, units.Count);
    }

    /// <summary>Starts the clock and the AI of all units.</summary>
    public void Fight()
    {
        Field.gameTimeManager.StartBattle();
        BattleContext.Camera.playGameCamera();
        foreach (var unit in Field.unitController.getAll(true, [])) unit.Get<StageAIHandler>()!.startAI();
    }

    /// <summary>Factory for the managers of the battle, like the one that each game mode has.</summary>
    sealed class Services : WorldFactoryManager
    {
        public Services(StageResourceManager field)
        {
            var root = field.battleManager!.Object;
            ResourceManager = field;
            var cameras = field.Loop.Scenes.Find("CameraManager")!;
            CameraManager = BattleMode.Current.IsDuel && BattleMode.Current.IsRanked
                ? cameras.Add<LeagueCameraManager>()
                : cameras.Add<WorldCameraManager>();
            HeroManager = root.Add<StageHeroManager>();
            HeroManager.init();
            SettingManager = root.Add<MapSettingManager>();
            SettingManager.stage = new() { WC = 1 };
            SettingManager.cameraData =
                MapJsonManager.GetCameraJsonToFile(CameraManager is LeagueCameraManager ? 1 : 0);
        }
    }
}
