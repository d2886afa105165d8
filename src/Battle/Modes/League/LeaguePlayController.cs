using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Controls the course of a league battle.</summary>
public class LeaguePlayController : DuelPlayController
{
    const float HalfWidth = 12; // Half the size of the arena along the x axis, in metres.
    const float HalfDepth = 14.4f; // Half the size of the arena along the z axis, in metres.
    const float ArenaMargin = 0.5f; // Width of the border of the arena in which no unit appears.
    const float FreeRadius = 0.5f; // Radius of the free space that a unit needs to appear.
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
        BattleContext.Display?.ShowDisplay(false);
        Start(BattleContext.Camera.playBlendingBattleCameraAnimation(IsBlendedIn));
        hmanager.playHeroScene();
    }

    public override Vector3 Middle => mapCenter;

    public override bool IsInSectionRange(Vector3 point) =>
        MathF.Abs(point.X - mapCenter.X) <= HalfWidth && MathF.Abs(point.Z - mapCenter.Z) <= HalfDepth;

    public override Vector3 GetRandomPosition(SceneObject unit, bool isIn, bool isCenter)
    {
        for (int attempt = 0; isIn && !isCenter && attempt < Attempts; attempt++)
        {
            float x = CommandDice.Between(ArenaMargin - HalfWidth, HalfWidth - ArenaMargin);
            float z = CommandDice.Between(ArenaMargin - HalfDepth, HalfDepth - ArenaMargin);
            var place = mapCenter + new Vector3(x, 0, z);
            if (IsEmptyPosition(place, FreeRadius)) return place;
        }
        return mapCenter;
    }

    protected override void Report(bool isWin)
    {
        var record = UserRecord.Instance;
        var exp = UserData.Instance.Exp;
        var points = record.LeagueWP;
        var boxes = record.LeagueBox;
        LeagueEnd.Request(WhileAlive((LeagueEnd end) =>
        {
            if (end.IsSucceed()) ShowWhenDue(() => Open(end));
        }));

        void Open(LeagueEnd end)
        {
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
        }
    }

    /// <summary>Starts the fight. The first battle of the tutorial starts with a story scene.</summary>
    protected override void Begin()
    {
        if (BattleContext.Field.stageEvent is { } story
            && story.IsExistLeagueEvent(StageEventScript.SECTION_KIND.START_LEAGUE))
        {
            story.PlayLeagueEvent(StageEventScript.SECTION_KIND.START_LEAGUE);
        }
        else base.Begin();
    }
}
