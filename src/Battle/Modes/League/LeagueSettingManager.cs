namespace Fablemarch.Battle;

/// <summary>Stage setup for a battle between two lineups. Also shows the names of both players.</summary>
public class LeagueSettingManager : ISettingManager
{
    // Distance between the starting positions of two heroes who stand one behind the other in the lineup, in metres.
    const float RowDistance = 2.5f;
    // Distance between the starting positions of two heroes who stand side by side in the lineup, in metres.
    const float ColumnDistance = 1.8f;

    /// <summary>
    /// Names of the objects with different grounds in the common league scene. Only one of them is shown.
    /// </summary>
    static readonly IReadOnlyList<string> grounds = ["hero_league_grade_e", "hero_league_grade_d",
        "hero_league_grade_c", "Garden"];

    protected override HeroData?[]? Foes => LineupManager.Instance.GetCompletedEnemyLineup(Opponent);

    protected virtual LineupManager.ENEMY Opponent => LineupManager.ENEMY.LEAGUE;

    /// <summary>
    /// Name of the object with the ground for this battle. Null for the higher league grades, which have scenes of
    /// their own.
    /// </summary>
    protected virtual string? Ground =>
        GameMaster.Instance.SelectedBattle.Opponent.Grade switch
        {
            0 => grounds[0],
            1 => grounds[1],
            <= 2 => grounds[2],
            _ => null,
        };

    public override string GetMapFileName() => "league";

    public override void AddPlayController(SceneObject parent) => parent.Add<LeaguePlayController>();

    /// <summary>
    /// Returns the position of a hero in the formation. The red formation is a mirror image of the blue one.
    /// </summary>
    public override Vector3 GetHeroPosition(int cell, bool isBlue, bool isCorrection) =>
        base.GetHeroPosition(cell, isBlue, isCorrection: false) * (isBlue ? 1 : -1);

    /// <summary>
    /// Returns the viewing direction of a hero. The lineups face each other from the left and the right.
    /// </summary>
    public override Quaternion GetHeroRotation() => Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);

    protected override void Prepare()
    {
        if (Ground is { } ground)
            foreach (string name in grounds)
                if (manager.Loop.Scenes.Current.Find(name) is { } one) one.Active = name == ground;
        Send(Command.Type.commandLeagueInfo, UserData.Instance.Nickname,
            LineupManager.Instance.GetEnemyNickname(Opponent) ?? "");
    }

    protected override int RankOf(int unit, int wave) => StageUnitScript.GET(unit)?.hero_level ?? 0;

    protected override Vector3 PlaceOf(float ahead, float aside) =>
        new(-ColumnDistance * aside, 0, RowDistance * ahead);
}
