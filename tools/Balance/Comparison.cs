/*
 * Builds a text table of battle results: Head names the columns, Add returns the row of one stage
 * and one way of playing, and Sum averages the rows by way of playing. Add also stores its
 * averages in a shared list, so Sum covers only what was added before it is enumerated.
 */
using System.Globalization;

namespace Fablemarch.Balance;

/// <summary>Compares how the same battles end when the simulated player acts in different ways.</summary>
sealed class Comparison
{
    readonly List<((string Things, string Endings) Hand, double Won, double Life)> rows = [];

    public static string Head =>
        $"{"stage",-16}{"rank",5} {"things",-7}{"ending",-7}{"won",5}{"life left",11}{"seconds",9}{"offered s",11}{"at a time",11}{"least",7}{"told",6}{"after s",9}{"victim",14}{"the five",14}";

    public string Add(string stage, (string Things, string Endings) hand, Outcome[] outcomes)
    {
        BattleResult[] results = [.. outcomes.Select(one => one.Result).OfType<BattleResult>()];
        string faults =
            string.Concat(outcomes.SelectMany(one => one.Faults).Distinct().Select(fault => "\n        " + fault));
        // Averages of an empty sequence would throw. Such a stage shows only its faults and stays
        // out of Sum.
        if (results.Length == 0) return stage + faults;
        double won = results.Average(one => one.IsWon ? 1 : 0),
            life = results.Average(one => one.Heroes.Average(hero => hero.Life));
        rows.Add((hand, won, life));
        // The last columns average only battles in which At is set; "told" is their share of all
        // results.
        BattleResult.ChainAttackUsage[] told = [.. results.Select(one => one.Own).Where(one => one.At != null)];
        // Widths must match those in Head. Zeros are left out of "least", which is 0 if nothing
        // else remains.
        return string.Create(CultureInfo.InvariantCulture,
            $"{stage,-16}{outcomes[0].Progress.Rank,5} {hand.Things,-7}{hand.Endings,-7}{won,5:0%}{life,11:0%}{results.Average(one => one.Seconds),9:0}{results.Average(one => one.Own.Offered),11:0.0}{results.Average(one => one.Own.Longest),11:0.0}{results.Select(one => one.Own.Longest).Where(time => time > 0).DefaultIfEmpty().Min(),7:0.0}{(double)told.Length / results.Length,6:0%}")
            + (told.Length == 0 ? "" : string.Create(CultureInfo.InvariantCulture,
                $"{told.Average(one => one.At),9:0}{$"{told.Average(one => one.Before):0%} > {told.Average(one => one.After):0%}",14}{$"{told.Average(one => one.Team):0%} > {told.Average(one => one.TeamAfter):0%}",14}"))
            + faults;
    }

    /// <summary>The averages over all stages, and the differences from the first way.</summary>
    public IEnumerable<string> Sum()
    {
        // Groups keep the order in which their keys first appear, so hands[0] is the way added
        // first. Each row weighs the same, however many battles it had.
        var hands = rows.GroupBy(row => row.Hand)
            .Select(hand => (hand.Key, Won: hand.Average(row => row.Won), Life: hand.Average(row => row.Life)))
            .ToList();
        // The label's 22 columns equal stage, rank and space in Add (16 + 5 + 1). Differences are
        // percentage points: 0.62 against 0.55 gives +7.
        return hands.Select(hand => string.Create(CultureInfo.InvariantCulture,
            $"{"all of them",-22}{hand.Key.Things,-7}{hand.Key.Endings,-7}{hand.Won,5:0%}{hand.Life,11:0%}   won {100 * (hand.Won - hands[0].Won),3:+0;-0;0}, life {100 * (hand.Life - hands[0].Life),3:+0;-0;0}"));
    }
}
