using System.Collections.Concurrent;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Points that bots reach in battles. They are computed with the formulas for players, from the enemies' hit points and
/// from how battles of bots usually end. <c>tools/simulate people</c> measures them again, and a test compares some.
/// </summary>
sealed class BotPoints(GameContent content)
{
    /// <summary>Number of stages in which bots without a challenge level fight: the newest ones.</summary>
    const int NewestStages = 3;

    // A victory in a stage: its length in seconds, the surviving heroes, and the kills.
    const int StageSeconds = 75;
    const double StageSurvivors = 4.5;
    const int StageKills = 14;

    // Damage that heroes deal and take together, as a multiple of the enemies' hit points: in a stage and in a Defence.
    const double StageDamage = 1.5;
    const double DefenceDamage = 1.4;

    const int DefenceKills = 15; // Kills in a round of Defence.

    /// <summary>
    /// Chance that a Defence run wins the highest round that the bot can win. Otherwise it ends one round earlier.
    /// </summary>
    const double DefenceLuck = 0.6;

    /// <summary>
    /// Damage to the core of a SuperMonster by heroes of rank 1. It grows with the square of the rank.
    /// </summary>
    const int SummonDamage = 270;

    /// <summary>Damage in a bot's best battle against a SuperMonster, as a multiple of the usual one.</summary>
    const double BestSummonDamage = 1.25;

    /// <summary>
    /// Pattern of the heroes who destroy what lies about before they attack the nearest enemy. They also destroy the
    /// parts of a SuperMonster first.
    /// </summary>
    const int BoxesFirst = 21;

    // Parts that a SuperMonster loses until it is defeated: to a lineup with a hero who destroys them first, and to
    // others.
    const double MostParts = 4.8, FewParts = 0.7;

    /// <summary>
    /// Battles that defeat a SuperMonster, as a multiple of those that its health needs on average. The last one is
    /// over early.
    /// </summary>
    const double SummonBattles = 1.35;

    // The best League match of a bot: its length in seconds, and the surviving heroes.
    const int LeagueSeconds = 100;
    const int LeagueSurvivors = 3;

    readonly ConcurrentDictionary<(int Stage, int Page), int> stages = [];
    readonly ConcurrentDictionary<int, int> defences = [];
    readonly ConcurrentDictionary<int, double> gains = [];

    /// <summary>
    /// Average points of a bot's victories in stages. It repeats all stages at its challenge level, or fights in its
    /// newest ones before it has a level.
    /// </summary>
    public double AverageOfStages(Bots.Tier tier) =>
        PagesOf(tier).Average(one => OfStage(one.Stage, one.Page));

    /// <summary>The battles in stages that a bot fights: sub-stages or challenges.</summary>
    public IEnumerable<(StageRow Stage, int Page)> PagesOf(Bots.Tier tier)
    {
        var cleared = content.Stages.Values.Where(stage => stage.Id <= tier.stage);
        if (tier.challenge > 0) return cleared.Select(stage => (stage, stage.PageAt(tier.challenge)));
        return from stage in cleared
               where stage.Id > tier.stage - NewestStages
               from page in Enumerable.Range(1, stage.Pages)
               select (stage, page);
    }

    /// <summary>Points of a bot's victory in a stage.</summary>
    /// <param name="page">Number of the sub-stage or challenge, see <see cref="StageRow.PageOf"/>.</param>
    public int OfStage(StageRow stage, int page) =>
        stages.GetOrAdd((stage.Id, page),
            _ => BattlePoints.OfStage(StageSeconds, StageSurvivors, StageKills,
                (long)(StageDamage * content.HealthOf(stage, page)), stage.LevelOf(page)));

    /// <summary>Highest points of a bot in Defence.</summary>
    public int BestOfDefence(Bots.Bot bot) => (int)(bot.defence_best * BestOfDefence(bot.defence_round));

    /// <summary>
    /// Highest points in Defence with a run through a whole block. Few runs win both the last round of a block and
    /// those before it.
    /// </summary>
    /// <param name="held">The highest round that was won.</param>
    public int BestOfDefence(int held) => defences.GetOrAdd(held, ComputeBestOfDefence);

    /// <summary>Average points of a bot's best Defence run on a day.</summary>
    /// <param name="held">The highest round that the bot has won.</param>
    /// <param name="runs">Runs in a day. A fraction becomes a run on some days.</param>
    public double AverageOfDefence(int held, double runs)
    {
        int first = DefenceRounds.StartAfter(held);
        double best = 1 - Math.Pow(1 - DefenceLuck, Math.Max(1, runs));
        return Math.Min(1, runs) * (best * OfDefence(first, held) + (1 - best) * OfDefence(first, held - 1));
    }

