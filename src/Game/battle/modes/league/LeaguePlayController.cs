/*
 * Runs a league match from the opening flight to the result. StartBattleScene starts the camera
 * and the hero scene, StartPlay waits and then sets the units going, and CheckGameEnd sends a
 * command to its own object when a side is beaten. That command ends the game in
 * commandPlayHeroScene as a win or a defeat. SetResult then asks the server and fills the result
 * from its answer and from values kept before the request.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

/// <summary>The course of a match: both lineups fight by themselves until one of them has nobody left.</summary>
public class LeaguePlayController : StagePlayController
{
    /// <summary>
    /// Width and Depth are measured from the centre to the border, so the field is 24 by 28.8.
    /// </summary>
    const float Width = 12, Depth = 14.4f, Edge = 0.5f, Girth = 0.5f;
    const int Attempts = 30;

    /// <summary>The opening flight begins where the camera is.</summary>
    protected virtual bool IsBlendedIn => false;

    /// <summary>
    /// The cast throws when the battle has another kind of hero manager, so this controller needs a
    /// LeagueHeroManager.
    /// </summary>
    protected static LeagueHeroManager Lineups => (LeagueHeroManager)Battle.Heroes;

    public override void init()
    {
        // Set after the base has run, so that these values are the ones that stay.
        base.init();
        (isWaveType, mapCenter) = (false, Vector3.Zero);
    }

    public override void StartBattleScene()
    {
        // The flight runs on as a coroutine; the hero scene does not wait for its end.
        Start(Battle.Camera.playBlendingBattleCameraAnimation(IsBlendedIn));
        hmanager.playHeroScene();
    }

    public override void StartPlay(float delay) => Start(DelayStartPlay(delay));

    public override void StartHeroAI()
    {
        // The list is only borrowed and goes back at the end of the method, so nothing may keep
        // it.
        using var units = Loop.Borrow<SceneObject>();
        Battle.Units.GetBlueTeam(true, units);
        Battle.Units.GetRedTeam(true, units);
        foreach (var unit in units) unit.Get<StageAIHandler>()!.startAI();
    }

    /// <summary>Whoever falls together with the last opponent has not won.</summary>
    public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue)
    {
        if (isOver) return;
        // The own side is checked first: if both have nobody left, this is true and 0 is sent,
        // which commandPlayHeroScene takes for a defeat.
        bool isLost = immediatelyDefeat || Lineups.CheckBlueDefeat();
        if (isLost || Lineups.CheckRedDefeat()) Command.send(Object, Command.Type.commandPlayHeroScene, [isLost ? 0 : 1]);
    }

    public override void commandPlayHeroScene(Parameters parameters)
    {
        SetGameEnd();
        if (parameters.Int(0) != 0) WinBlueTeam();
        else DefeatBlueTeam();
    }

    public override bool IsInSectionRange(Vector3 point) => MathF.Abs(point.X - mapCenter.X) <= Width && MathF.Abs(point.Z - mapCenter.Z) <= Depth;

    public override Vector3 GetRandomPosition(SceneObject unit, bool isIn, bool isCenter)
    {
        // Draws places up to 11.5 to each side and 13.9 in depth, half a unit inside the border.
        // After 30 occupied ones, or when isIn is false or isCenter is true, the centre is
        // returned without a look at whether it is free.
        for (int attempt = 0; isIn && !isCenter && attempt < Attempts; attempt++)
        {
            var place = mapCenter + new Vector3(Rolls.Between(Edge - Width, Width - Edge), 0, Rolls.Between(Edge - Depth, Depth - Edge));
            if (IsEmptyPosition(place, Girth)) return place;
        }
        return mapCenter;
    }

    public override void MoveMobsStartAI(List<SceneObject> units) { }

    public override void SetEventState(bool isStart) { }

    public override void PlayEvent(int wave, StageEventScript.SECTION_KIND kind) { }

    /// <summary>Who beats stronger ones has more of it.</summary>
    public override float getRankPoint() => MathF.Max(0.1f, (getAvgRT(Lineups.redHeros) - getAvgRT(Lineups.blueHeros)) / 100 + 1);

    /// <summary>
    /// Empty places count towards the limit before they are dropped, and a team with nobody in it
    /// averages 0 instead of throwing.
    /// </summary>
    public static float getAvgRT(IEnumerable<SceneObject?> heroes) => heroes.Take(LineupManager.MEMBEM_MAX).OfType<SceneObject>()
        .Select(static hero => hero.Get<StageUnitStatus>()!.GetHeroData()).Select(static hero => (float)(hero.Rank + hero.Tech)).DefaultIfEmpty().Average();

    public override void SetResult(bool isWin)
    {
        if (GameMaster.Instance.Mode == CommandManager.Mode.REPLAY) return;
        var record = UserRecord.Instance;
        // Kept before the request, as the gains are told against them: 3 boxes before and 5 in the
        // answer show as 2.
        var (exp, points, boxes) = (UserData.Instance.Exp, record.LeagueWP, record.LeagueBox);
        LeagueEnd.Request(end =>
        {
            if (!end.IsSucceed()) return;
            var result = new ResultUIData();
            result.initLeague(); // With the name of an opponent who is forgotten next.
            LineupManager.Instance.ClearEnemy(LineupManager.ENEMY.LEAGUE);
            result.isWin = isWin;
            if (end.Tell(result, exp)) record.UpdateExp(false, false, true, false, false, false);
            result.AddItem(end.r_item_id);
            result.AddLeague(end.l_r_wp, end.l_wp, end.l_rank);
            result.AddBoxPoint(end.l_box - boxes);
            result.AddLeagueWinPoint(points, end.l_wp);
            result.AddLeagueTopRankingList(end.rank_list?.nickname ?? [], end.rank_list?.wp ?? []);
            GameMaster.Instance.MatchCounted(() => Show(result));
        });
    }

    /// <summary>Once everybody has come in; in the first match of all somebody says a word before.</summary>
    protected virtual IEnumerator<Wait> DelayStartPlay(float delay)
    {
        yield return Wait.Seconds(delay);
        // Where such an event exists it takes over, and neither the AI nor isStart is set from
        // here.
        if (Battle.Field.stageEvent is { Destroyed: false } story && story.IsExistLeagueEvent(StageEventScript.SECTION_KIND.START_LEAGUE))
        {
            story.PlayLeagueEvent(StageEventScript.SECTION_KIND.START_LEAGUE);
            yield break;
        }
        StageAIHandler.startAllAINextEvent();
        isStart = true;
    }
}
