/*
 * Changes how hard a finished tale is, lists its best marches and pays the guides' missions.
 * StageUpgrade and StageDowngrade are one step up or down through Move, which writes the new
 * stage_now into the account's own progress. World battles read their page from that value, so a
 * move takes effect with the next battle begun.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What a player does on the map of tales beside marching.</summary>
[Answers("Game")]
static class Tales
{
    const int ShownRanks = 10;

    public static object StageUpgrade(Call call) => Move(call, 1);

    public static object StageDowngrade(Call call) => Move(call, -1);

    public static object StageChallengeRank(Call call) => new { t_l = BestMarches.Of(call, call.Int("stage_id")).Take(ShownRanks) };

    /// <summary>Each guide pays once a week.</summary>
    public static object StageWeeklyMissionReward(Call call)
    {
        var (account, world) = (call.Account, call.World);
        // The game counts guides from 1 and the list from 0, hence the minus one.
        // ElementAtOrDefault answers null for an index outside the list, so an npc of 0 or one too
        // high is refused as Unclear.
        if (account.Today.WorldMissions.ElementAtOrDefault(call.Int("npc") - 1) is not { } mission) throw new Refusal(ErrorCode.Unclear);
        int goal = world.Goals.world_missions.First(one => one.id == mission.i).count;
        // A mission already paid and one not yet fulfilled get the same refusal. Setting r right
        // after this is what closes the mission to a second claim.
        if (mission.r || mission.c < goal) throw new Refusal(ErrorCode.Missing);
        mission.r = true;
        int factor = Retelling.FavourFactor(account.ToldLevel), r_gold = factor * Retelling.FavourGold, r_chip = factor * Retelling.FavourChip;
        (account.Gold, account.Chip) = (account.Gold + r_gold, account.Chip + r_chip);
        return call.WithTotals(new { mission_id = mission.i, r_gold, r_chip });
    }

    /// <summary>A tale that was told to its end is told a little harder or easier from now on.</summary>
    static JsonObject Move(Call call, int by)
    {
        int stage_id = call.Int("stage_id");
        if (!call.World.Stages.TryGetValue(stage_id, out var stage) || call.Account.Stages.Find(one => one.id == stage_id) is not { } progress)
            throw new Refusal(ErrorCode.Unclear);
        if (!stage.IsTold(progress.stage_now)) throw new Refusal(ErrorCode.Missing);
        // The range starts just after the last page and spans Retelling.Levels steps. For a tale
        // of 5 pages it runs from 6 to 6 plus Levels. A step beyond either end changes nothing and
        // is answered with the unchanged value, not refused.
        progress.stage_now = Math.Clamp(progress.stage_now + by, stage.Pages + 1, stage.Pages + 1 + Retelling.Levels);
        return new JsonObject { ["stage_id"] = stage_id, ["stage_now"] = progress.stage_now };
    }
}
