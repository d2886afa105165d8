namespace Fablemarch.Battle;

/// <summary>The Long Green. The first grades play in one scene, which is a little more festive for each.</summary>
public sealed class LeagueSettingManager() : LeagueFieldSettingManager(LineupManager.ENEMY.LEAGUE)
{
    public override string GetMapFileName() => "league";

    protected override void Prepare()
    {
        if (GameMaster.Instance.SelectedBattle.Opponent.Grade is <= 2 and var grade)
            ShowOnly(grade switch { 0 => "hero_league_grade_e", 1 => "hero_league_grade_d", _ => "hero_league_grade_c" });
        base.Prepare();
    }
}
