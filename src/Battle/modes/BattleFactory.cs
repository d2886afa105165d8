namespace Fablemarch.Battle;

/// <summary>Puts the parts of a battle together. A mode says how it is seen, how its stage is set up and whose death is
/// slow, and changes the clock or the heroes' manager if it needs others.</summary>
public abstract class BattleFactory<TCamera, TSetUp> : FactoryManager, IFactoryManager
    where TCamera : CameraManager, new() where TSetUp : ISettingManager, new()
{
    const float TimeLimit = 300;

    public void Init(SceneObject parent)
    {
        var scenes = parent.Loop.Scenes;
        ResourceManager = scenes.Get<StageResourceManager>()!;
        ResourceManager.battleManager = parent.Get<BattleManager>()!;
        CameraManager = scenes.Find("CameraManager")!.Add<TCamera>();
        HeroManager = AddHeroes(parent);
        HeroManager.init();
        SettingManager = parent.Add<MapSettingManager>();
        SettingManager.Init(new TSetUp());
        SetClock(ResourceManager.gameTimeManager);
        OnPlaySlowDeathEvent += PlaySlowDeath;
    }

    public void Dispose() => OnPlaySlowDeathEvent -= PlaySlowDeath;

    /// <summary>Somebody dies: the moment may last a little longer.</summary>
    public abstract void PlaySlowDeath(StageAnimationHandler dying, HeroData? attacker);

    protected virtual StageHeroManager AddHeroes(SceneObject parent) => parent.Add<StageHeroManager>();

    protected virtual void SetClock(GameTimeManager clock)
    {
        clock.UpdateTimeEvent += clock.UpdateTime;
        clock.SetTimeLimit(TimeLimit);
    }

    /// <summary>With the name of whom it was who fell, and by whose hand.</summary>
    protected void Mourn(StageAnimationHandler dying, HeroData? attacker)
    {
        dying.DeathHandling.SlowTime();
        ResourceManager.popupDeathDirecing(dying.Object.Get<StageAIHandler>()!.IsBlueTeam(), dying.Object.Get<StageUnitStatus>()!.herodata, attacker);
    }
}
