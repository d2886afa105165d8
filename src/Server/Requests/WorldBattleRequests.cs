using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests of battles in stages. The game runs the battle and sends a log of all battle commands. From this log, the
/// server determines result and reward.
/// </summary>
static class WorldBattleRequests
{
    public static object StageStart(RequestContext context)
    {
        var (account, content) = (context.Account, context.Content);
        int id = context.Parameters<Choice>().stage_id;
        if (!content.Stages.TryGetValue(id, out var stage)) throw new RequestRefusedException(ErrorCode.Unclear);
        if (content.Stages.TryGetValue(id - 1, out var before)
            && !before.IsCleared(Progress(account, id - 1).stage_now))
        {
            throw new RequestRefusedException(ErrorCode.Locked);
        }

        int page = stage.PageOf(Progress(account, id).stage_now), level = stage.LevelOf(page);
        // A challenge level requires a victory at the level before it or a higher one.
        bool isReady = level < 2 || Progress(account, id).s_f.Skip(level - 2).Any(won => won > 0);
        if (!isReady || !account.GetLineup(LineupKind.World).Any())
            throw new RequestRefusedException(ErrorCode.Missing);

        var battle = BattleLifecycle.Begin(context, LineupKind.World,
            new() { Mode = CurrentBattle.Kind.World, Stage = id, Page = page });
        return new { stage_id = id, stage_now = battle.Page, seed = battle.Seed, achievements = 0 };
    }

    public static object StageEnd(RequestContext context) =>
        BattleLifecycle.End(context, CurrentBattle.Kind.World, (battle, log) =>
        {
            var stage = context.Content.Stages[battle.Stage];
            if (!context.Content.EnemiesOf(stage, battle.Page).IsSubsetOf(log.Units))
                throw BattleLifecycle.LogOtherEnemies(context, battle.Mode);
            bool isFought =
                !log.IsWon || context.Content.Bystanders(stage, battle.Page).IsSupersetOf(log.RemainingEnemies);
            return isFought
                ? Settle(context, battle, stage, log)
                : throw new RequestRefusedException(ErrorCode.Unclear);
        });

    /// <summary>Pays the rewards, and creates the reply.</summary>
    static object Settle(RequestContext context, CurrentBattle battle, StageRow stage, BattleLog log)
    {
        var account = context.Account;
        var content = context.Content;
        var level = stage.LevelOf(battle.Page);
        var progress = Progress(account, stage.Id);
        bool s_f = log.IsWon && Advance(progress, stage, battle.Page);
        BattleLifecycle.Publish(context, FinishedBattle.Of(battle, log, log.IsWon) with
        {
            Level = level, Points = log.Points(level), EnemyHealth = content.HealthOf(stage, battle.Page),
        });
        if (s_f
            && level == 0
            && (content.Stages.ContainsKey(stage.Id + 1) ? $"tale{stage.Id}" : "last") is var letter
            && content.Events.letters.ContainsKey(letter))
        {
            account.AddAdminLetter(letter, content, context.Now);
        }
        var reward = WorldBattleReward.Of(content, stage, level, log.IsWon, s_f, account, context.Dice);
        var researches = Clans.Effects(context);
        reward = reward with { Gold = researches.Gold(ClanBuffModes.World, reward.Gold),
            Ball = researches.Balls(ClanBuffModes.World, reward.Ball) };
        account.Earn(reward.Gold, ball: reward.Ball, ballSuper: reward.BallSuper);
        return new
        {
            stage_id = stage.Id,
            progress.stage_now,
            s_f,
            r_gold = reward.Gold,
            r_ball = reward.Ball,
            r_ball_super = reward.BallSuper,
            r_mod_id = reward.Mod,
            mod_message = Give("mod", reward.Mod),
            r_item_id = reward.Item,
            item_message = Give("item", reward.Item),
            r_spray_id = reward.Spray,
            spray_message = Give("spray", reward.Spray),
            c_s_r = Rank(context, stage.Id, level, log),
        };

        bool Give(string kind, int id) =>
            id > 0 && context.Give(kind, id, new(RewardPlace.World, $"{stage.Id}", $"{progress.stage_now}"));
    }

    /// <summary>Stores the progress after a victory.</summary>
    /// <returns>Whether the stage was completed for the first time, or for the first time at this challenge
    /// level.</returns>
    static bool Advance(StageInfo progress, StageRow stage, int page)
    {
        if (stage.LevelOf(page) is > 0 and var level)
        {
            bool isNew = progress.s_f[level - 1] == 0;
            progress.s_f[level - 1] = 1;
            return isNew;
        }
        if (page != progress.stage_now) return false; // A page that was already won was played again.
        progress.stage_now++;
        return stage.IsCleared(progress.stage_now);
    }

    /// <summary>Compares the points of a battle with those of other players. Only challenges have a ranking.</summary>
    static RankingInfo Rank(RequestContext context, int stage, int level, BattleLog log) =>
        level == 0 ? new() { u_s = log.Points(level) }
            : ScoreComparison.Of(context, stage, log.Points(level), ChallengeRanking.Others(context, stage));

    static StageInfo Progress(Account account, int stage) =>
        account.Stages.Find(one => one.id == stage) ?? throw new RequestRefusedException(ErrorCode.Unclear);

    sealed record Choice(int stage_id);
}
