namespace Fablemarch.Battle;

/// <summary>Factory for a battle between two lineups.</summary>
public class LeagueFactoryManager : FactoryManager
{
    /// <summary>Shows each death in slow motion, on both sides.</summary>
    public override void PlaySlowDeath(StageAnimationHandler dying, HeroData? attacker) => PlaySlowDeathWithBanner(dying, attacker);

    protected override CameraManager AddCamera(SceneObject cameras) => cameras.Add<LeagueCameraManager>();

    protected override ISettingManager CreateStageSetup() => new LeagueSettingManager();

    protected override StageHeroManager AddHeroes(SceneObject parent) => parent.Add<LeagueHeroManager>();
}
