namespace Fablemarch.Battle;

/// <summary>A green with a lineup at either end, and a name over each.</summary>
public abstract class LeagueFieldSettingManager(LineupManager.ENEMY opponent) : DuelSettingManager
{
    /// <summary>Between two rows, and between two columns of the lineup: the first column stands foremost.</summary>
    const float Row = 2.5f, Column = 1.8f;

    /// <summary>All grounds that lie in one scene.</summary>
    static readonly IReadOnlyList<string> grounds = ["hero_league_grade_e", "hero_league_grade_d", "hero_league_grade_c", "Garden"];

    protected override HeroData?[]? Foes => LineupManager.Instance.GetCompletedEnemyLineup(opponent);

    public override void AddPlayController(SceneObject parent) => parent.Add<LeaguePlayController>();

    /// <summary>The green lies from left to right.</summary>
    public override Quaternion GetHeroRotation() => Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);

    protected override void Prepare() =>
        Send(Command.Type.commandLeagueInfo, UserData.Instance.Nickname, LineupManager.Instance.GetEnemyNickname(opponent) ?? "");

    protected override Vector3 PlaceOf(float ahead, float aside) => new(-Column * aside, 0, Row * ahead);

    protected void ShowOnly(string ground)
    {
        foreach (string name in grounds)
            if (manager.Loop.Scenes.Current.Find(name) is { } one) one.Active = name == ground;
    }
}
