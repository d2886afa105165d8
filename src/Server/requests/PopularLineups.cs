namespace Fablemarch.Server;

/// <summary>With whom the invented players take a hero along, and how well that goes.</summary>
[Answers("Game")]
static class PopularLineups
{
    /// <summary><see cref="Footsteps"/> tell of so many modes, in the order of the lineups that fight there, from 1.</summary>
    const int Modes = 5;

    public static object AnalyticsPopularHeroLineUp(Call call)
    {
        int hero = call.Int("hero_id"), wished = call.Int("kind");
        var today = DateOnly.FromDateTime(call.Now);
        var all = call.World.People.All;
        var fives = all.Where(person => person.lineup.Contains(hero)).Select(person => (person.lineup, Marched: Footsteps.Until(person, today))).ToList();
        if (fives.Count == 0) return new { line_up = "", recommend_kind = 0, use_rank = 0, win_rate = 0 };

        double Rate(Footsteps.Tally tally) => tally.Battles == 0 ? 0 : (double)tally.Wins / tally.Battles;
        int mode = wished is >= 1 and <= Modes ? wished - 1 : 0;
        var best = fives.MaxBy(five => Rate(five.Marched[mode]));
        return new
        {
            line_up = string.Join(',', best.lineup),
            recommend_kind = 1 + Enumerable.Range(0, Modes).MaxBy(i => Rate(fives.Aggregate(default(Footsteps.Tally), (sum, five) => sum + five.Marched[i]))),
            use_rank = 1 + call.World.Heroes.Keys.Count(other => all.Count(person => person.lineup.Contains(other)) > fives.Count),
            win_rate = (int)Math.Round(100 * Rate(best.Marched[mode])),
        };
    }
}
