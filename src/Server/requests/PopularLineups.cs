namespace Fablemarch.Server;

/// <summary>With whom others take a hero along, and how well that goes.</summary>
[Answers("Game")]
static class PopularLineups
{
    /// <summary><see cref="Footsteps"/> tell of so many modes, in the order of the lineups that fight there, from 1.</summary>
    const int Modes = 5;

    public static object AnalyticsPopularHeroLineUp(Call call)
    {
        int hero = call.Int("hero_id"), wished = call.Int("kind");
        var fives = Fives(call);
        var his = fives.FindAll(five => five.Heroes.Contains(hero));
        if (his.Count == 0) return new { line_up = "", recommend_kind = 0, use_rank = 0, win_rate = 0 };

        int mode = wished is >= 1 and <= Modes ? wished - 1 : 0;
        var best = his.MaxBy(five => Rate(five.Marched[mode]));
        return new
        {
            line_up = string.Join(',', best.Heroes),
            recommend_kind = 1 + Enumerable.Range(0, Modes).MaxBy(i => Rate(his.Aggregate(default(Footsteps.Tally), (sum, five) => sum + five.Marched[i]))),
            use_rank = 1 + call.World.Heroes.Keys.Count(other => fives.Count(five => five.Heroes.Contains(other)) > his.Count),
            win_rate = (int)Math.Round(100 * Rate(best.Marched[mode])),
        };
    }

    /// <summary>Those of players count once they have fought as much as the book asks for.</summary>
    static List<(int[] Heroes, Footsteps.Tally[] Marched)> Fives(Call call)
    {
        var today = DateOnly.FromDateTime(call.Now);
        var own = from one in call.Accounts.Marches.All()
                  group one by one.March.Heroes into five
                  where five.Sum(one => one.Tally.Battles) >= Ledger.Fewest && five.Key.Count(sign => sign == ',') == Account.Slots - 1
                  select (Call.Numbers(five.Key, Account.Slots),
                      Enumerable.Range(0, Modes)
                          .Select(mode => five.Where(one => (int)one.March.Mode == mode).Aggregate(default(Footsteps.Tally), (sum, one) => sum + one.Tally))
                          .ToArray());
        return [.. call.World.People.All.Select(person => (person.lineup, Footsteps.Until(person, today))), .. own];
    }

    static double Rate(Footsteps.Tally tally) => tally.Battles == 0 ? 0 : (double)tally.Wins / tally.Battles;
}
