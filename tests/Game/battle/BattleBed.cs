namespace Fablemarch.Game.Tests;

/// <summary>A battle without any mode: a field with all its managers, and whoever a test places on it. The same test gives the same battle.</summary>
public abstract class BattleBed : GameBed
{
    protected StageResourceManager Field { get; private set; } = null!;
    protected StagePlayController Controller { get; private set; } = null!;
    protected StageUnitController Teams => Field.unitController;

    /// <summary>The kind of battle that units and managers take it for.</summary>
    protected virtual GameMaster.SceneType Scene => GameMaster.SceneType.STAGE;

    protected virtual StagePlayController AddController(SceneObject to) => to.Add<Referee>();

    [SetUp]
    public void OpenBattle()
    {
        ScriptManager.LoadAllScripts(true);
        var master = GameMaster.Instance;
        (master.LoadedScene, master.SelectedStageID, master.Seed) = (Scene, 1, "seed");
        Loop.Scenes.Load("battle");
        Loop.Advance(FrameTime);

        Field = Loop.Scenes.Get<StageResourceManager>()!;
        Field.battleManager = Resources.Load<SceneObject>("BattleManager")!.Copy().Get<BattleManager>()!;
        FactoryManager.SetFactorMananger(new Services(Field));
        CommandManager.Instance.init();
        CommandManager.Instance.addTargetName(Field.Object, "pc");
        CommandManager.Instance.addTargetName(Field.battleManager.Object, "heromanager");
        Controller = AddController(Field.battleManager.Object);
    }

    /// <summary>Places any unit of the tables. It stands there and is a target, but does nothing of itself before <see cref="Fight"/>.</summary>
    protected SceneObject Place(int id, bool isBlue, float x, float z, int rank = 1)
    {
        var placement = Field.placementmanager;
        var hero = new HeroData(id, rank, 0);
        var unit = placement.SetComponents(hero, isBlue ? 0 : 1) ?? throw new ArgumentException($"There is no unit {id}, or it has no figure.", nameof(id));
        (unit.Transform.LocalPosition, unit.Transform.LocalEuler) = (new(x, 0, z), new(0, isBlue ? 90 : 270, 0));
        if (hero.UNIT_SCRIPT.kind == Unit.KIND.HERO) placement.SetHero(unit, isBlue, FactoryManager.Instance!.HeroManager.heros.Count);
        else unit.Get<StageAIHandler>()!.SetTeam(isBlue);
        unit.Active = true;
        if (isBlue) Teams.AddBlueTeam(unit, isSummon: false, isLinkUnit: false, 0);
        else Teams.AddRedTeam(unit, isSummon: false, isLinkUnit: false, 0);
        return unit;
    }

    /// <summary>Starts the clock and everybody's mind.</summary>
    protected void Fight()
    {
        Field.gameTimeManager.StartBattle();
        foreach (var unit in Teams.getAll(true, [])) unit.Get<StageAIHandler>()!.startAI();
    }

    /// <summary>What every mode's factory brings together.</summary>
    sealed class Services : FactoryManager
    {
        public Services(StageResourceManager field)
        {
            var root = field.battleManager.Object;
            ResourceManager = field;
            CameraManager = field.Loop.Scenes.Find("CameraManager")!.Add<CameraManager>();
            HeroManager = root.Add<StageHeroManager>();
            HeroManager.SetResourceManager(field);
            HeroManager.init();
            SettingManager = root.Add<MapSettingManager>();
            SettingManager.stage = new() { WC = 1 };
        }
    }
}
