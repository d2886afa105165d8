namespace Fablemarch.Game;

/// <summary>The Long Green. The first grades play in one scene, which is a little more festive for each.</summary>
public sealed class LeagueSettingManager() : GreenSettingManager(LineupManager.ENEMY.LEAGUE)
{
    static readonly IReadOnlyList<string> decorations = ["hero_league_grade_e", "hero_league_grade_d", "hero_league_grade_c"];

    public override string GetMapFileName() => "league";

    protected override void Prepare()
    {
        int grade = GameMaster.Instance.enemyLeagueGrade;
        for (int i = 0; i < decorations.Count && grade < decorations.Count; i++)
            if (manager.Loop.Scenes.Current.Find(decorations[i]) is { } decoration) decoration.Active = i == grade;
        base.Prepare();
    }
}
