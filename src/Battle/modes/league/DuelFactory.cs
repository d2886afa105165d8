namespace Fablemarch.Battle;

/// <summary>Two lineups against each other: whoever falls is mourned, on both sides.</summary>
public abstract class DuelFactory<TCamera, TSetUp> : BattleFactory<TCamera, TSetUp> where TCamera : CameraManager, new() where TSetUp : ISettingManager, new()
{
    public override void PlaySlowDeath(StageAnimationHandler dying, HeroData? attacker) => Mourn(dying, attacker);

    protected override StageHeroManager AddHeroes(SceneObject parent) => parent.Add<LeagueHeroManager>();
}
