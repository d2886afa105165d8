using System.Collections.Concurrent;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Highest possible score in each ranking table of best results. Higher ones don't count: they were invented before
/// results were checked, or come from an older version with other enemies.
/// </summary>
sealed class HighestScores(GameContent content)
{
    /// <summary>Highest rank of a hero.</summary>
    const int HighestRank = 99;

    readonly ConcurrentDictionary<int, int> known = [];

    /// <param name="table">Key in <see cref="Account.Points"/>. Tables of seasons, weeks and months have no limit,
    /// because they end by themselves.</param>
    public int Of(int table) => known.GetOrAdd(table, Compute);

    int Compute(int table)
    {
        if (content.Stages.TryGetValue(table, out var stage)) return InStage(stage);
        if (content.WarIsland.SuperMonsters.TryGetValue(table, out var monster)) return AgainstSuperMonster(monster);
        return table switch
        {
            LeagueMatchRequests.BestMatchRanking => InLeague(),
            DefenceRequests.RankingTable => InDefence(),
            _ => int.MaxValue,
        };
    }

    int InStage(StageRow stage) =>
        Enumerable.Range(1, EnemyRanks.Challenges.Length - 1)
            .Max(level => BattleLimits.HighestScore(content.HealthOf(stage, stage.PageAt(level)), level));

    static int AgainstSuperMonster(WarIslandContent.SuperMonsterRow monster) =>
        Enumerable.Range(1, SummonRanks.HighestRank)
            .Max(rank => BattlePoints.OfSummon(monster.Health(rank)[0], monster.Body.Length - 1, rank));

    int InLeague()
    {
        var strongestHeroes = content.Heroes.Keys.Select(id => content.HealthOf(id, HighestRank)).OrderDescending()
            .Take(PlayerLimits.LineupSize);
        return BattleLimits.HighestScore(strongestHeroes.Sum(), level: 0);
    }

    int InDefence() =>
        (int)Enumerable.Range(1, DefenceRounds.LastRound)
            .Max(round => BattleLimits.DefencePoints(content.WarIsland, 1, round));
}
