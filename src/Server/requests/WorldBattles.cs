/*
 * Begins and settles battles on the map of tales. StageStart checks that the tale is open and has
 * Battles.Begin keep its page as battle.Step. StageEnd checks the log against what stands on that
 * page, and Settle then moves the progress, writes a letter, draws the reward and ranks the march.
 * Level 0 is the first telling, which goes page by page through stage_now, and levels from 1 up
 * are retellings with their wins marked in s_f.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The battles of the world map: one is begun, fought by the game, and judged by its log.</summary>
[Answers("Game")]
static class WorldBattles
{
    public static object StageStart(Call call)
    {
        var (account, world) = (call.Account, call.World);
        int id = call.Parameters<Choice>().stage_id;
        if (!world.Stages.TryGetValue(id, out var stage)) throw new Refusal(ErrorCode.Unclear);
        // The tale before must have been told to its end. When there is no stage with the id
        // before, as for the first one, nothing is asked.
        if (world.Stages.TryGetValue(id - 1, out var before) && !before.IsTold(Progress(account, id - 1).stage_now)) throw new Refusal(ErrorCode.Locked);

        int level = stage.LevelOf(stage.PageOf(Progress(account, id).stage_now));
        // The win of level n is kept at s_f[n - 1], so Skip(level - 2) begins with the level just
        // below. Level 3 skips one entry and needs a win at level 2 or higher. Levels 0 and 1 need
        // none.
        bool isReady = level < 2 || Progress(account, id).s_f.Skip(level - 2).Any(won => won > 0); // One level after the other, as the game tells the player.
        if (!isReady || !account.Lineup(LineupKind.World).Any()) throw new Refusal(ErrorCode.Missing);

        var battle = Battles.Begin(call, OpenBattle.Kind.World, LineupKind.World, id, stage.PageOf(Progress(account, id).stage_now));
        return new { stage_id = id, stage_now = battle.Step, seed = battle.Seed, achievements = 0 };
    }

    public static object StageEnd(Call call) => Battles.End(call, OpenBattle.Kind.World, (battle, log) =>
    {
        var stage = call.World.Stages[battle.Place];
        // All foes of the page must appear in the log. For a win, whoever is left standing must
        // also be one of the page's bystanders, so a log with a foe still on his feet does not
        // pass as won. A lost battle is not tested for that.
        bool isFought = call.World.Foes(stage, battle.Step).IsSubsetOf(log.Units) && (!log.IsWon || call.World.Bystanders(stage, battle.Step).IsSupersetOf(log.Standing));
        return isFought ? Settle(call, battle, stage, log) : throw new Refusal(ErrorCode.Unclear);
    });

    static object Settle(Call call, OpenBattle battle, StageRow stage, BattleLog log)
    {
        // The level comes from the page the battle was begun on. progress.stage_now may have been
        // moved by an upgrade or downgrade since.
        var (account, world, level) = (call.Account, call.World, stage.LevelOf(battle.Step));
        var progress = Progress(account, stage.Id);
        // The && keeps a lost battle from touching the progress. It must run before the letter and
        // the reward, for both depend on s_f.
        bool s_f = log.IsWon && Advance(progress, stage, battle.Step);
        Battles.Tell(call, Fought.Of(battle, log, log.IsWon) with { Level = level, Points = log.Points(level) });
        // Only the first full telling brings a letter. With a stage 8 in the world, stage 7 asks
        // for "tale7", and the stage with none after it asks for "last". The var pattern matches
        // any value and serves to name it; a letter that is not in the events is skipped.
        if (s_f
            && level == 0
            && (world.Stages.ContainsKey(stage.Id + 1) ? $"tale{stage.Id}" : "last") is var letter
            && world.Events.letters.ContainsKey(letter))
            account.WriteAsWarden(letter, world, call.Now);
        var reward = WorldReward.Of(world, stage, level, log.IsWon, s_f, account.Lineup(LineupKind.World), call.Dice);
        var studies = Companies.Effects(call);
        // Studies change gold and plain balls only. This comes before booking, so the account and
        // the answer show the same raised amounts.
        reward = reward with { Gold = studies.Gold(MarchKind.Tales, reward.Gold), Ball = studies.Yarn(MarchKind.Tales, reward.Ball) };
        (account.Gold, account.Ball, account.BallSuper) = (account.Gold + reward.Gold, account.Ball + reward.Ball, account.BallSuper + reward.BallSuper);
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
            c_s_r = Rank(call, stage.Id, level, log),
        };

        // An id of 0 means nothing of this kind was drawn, so no gift is tried and the message
        // flag is false.
        bool Give(string kind, int id) => id > 0 && call.Give(kind, id, new(Origin.Place.World, $"{stage.Id}", $"{progress.stage_now}"));
    }

    /// <returns>Whether the tale has now been told for the first time, at all or at this level.</returns>
    static bool Advance(StageInfo progress, StageRow stage, int page)
    {
        if (stage.LevelOf(page) is > 0 and var level)
        {
            bool isNew = progress.s_f[level - 1] == 0;
            progress.s_f[level - 1] = 1;
            return isNew;
        }
        // A battle on any page but the one reached leaves the progress alone, so a page cannot be
        // counted twice.
        if (page != progress.stage_now) return false; // Once more.
        progress.stage_now++;
        // Asked after the step forward, so it is true only when this win has brought the tale to
        // its end.
        return stage.IsTold(progress.stage_now);
    }

    /// <summary>Points are compared only where a tale is told again.</summary>
    static RankingInfo Rank(Call call, int stage, int level, BattleLog log) => level == 0 ? new() { u_s = log.Points(level) }
        : PointRanks.Of(call.Account, stage, log.Points(level), BestMarches.Others(call, stage));

    /// <summary>
    /// The row returned is the account's own object, so a change to it is a change to the account.
    /// An account without a row for the stage is refused, and none is made here.
    /// </summary>
    static StageInfo Progress(Account account, int stage) => account.Stages.Find(one => one.id == stage) ?? throw new Refusal(ErrorCode.Unclear);

    sealed record Choice(int stage_id);
}
