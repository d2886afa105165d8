using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Mode for a battle in a sub-stage of a world stage, or in one of the stage's challenges.</summary>
public sealed class WorldMode : BattleMode
{
    public override GameMaster.SceneType Type => GameMaster.SceneType.STAGE;

    public override LineupManager.KIND Lineup => LineupManager.KIND.WORLD;

    public override string Scene => SceneOf(Master.SelectedStageID.ToString(CultureInfo.InvariantCulture));

    /// <summary>
    /// Message that explains why a challenge can't be started: an easier one must be completed first. Null if it can be
    /// started.
    /// </summary>
    public override string? BlockedReason
    {
        get
        {
            if (Master.GetSelectedStageData() is not { } stage) return null;
            int challenge = UserData.Instance.GetStageNow(stage.ID) - 1 - stage.SubStageCount;
            if (challenge < 2 || UserData.Instance.IsEnableTryChallenge(stage.ID, challenge)) return null;
            return NameNextChallenge(stage);
        }
    }

    /// <summary>
    /// Returns a message with the challenge that must be completed before harder ones can be started.
    /// </summary>
    public static string NameNextChallenge(StageDataScript stage) =>
        Lang.Format("CHALLENGE_TRY_ERROR", stage.Name, 100 + UserData.Instance.GetHighestOpenChallenge(stage.ID));

    /// <summary>Name of the music. Challenges, which take place at night, have another one.</summary>
    public override string Music => Master.IsChallenge ? "BGM_War_night" : base.Music;

    public override bool HasWaves => Master.GetSelectedStageData()?.Kind == StageDataScript.KIND.SURVIVAL;

    public override bool HasStory => true;

    public override int MaxSeriesLength => SeriesBySync();

    /// <summary>
    /// Whether the battle is rated with points that are compared with those of other players. Only true for challenges.
    /// </summary>
    public override bool IsRanked => Master.IsChallenge;

    static GameMaster Master => GameMaster.Instance;

    public static string SceneOf(string stage) => $"stage_{stage}";

    public override void SaveChoices() =>
        SettingManager.Instance.SetWorldData(Master.GetRetryCount(Lineup), Master.SelectedStageID);

    public override void Request(int run, Action<BattlePreview?> answered)
    {
        EventSceneHandler.TellOnce();
        StageStart.Request(Master.SelectedStageID,
            reply => answered(reply.IsSucceed() ? Choose(reply.stage_id, reply.stage_now, reply.seed) : null));
    }

    /// <summary>
    /// Selects the sub-stage or challenge for the next battle, and returns the data for the loading screen.
    /// </summary>
    /// <param name="stageNow">Sub-stage. Numbers behind the last sub-stage are challenges: the second one is challenge
    /// 1.</param>
    public static BattlePreview Choose(int stageId, int stageNow, string seed)
    {
        var next = Master.SelectedBattle;
        var stage = StageDataScript.GET(stageId);
        var told = UserData.Instance.GetStageNow(stageId);
        int step = stageNow - 1 - (stage?.SubStageCount ?? stageNow);
        next.StageID = stageId;
        next.Progress = told;
        next.Seed = seed;
        next.IsChallenge = step >= 1;
        next.StageNow = next.IsChallenge ? step : stageNow;
        if (next.IsChallenge) ILobby.Current.OnChallengeStarted(stageId, step);
        if (stage == null) return new(GameMaster.SceneType.STAGE);
        return new(GameMaster.SceneType.STAGE)
        {
            Title = stage.Name,
            Progress = ILobby.Current.GetStageProgress(stage, told),
            Weather = next.IsChallenge ? stage.Env : StageDataScript.ENV.NONE,
            Enemies = ILobby.Current.GetStageEnemies(stage),
        };
    }

    /// <summary>Reports the battle to the server, and passes the result to the callback.</summary>
    internal static void Tell(bool isWin, [Owned] Action<ResultUIData> show)
    {
        int before = UserData.Instance.Exp;
        StageEnd.Request(end =>
        {
            if (!end.IsSucceed()) return;
            int challenge = end.stage_now - 1 - (StageDataScript.GET(end.stage_id)?.SubStageCount ?? 0);
            if (isWin && challenge >= 1) UserData.Instance.SetCompleteChallenge(end.stage_id, challenge);

            var result = new ResultUIData();
            result.initStage();
            result.isWin = isWin;
            result.Fill(end, before);
            result.ball_super = end.r_ball_super;
            result.AddSpray(end.r_spray_id);
            result.AddItem(end.r_item_id);
            show(result);
        });
    }

    internal override ResultHeader CreateHeader(ResultUIData result)
    {
        var stage = Master.GetSelectedStageData();
        bool isBossNext = Master.IsChallenge || Master.SelectedStageNow >= (stage?.SubStageCount ?? 0);
        bool isToldOut = result.isWin && stage != null && isBossNext && !Master.IsChallenge;
        string start = isBossNext || !result.isWin ? "REPEAT_BATTLE" : "NEXT_BATTLE";
        return base.CreateHeader(result) with
        {
            Title = $"{Lang.Format("WORLD_RESULT_TITLE", stage?.Name)}\n{Progress(stage, result.isWin)}".TrimEnd(),
            Start = Lang.MSG(isToldOut ? "VIEW_world" : start),
            IsBossNext = isBossNext && !isToldOut,
            IsStageCleared = isToldOut,
        };
    }

    public override LineupRankingPage Page(ResultUIData result)
    {
        int stages = Master.GetSelectedStageData()?.SubStageCount ?? 0;
        int challenge = UserData.Instance.GetStageNow(Master.SelectedStageID) - stages - 1;
        return new(1, Master.SelectedStageID - 1, Math.Max(0, challenge));
    }

    public override BattleLoader.Loader CreateLoader() =>
        new BattleLoader.WorldLoader(Master.SelectedStageID, Master.SelectedStageNow);

    /// <summary>Returns a text about the progress in the stage, before and after the battle.</summary>
    static string Progress(StageDataScript? stage, bool isWin)
    {
        string before = Master.GetNowPlayWorldProgress();
        if (!isWin || Master.IsChallenge || stage == null) return before;
        string now = ILobby.Current.GetStageProgress(stage, UserData.Instance.GetStageNow(stage.ID));
        return now == before ? before : $"{before} → {now}";
    }

    public override void Leave() => Master.SceneToStageView();
}
