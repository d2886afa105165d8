using System.Collections.Concurrent;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Points that bots reach in battles. They are computed with the formulas for players, from the enemies' hit points and
/// from how battles of bots usually end. <c>tools/simulate people</c> measures them again, and a test compares some.
/// </summary>
sealed class BotPoints(GameContent content)
{
    /// <summary>Number of parts that a SuperMonster usually loses in a battle.</summary>
    public const int SummonParts = 3;

    /// <summary>Number of stages in which bots without a challenge level fight: the newest ones.</summary>
    const int NewestStages = 3;

    // A victory in a stage: its length in seconds, the surviving heroes, and the kills.
    const int StageSeconds = 75;
    const double StageSurvivors = 4.5;
    const int StageKills = 14;

    // Damage that heroes deal and take together, as a multiple of the enemies' hit points: in a stage and in a Defence.
    const double StageDamage = 1.5;
    const double DefenceDamage = 1.3;

    // A round of Defence: the kills, and the points for buff cards that haven't been spent.
    const int DefenceKills = 15;
    const int DefenceBuffPoints = 2;

    /// <summary>
    /// Damage to the core of a SuperMonster by heroes of rank 1. It grows with the square of the rank.
    /// </summary>
    const int SummonDamage = 270;

    /// <summary>Damage in a bot's best battle against a SuperMonster, as a multiple of the usual one.</summary>
    const double BestSummonDamage = 1.25;

    // The best League match of a bot: its length in seconds, and the surviving heroes.
    const int LeagueSeconds = 100;
    const int LeagueSurvivors = 3;

    readonly ConcurrentDictionary<(int Stage, int Page), int> stages = [];
    readonly ConcurrentDictionary<int, int> defences = [];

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

    /// <summary>
    /// Highest points of a bot in Defence. Few runs win both the last round of a block and those before it.
    /// </summary>
    /// <param name="held">The highest round that the bot has won.</param>
    public int BestOfDefence(int held) => defences.GetOrAdd(held, ComputeBestOfDefence);

    /// <summary>Points of a bot's usual Defence run, which ends with the highest round that it can win.</summary>
    /// <param name="held">The highest round that the bot has won.</param>
    public int OfDefence(int held) => OfDefence(DefenceRounds.StartAfter(held), held);

    int ComputeBestOfDefence(int held)
    {
        int best = 0;
        for (int round = 1; round < held; round++)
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
            BattlePoints.TextOfDefence(DefenceBuffPoints, DefenceKills * rounds.Length, damage, taken: 0));
    }

    /// <summary>
    /// Highest points of a bot against a SuperMonster; 0 if it hasn't reached the stage that unlocks these battles.
    /// </summary>
    public int BestOfSummon(Bots.Bot bot, int monster) =>
        IsSummonOpen(bot) ? OfSummon(bot, monster, BestSummonDamage) : 0;

    public bool IsSummonOpen(Bots.Bot bot) => content.Bots.TierOf(bot).stage >= SummonRanks.UnlockStage;

    /// <summary>Points of a bot in a battle against a SuperMonster.</summary>
    /// <param name="luck">Damage as a multiple of the usual one.</param>
    public int OfSummon(Bots.Bot bot, int monster, double luck = 1)
    {
        int core = content.WarIsland.SuperMonsters[monster].Health(bot.SummonRank)[0];
        double damage = luck * SummonDamage * bot.rank * bot.rank;
        return BattlePoints.OfSummon((int)Math.Min(core, damage), SummonParts, bot.SummonRank);
    }

    /// <summary>Highest points of a bot in a League match.</summary>
    public int BestOfLeague(Bots.Bot bot)
    {
        // With better equipment, heroes heal more and endure longer.
        double damage = 2 + Math.Pow(bot.rank / 40.0, 3);
        return BattlePoints.OfStage(LeagueSeconds, LeagueSurvivors, PlayerLimits.LineupSize,
            (long)(damage * bot.lineup.Sum(hero => content.HealthOf(hero, bot.rank))), level: 0);
    }
}
