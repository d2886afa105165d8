using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests about stages outside battles: challenge level, rankings, and weekly missions of the guides.
/// </summary>
static class StageRequests
{
    const int ShownRanks = 10; // Number of players in the ranking of a stage.

    public static object StageUpgrade(RequestContext context) => ChangeChallenge(context, 1);

    public static object StageDowngrade(RequestContext context) => ChangeChallenge(context, -1);

    public static object StageChallengeRank(RequestContext context) =>
        new { t_l = ChallengeRanking.Of(context, context.Int("stage_id")).Take(ShownRanks).Select(place => place.ToRow()) };

    /// <summary>Pays the reward of a guide's mission, once a week.</summary>
    public static object StageWeeklyMissionReward(RequestContext context)
    {
        var (account, content) = (context.Account, context.Content);
        if (account.Today.WorldMissions.ElementAtOrDefault(context.Int("npc") - 1) is not { } mission)
            throw new RequestRefusedException(ErrorCode.Unclear);
        int goal = content.Goals.world_missions.First(one => one.id == mission.i).count;
        if (mission.r || mission.c < goal) throw new RequestRefusedException(ErrorCode.Missing);
        mission.r = true;
        int factor = ChallengeLevels.MissionFactor(account.ChallengeLevel),
            r_gold = factor * ChallengeLevels.MissionGold,
            r_chip = factor * ChallengeLevels.MissionChip;
        account.Earn(r_gold, r_chip);
        return context.WithTotals(new { mission_id = mission.i, r_gold, r_chip });
    }

    /// <summary>Changes the challenge level of a completed stage by the given number.</summary>
    static JsonObject ChangeChallenge(RequestContext context, int by)
    {
        int stage_id = context.Int("stage_id");
        if (!context.Content.Stages.TryGetValue(stage_id, out var stage)
            || context.Account.Stages.Find(one => one.id == stage_id) is not { } progress)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        if (!stage.IsCleared(progress.stage_now)) throw new RequestRefusedException(ErrorCode.Missing);
        progress.stage_now =
            Math.Clamp(progress.stage_now + by, stage.Pages + 1, stage.Pages + 1 + ChallengeLevels.Levels);
        return new JsonObject { ["stage_id"] = stage_id, ["stage_now"] = progress.stage_now };
    }
}
