/*
 * Turns battle outcomes into lines of fixed-width tables; it only returns text and keeps nothing.
 * The three heads belong to Of, Heroes and Skills, and a column lines up only while its width is
 * the same in both. Of sums up one stage, including battles without a result, whose faults it
 * lists. Heroes and Skills take finished results, group them by hero or by unit and slot, and run
 * only when their sequence is read.
 */
using System.Globalization;

namespace Fablemarch.Balance;

/// <summary>Prints the results of battles.</summary>
static class Report
{
    /// <summary>
    /// Widths and order must match the long string in Of; a negative width aligns to the left.
    /// </summary>
    public static string StageHead =>
        $"{"stage",-16}{"rank",5}{"tech",5}{"gear",5}{"won",6}{"seconds",9}{"10 to 90 %",12}{"standing",10}{"life left",11}{"skills",8}{"endings",9}{"opened",8}{"reached",11}";

    /// <summary>
    /// Goes with Heroes: damage and regained are per second, dealt and taken per battle.
    /// </summary>
    public static string HeroHead =>
        $"{"hero",-16}{"battles",8}{"won",6}{"damage",8}{"of all",8}{"regained",9}{"skills",8}{"felled",8}{"standing",10}{"dealt",9}{"taken",9}";

    /// <summary>
    /// The empty second column stands above the unit's template, since Skills prints both id and
    /// template.
    /// </summary>
    public static string SkillHead => $"{"unit",-6}{"",-26}{"slot",5} {"skill",-32}{"used",7}{"reached",9}";

    public static string Of(string stage, Outcome[] outcomes)
    {
        // Outcomes without a result drop out here, so the averages below cover finished battles
        // only.
        BattleResult[] results = [.. outcomes.Select(one => one.Result).OfType<BattleResult>()];
        // Equal faults share one line. The seed printed is the position in the array plus one, so
        // outcomes must come in order of seeds from 1: a fault in the first and fourth gives
        // "(seed 1 4)".
        string faults = string.Concat(from outcome in outcomes.Index()
                                      from fault in outcome.Item.Faults
                                      group outcome.Index + 1 by fault into same
                                      select $"\n        {same.Key} (seed {string.Join(' ', same)})");
        // Average would throw on an empty array, so only the name and the faults remain.
        if (results.Length == 0) return stage + faults;
        // Sorted, because the row cuts a tenth off both ends by position: of 32 times it shows
        // those at index 3 and 28. With fewer than ten nothing is cut, and they are the shortest
        // and longest.
        float[] times = [.. results.Select(one => one.Seconds).Order()];
        // Rank, tech and gear are read from the first outcome and stand for the whole row.
        var by = outcomes[0].Progress;
        return string.Create(CultureInfo.InvariantCulture,
            $"{stage,-16}{by.Rank,5}{by.Tech,5}{by.Gear,5:0.#}{results.Average(one => one.IsWon ? 1 : 0),6:0%}{times.Average(),9:0}{$"{times[times.Length / 10]:0} to {times[^(times.Length / 10 + 1)]:0}",12}{results.Average(one => one.Heroes.Count - one.Fallen),10:0.0}{results.Average(one => one.Heroes.Average(hero => hero.Life)),11:0%}{results.Average(one => one.Heroes.Sum(hero => hero.Skills)),8:0.0}{results.Average(one => one.IsChainAttackOffered ? 1 : 0),9:0%}{Opened(results),8}{Reached(stage, outcomes),11}")
            + faults;
    }

    /// <summary>Share of the supply boxes that were opened.</summary>
    static string Opened(BattleResult[] results) =>
        results.Sum(one => one.Boxes) is > 0 and var boxes
            ? string.Create(CultureInfo.InvariantCulture, $"{(float)results.Sum(one => one.Opened) / boxes:0%}")
            : "";

    /// <summary>The worst and the best result, for modes in which a battle is more than won or lost.</summary>
    static string Reached(string stage, Outcome[] outcomes)
    {
        // Unlike the averages, this also counts outcomes without a result.
        var (least, most) = (outcomes.Min(one => one.Reached), outcomes.Max(one => one.Reached));
        // A bridge shows plain numbers such as "12-17", a colossal shares such as "25%-80%".
        return stage.StartsWith(Stages.Bridge, StringComparison.Ordinal)
            ? string.Create(CultureInfo.InvariantCulture, $"{least:0}-{most:0}")
            : stage.StartsWith(Stages.Colossal, StringComparison.Ordinal)
                ? string.Create(CultureInfo.InvariantCulture, $"{least:0%}-{most:0%}")
                : "";
    }

    /// <summary>Statistics of each hero per second of battle, sorted by damage.</summary>
    public static IEnumerable<string> Heroes(IEnumerable<BattleResult> results) =>
        from result in results
        let all = result.Heroes.Sum(hero => hero.Damage)
        from hero in result.Heroes
        group (hero, result.Seconds, Share: hero.Damage / MathF.Max(1, all), result.IsWon) by hero.Id into one
        let damage = one.Average(battle => battle.hero.Damage / battle.Seconds)
        orderby damage descending
        select string.Create(CultureInfo.InvariantCulture,
            $"{StageUnitScript.GET(one.Key)!.template,-16}{one.Count(),8}{one.Average(battle => battle.IsWon ? 1 : 0),6:0%}{damage,8:0}{one.Average(battle => battle.Share),8:0%}{one.Average(battle => battle.hero.Healing / battle.Seconds),9:0}{one.Average(battle => battle.hero.Skills),8:0.0}{one.Average(battle => battle.hero.Kills),8:0.0}{one.Average(battle => battle.hero.HasFallen ? 0 : 1),10:0%}{one.Average(battle => battle.hero.Damage),9:0}{one.Average(battle => battle.hero.Suffered),9:0}");

    /// <summary>Share of attacks and skills that hit at least one target, for each unit, lowest first.</summary>
    public static IEnumerable<string> Skills(IEnumerable<BattleResult> results) =>
        from result in results
        from skill in result.Skills
        group skill by (skill.Unit, skill.Slot) into one
        let used = one.Sum(skill => skill.Used)
        where used > 0
        let share = (double)one.Sum(skill => skill.Reached) / used
        orderby share, used descending
        let unit = StageUnitScript.GET(one.Key.Unit)!
        select string.Create(CultureInfo.InvariantCulture,
            $"{unit.id,-6}{unit.template,-26}{one.Key.Slot,5} {unit.GetSkill(one.Key.Slot).SkillName,-32}{used,7}{share,9:0%}");
}
