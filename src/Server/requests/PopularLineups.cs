namespace Fablemarch.Server;

/// <summary>With whom the invented players take a hero along, and how well that goes.</summary>
[Answers("Game")]
static class PopularLineups
{
    /// <summary>Which lineup each mode of <see cref="Footsteps"/> is fought with.</summary>
    static readonly IReadOnlyList<int> kinds = [1, 2, 3, 4, 5];

    public static object AnalyticsPopularHeroLineUp(Call call)
    {
        int hero = call.Int("hero_id"), wished = call.Int("kind");
        var today = DateOnly.FromDateTime(call.Now);
        var all = call.World.People.All;
        var fives = all.Where(person => person.lineup.Contains(hero)).Select(person => (person.lineup, Marched: Footsteps.Until(person, today))).ToList();
        if (fives.Count == 0) return new { line_up = "", recommend_kind = 0, use_rank = 0, win_rate = 0 };

        double Rate(Footsteps.Tally tally) => tally.Battles == 0 ? 0 : (double)tally.Wins / tally.Battles;
        int mode = Math.Max(0, kinds.ToList().IndexOf(wished));
        var best = fives.MaxBy(five => Rate(five.Marched[mode]));
        var sums = kinds.Select((kind, i) => (Kind: kind, Rate: Rate(fives.Aggregate(default(Footsteps.Tally), (sum, five) => sum + five.Marched[i]))));
        return new
        {
            line_up = string.Join(',', best.lineup),
            recommend_kind = sums.MaxBy(one => one.Rate).Kind,
            use_rank = 1 + call.World.Heroes.Keys.Count(other => all.Count(person => person.lineup.Contains(other)) > fives.Count),
            win_rate = (int)Math.Round(100 * Rate(best.Marched[mode])),
        };
    }
}
