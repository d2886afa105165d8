using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Opponents of the Tombstone battles. They change every day and are the same for all players.</summary>
static class TombstoneOpponents
{
    public const int Grades = 10, Levels = 3;

    // Number of tombstones, bots from which they are chosen, and the opponents' rank: the lowest, the increase by grade and by level,
    // and the highest.
    const int Stones = 5, Candidates = 10, Weakest = 20, ByGrade = 8, ByLevel = 6, Strongest = 99;

    /// <summary>ID of the only stage in which Tombstone battles never take place.</summary>
    const int NoRoom = 14;

    public static TombstoneUser[] Of(RequestContext context, DateOnly day, int grade, int level)
    {
        int rank = Math.Min(Strongest, Weakest + ByGrade * grade + ByLevel * level);
        var dice = new Random(BotChat.HashCode(day.DayNumber, grade * Levels + level));
        Bots.Bot[] near = [.. context.Content.Bots.All.OrderBy(bot => Math.Abs(bot.rank - rank)).ThenBy(bot => bot.id).Take(Candidates)];
        int[] stages = [.. context.Content.Stages.Keys.Where(id => id != NoRoom)];
        dice.Shuffle(near);
        return [.. near.Take(Stones).Select(bot => March(context, bot, rank, stages[dice.Next(stages.Length)]))];
    }

    /// <summary>Creates a Tombstone opponent from a bot: its lineup with its current equipment, but with all heroes set to the given rank.</summary>
    static TombstoneUser March(RequestContext context, Bots.Bot bot, int rank, int stage)
    {
        var bots = context.Content.Bots;
        HeroInfo[] lineup = [.. bot.lineup.Select(hero => bots.Hero(bot, hero))];
        foreach (var hero in lineup) (hero.r, hero.t) = (rank, rank - 2);
        return new()
        {
            nickname = bot.nickname, clan_name = Clans.FindByMember(context, -bot.id)?.Name ?? "", stage_id = stage,
            formation = string.Join(',', bot.formation), chain_attack = string.Join(',', bot.chain), hero_info = lineup,
        };
    }
}
