namespace Fablemarch.Battle;

/// <summary>Stage setup for friendly battles, which use a battlefield in the league's scene.</summary>
public sealed class FriendlySettingManager : LeagueSettingManager
{
    protected override LineupManager.ENEMY Opponent => LineupManager.ENEMY.FRIENDLY;

    protected override string Ground => "Garden";

    public override string GetMapFileName() => "friendly";

    public override void AddPlayController(SceneObject parent) => parent.Add<FriendlyPlayController>();
}
