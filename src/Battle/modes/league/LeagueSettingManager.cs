namespace Fablemarch.Battle;

/// <summary>Sets up a field with two lineups, and shows the names of both players.</summary>
public class LeagueSettingManager : ISettingManager
{
    /// <summary>Distance between two rows, and between two columns of a lineup. The first column stands in front.</summary>
    const float Row = 2.5f, Column = 1.8f;

    /// <summary>Objects that share a scene. Only one of them is shown.</summary>
    static readonly IReadOnlyList<string> grounds = ["hero_league_grade_e", "hero_league_grade_d", "hero_league_grade_c", "Garden"];

    protected override HeroData?[]? Foes => LineupManager.Instance.GetCompletedEnemyLineup(Opponent);

    protected virtual LineupManager.ENEMY Opponent => LineupManager.ENEMY.LEAGUE;

    /// <summary>Name of the object to show as ground. Null if the scene has only one: the higher grades have scenes of their own.</summary>
    protected virtual string? Ground =>
        GameMaster.Instance.SelectedBattle.Opponent.Grade switch { 0 => grounds[0], 1 => grounds[1], <= 2 => grounds[2], _ => null };

    public override string GetMapFileName() => "league";

    public override void AddPlayController(SceneObject parent) => parent.Add<LeaguePlayController>();

    /// <summary>The red lineup is mirrored, so that both players see the formation that they chose.</summary>
    public override Vector3 GetHeroPosition(int cell, bool isBlue, bool isCorrection) =>
        base.GetHeroPosition(cell, isBlue, isCorrection: false) * (isBlue ? 1 : -1);

    /// <summary>The lineups stand on the left and on the right.</summary>
    public override Quaternion GetHeroRotation() => Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);

    protected override void Prepare()
    {
        if (Ground is { } ground)
            foreach (string name in grounds)
                if (manager.Loop.Scenes.Current.Find(name) is { } one) one.Active = name == ground;
        Send(Command.Type.commandLeagueInfo, UserData.Instance.Nickname, LineupManager.Instance.GetEnemyNickname(Opponent) ?? "");
    }

    protected override int RankOf(int unit, int wave) => StageUnitScript.GET(unit)?.hero_level ?? 0;

    protected override Vector3 PlaceOf(float ahead, float aside) => new(-Column * aside, 0, Row * ahead);
}
