using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Opponents of the Tombstone battles. They change every day and are the same for all players.</summary>
static class TombstoneOpponents
{
    public const int Grades = 10; // Number of grades that the player can select.
    public const int Levels = 3; // Number of strengths within each grade.

    const int OpponentCount = 5; // Number of opponents for each grade and strength.
    const int Candidates = 10; // Number of bots of similar rank from which the opponents are drawn.
    internal const int LowestRank = 20; // Rank of the weakest opponents.
    const int RanksPerGrade = 8; // Ranks that each grade adds.
    const int RanksPerLevel = 6; // Ranks that each strength within a grade adds.
    internal const int HighestRank = 99; // Highest rank of an opponent.

    /// <summary>ID of the only stage in which Tombstone battles never take place.</summary>
    const int ExcludedStage = 14;

    public static TombstoneUser[] Of(RequestContext context, DateOnly day, int grade, int level)
    {
        int rank = Math.Min(HighestRank, LowestRank + RanksPerGrade * grade + RanksPerLevel * level);
        var dice = new Random(BotChat.HashCode(day.DayNumber, grade * Levels + level));
        Bots.Bot[] near = [.. context.Content.Bots.All.OrderBy(bot => Math.Abs(bot.rank - rank)).ThenBy(bot => bot.id)
            .Take(Candidates)];
        int[] stages = [.. context.Content.Stages.Keys.Where(id => id != ExcludedStage)];
        dice.Shuffle(near);
        return [.. near.Take(OpponentCount)
            .Select(bot => CreateOpponent(context, bot, rank, stages[dice.Next(stages.Length)]))];
    }

    /// <summary>
    /// Creates a Tombstone opponent from a bot: its lineup with its current equipment, but with all heroes set to the
    /// given rank.
    /// </summary>
    static TombstoneUser CreateOpponent(RequestContext context, Bots.Bot bot, int rank, int stage)
    {
        return new()
        {
            nickname = bot.nickname, clan_name = Clans.FindByMember(context, -bot.id)?.Name ?? "", stage_id = stage,
            formation = string.Join(',', bot.formation), chain_attack = string.Join(',', bot.chain),
            hero_info = CreateLineup(context.Content.Bots, bot, rank),
        };
    }

    internal static HeroInfo[] CreateLineup(Bots bots, Bots.Bot bot, int rank)
    {
        HeroInfo[] lineup = [.. bot.lineup.Select(hero => bots.CreateHero(bot, hero))];
        foreach (var hero in lineup) (hero.r, hero.t) = (rank, rank - 2);
        return lineup;
    }
}
