namespace Fablemarch.Battle;

/// <summary>The company's back garden. It lies behind the green, in the same scene.</summary>
public sealed class FriendlySettingManager() : LeagueFieldSettingManager(LineupManager.ENEMY.FRIENDLY)
{
    public override string GetMapFileName() => "friendly";

    public override void AddPlayController(SceneObject parent) => parent.Add<FriendlyPlayController>();

    protected override void Prepare()
    {
        ShowOnly("Garden");
        base.Prepare();
    }
}