    int ComputeBestOfDefence(int held)
    {
        int best = 0;
        for (int round = 1; round <= held; round++)
            if (round % DefenceRounds.RoundsOfBlock > 0) best = Math.Max(best, OfDefence(1, round));
        return best;
    }

    /// <summary>Points after the last round that was won in a run that began with the round <c>first</c>.</summary>
    public int OfDefence(int first, int last)
    {
        // Points start again at 0 in each block.
        int begun = Math.Max(first, DefencePayout.BlockOf(last) * DefenceRounds.RoundsOfBlock + 1);
        if (begun > last) return 0;
        int[] rounds = [.. Enumerable.Range(begun, last - begun + 1)];
        float damage = (float)(DefenceDamage * rounds.Sum(content.WarIsland.HealthOf));
        return PointText.Evaluate(
            BattlePoints.TextOfDefence(buffPoints: 0, DefenceKills * rounds.Length, damage, taken: 0));
    }

    /// <summary>
    /// Highest points of a bot against a SuperMonster; 0 if it hasn't reached the stage that unlocks these battles.
    /// </summary>
    public int BestOfSummon(Bots.Bot bot, int monster) =>
        IsSummonOpen(bot) ? OfSummon(bot, monster, BestSummonDamage) : 0;

    public bool IsSummonOpen(Bots.Bot bot) => content.Bots.TierOf(bot).stage >= SummonRanks.UnlockStage;

    /// <summary>
    /// Average of a bot's best result against SuperMonsters on a day. Their wounds stay, so the last battle against
    /// each brings fewer points than those before.
    /// </summary>
    /// <param name="battles">Battles against SuperMonsters in a day. A fraction becomes a battle on some days.</param>
    public double AverageOfSummon(Bots.Bot bot, int monster, double battles)
    {
        int whole = OfSummon(bot, monster);
        double average = (double)BattlePoints.OfSummon(CoreOf(bot, monster), 0, bot.SummonRank)
            / CountSummonsUntilWon(bot, monster);
        // Of two battles in a row, at least one isn't the last against its monster.
        double best = average + (whole - average) * Math.Clamp(battles - 1, 0, 1);
        return Math.Min(1, battles) * best;
    }

    /// <summary>Average number of parts that a SuperMonster loses in a battle.</summary>
    public double PartsOfSummon(Bots.Bot bot, int monster)
    {
        bool isFound = bot.lineup.Any(hero => content.Heroes[hero].Pattern == BoxesFirst);
        return (isFound ? MostParts : FewParts) / CountSummonsUntilWon(bot, monster);
    }

    /// <summary>Points of a bot in a battle against an unhurt SuperMonster.</summary>
    /// <param name="luck">Damage as a multiple of the usual one.</param>
    public int OfSummon(Bots.Bot bot, int monster, double luck = 1) =>
        BattlePoints.OfSummon((int)Math.Min(CoreOf(bot, monster), luck * DamageOfSummon(bot)), (int)MostParts,
            bot.SummonRank);

    /// <summary>Average number of battles that a bot needs to defeat a SuperMonster.</summary>
    double CountSummonsUntilWon(Bots.Bot bot, int monster) =>
        Math.Max(1, SummonBattles * CoreOf(bot, monster) / DamageOfSummon(bot));

    int CoreOf(Bots.Bot bot, int monster) => content.WarIsland.SuperMonsters[monster].Health(bot.SummonRank)[0];

    static double DamageOfSummon(Bots.Bot bot) => SummonDamage * bot.rank * bot.rank;

    /// <summary>
    /// Average League points that a victory brings a bot. A bot with far more points than all others gets few for each.
    /// </summary>
    public double GainOfLeague(Bots.Bot bot) => gains.GetOrAdd(bot.id, _ =>
        content.Bots.All.Where(one => one.id != bot.id).OrderBy(one => Math.Abs(one.wp - bot.wp))
            .Take(LeagueRanking.NearestCandidates)
            .Average(rival => LeagueSeason.GetPointChange(bot.wp, rival.wp, isWon: true)));

    /// <summary>Highest points of a bot in a League match.</summary>
    public int BestOfLeague(Bots.Bot bot) => OfLeague((long)(bot.match_damage * HealthOf(bot)));

    /// <summary>
    /// Returns the damage in a League match with the given points, as a multiple of the heroes' hit points.
    /// </summary>
    public double DamageOfMatch(Bots.Bot bot, int points) => (points - OfLeague(damage: 0)) / HealthOf(bot);

    double HealthOf(Bots.Bot bot) => bot.lineup.Sum(hero => content.HealthOf(hero, bot.rank));

    static int OfLeague(long damage) =>
        BattlePoints.OfStage(LeagueSeconds, LeagueSurvivors, PlayerLimits.LineupSize, damage, level: 0);
}
