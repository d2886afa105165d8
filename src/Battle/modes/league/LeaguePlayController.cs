using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Controls the course of a league battle.</summary>
public class LeaguePlayController : DuelPlayController
{
    // Half the size of the arena, the margin without units, and the radius of the space that a unit needs.
    const float Width = 12, Depth = 14.4f, ArenaMargin = 0.5f, Girth = 0.5f;
    const int Attempts = 30; // Number of random positions that are tried to find a free one for a unit.

    /// <summary>Whether the opening camera movement starts at the camera's current position.</summary>
    protected virtual bool IsBlendedIn => false;

    public override void init()
    {
        base.init();
        mapCenter = Vector3.Zero;
    }

    public override void StartBattleScene()
    {
        Start(BattleContext.Camera.playBlendingBattleCameraAnimation(IsBlendedIn));
        hmanager.playHeroScene();
    }

    public override Vector3 Middle => mapCenter;

    public override bool IsInSectionRange(Vector3 point) => MathF.Abs(point.X - mapCenter.X) <= Width && MathF.Abs(point.Z - mapCenter.Z) <= Depth;

    public override Vector3 GetRandomPosition(SceneObject unit, bool isIn, bool isCenter)
    {
        for (int attempt = 0; isIn && !isCenter && attempt < Attempts; attempt++)
        {
            float x = CommandDice.Between(ArenaMargin - Width, Width - ArenaMargin), z = CommandDice.Between(ArenaMargin - Depth, Depth - ArenaMargin);
            var place = mapCenter + new Vector3(x, 0, z);
            if (IsEmptyPosition(place, Girth)) return place;
        }
        return mapCenter;
    }

    protected override void Report(bool isWin)
    {
        var record = UserRecord.Instance;
        var (exp, points, boxes) = (UserData.Instance.Exp, record.LeagueWP, record.LeagueBox);
        LeagueEnd.Request(WhileAlive((LeagueEnd end) =>
        {
            if (!end.IsSucceed()) return;
            var result = new ResultUIData();
            result.initLeague(); // Before ClearEnemy, because it uses the opponent's name.
            LineupManager.Instance.ClearEnemy(LineupManager.ENEMY.LEAGUE);
            result.isWin = isWin;
            result.Fill(end, exp);
            result.AddItem(end.r_item_id);
            result.AddLeague(end.l_r_wp, end.l_wp, end.l_rank);
            result.AddBoxPoint(end.l_box - boxes);
            result.AddLeagueWinPoint(points, end.l_wp);
            result.AddLeagueTopRankingList(end.rank_list?.nickname ?? [], end.rank_list?.wp ?? []);
            ILobby.Current.ShowMatchResult(() => Show(result));
        }));
    }

    /// <summary>Starts the fight. The first battle of the tutorial starts with a story scene.</summary>
    protected override void Begin()
    {
        if (BattleContext.Field.stageEvent is { Destroyed: false } story && story.IsExistLeagueEvent(StageEventScript.SECTION_KIND.START_LEAGUE))
            story.PlayLeagueEvent(StageEventScript.SECTION_KIND.START_LEAGUE);
        else base.Begin();
    }
}
