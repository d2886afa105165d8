/*
 * Fights one stage with seeds from 1 upwards, all on one loop within this process, and sums up the
 * battles in a line of text. Play fills the two lists, which Broken and ToString then read, so it
 * has to run first.
 */
using System.Globalization;

namespace Fablemarch.Balance;

/// <summary>One stage, fought again and again.</summary>
sealed class Series(string stage, int rank, string lineup)
{
    readonly List<BattleResult> results = [];
    /// <summary>
    /// Holds an entry per logged error and per battle without an end, so one battle can add several
    /// and still have a result.
    /// </summary>
    readonly List<string> faults = [];

    /// <summary>Battles that did not end, or not without a fault.</summary>
    public int Broken => faults.Count;

    public Series Play(int seeds)
    {
        var loop = Boot.Start(new Settings());
        // Attached once, before the first battle, so it hears the errors of all seeds. Three lines
        // of the trace are kept.
        loop.Log.Written += line => { if (line.Kind >= LogKind.Error) faults.Add($"{line.Text} {line.Owner} {string.Join(' ', (line.Trace ?? "").Split('\n').Take(3))}"); };
        for (int seed = 1; seed <= seeds; seed++)
        {
            var settings = new Settings();
            foreach (string option in (string[])[$"stage={stage}", $"rank={rank}", $"seed={seed}"]) settings.Add(option);
            // An empty lineup is left out, so that BattleExhibit gets no such option.
            if (lineup != "") settings.Add($"lineup={lineup}");
            var battle = new BattleExhibit();
            battle.Open(loop, settings);
            if (battle.Run(loop) && battle.Result is { } result) results.Add(result);
            else faults.Add($"seed {seed} came to no end");
        }
        return this;
    }

    public override string ToString()
    {
        if (results.Count == 0) return $"{stage,-8}{string.Join('\n', faults)}";
        // Damage of all heroes in all battles together. A hero with 100 of 200 and then 100 of 800
        // gets 20%, not the average of his two shares.
        float all = results.Sum(result => result.Heroes.Sum(hero => hero.Damage));
        var heroes = from hero in results.SelectMany(result => result.Heroes)
                     group hero by hero.Id into one
                     select string.Create(CultureInfo.InvariantCulture, $"{StageUnitScript.GET(one.Key)!.template} {one.Sum(hero => hero.Damage) / all:0%} {one.Average(hero => hero.Healing):0} {one.Average(hero => hero.Skills):0.0}");
        return string.Create(CultureInfo.InvariantCulture,
            $"{stage,-8}{results.Average(result => result.IsWon ? 1 : 0),6:0%}{results.Average(result => result.Seconds),9:0.0}{results.Max(result => result.Seconds),9:0.0}{results.Average(result => result.Fallen),8:0.0}   {string.Join(", ", heroes)}")
            + string.Concat(faults.Distinct().Select(fault => $"\n        {fault}"));
    }
}
