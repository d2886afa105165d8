/*
 * Runs the balance tool and turns its result into an exit code, with 2 for options that can't be
 * read. The first stage name decides what is run: a special mode writes its own report and returns
 * at once, while league seasons and plain stages collect their outcomes in one list, from which
 * the tables of heroes and skills and the exit code are made.
 */
using System.Globalization;
using Fablemarch.Balance;

// The worker has standard input and output to itself, so nothing may be printed before this point.
if (args is [Worker.Argument])
{
    Worker.Run(Console.In, Console.Out);
    return 0;
}

Options options;
try
{
    options = Options.Read(args);
}
catch (FormatException fault)
{
    Console.Error.WriteLine($"{fault.Message}\n\n{Options.Help}");
    return 2;
}

if (options.Stages[0].StartsWith(Stages.Evening, StringComparison.Ordinal))
{
    Boot.Start(new Settings());
    ScriptManager.LoadAllScripts(true);
    return await Evening.Play(options.Stages, options.SeedsInOrder, options.Jobs, Console.Out) ? 0 : 1;
}

if (options.Stages[0].StartsWith(Stages.Months, StringComparison.Ordinal))
{
    Boot.Start(new Settings());
    ScriptManager.LoadAllScripts(true);
    // Cuts off the prefix and the one character after it, so months-120 leaves 120. The range
    // throws if the name is the prefix alone, so Stages.Named has to supply the number.
    int days = int.Parse(options.Stages[0][(Stages.Months.Length + 1)..], CultureInfo.InvariantCulture);
    return Months.Play(days, Console.Out) ? 0 : 1;
}

if (options.Stages[0].StartsWith(Stages.Decisions, StringComparison.Ordinal))
{
    await Decisions.Report([.. options.Stages.Select(stage => stage[(Stages.Decisions.Length + 1)..])], options);
    return 0;
}

if (options.Stages[0].StartsWith(Stages.People, StringComparison.Ordinal))
{
    await People.Report([.. options.Stages.Select(stage => stage[(Stages.People.Length + 1)..])], options);
    return 0;
}

if (options.Stages is [Stages.Records])
{
    await Records.Update(options);
    return 0;
}

if (options.Stages is [Stages.Limits]) return await Limits.Report(options) ? 0 : 1;

if (options.Stages[0].StartsWith(Stages.Rankings, StringComparison.Ordinal))
{
    await Rankings.Report([.. options.Stages.Select(stage => stage[(Stages.Rankings.Length + 1)..])], options);
    return 0;
}

if (options.Stages[0].StartsWith(Stages.Odds, StringComparison.Ordinal))
{
    Boot.Start(new Settings());
    ScriptManager.LoadAllScripts(true);
    await EvenOdds.Report([.. options.Stages.Select(stage => stage[(Stages.Odds.Length + 1)..])], options);
    return 0;
}

IReadOnlyList<Outcome> all;
if (options.Stages[0].StartsWith(Stages.Green, StringComparison.Ordinal))
{
    var seasons = await Task.WhenAll(options.Stages.Select(day => Season.Play(day, options.Seeds)));
    foreach (var season in seasons) Console.WriteLine(season.Line);
    all = [.. seasons.SelectMany(season => season.Outcomes)];
}
else
{
    var plans = from stage in options.Stages from hand in options.Hands select (stage, hand);
    // Hands over the battles of all plans at once. The slices below rely on getting options.Seeds
    // battles for each plan, in the order of the plans.
    var outcomes = Workers.Play([.. plans.SelectMany(plan => Fight.Of(options, plan.stage, plan.hand))], options.Jobs);
    bool compares = options.Hands.Skip(1).Any();
    Console.WriteLine(compares ? Comparison.Head : Report.StageHead);
    var hands = new Comparison();
    foreach (var (i, (stage, hand)) in plans.Index())
    {
        // With 20 seeds the plan at index 2 takes tasks 40 to 59. Waiting for one plan after
        // another keeps the lines in order and prints each without waiting for later plans.
        var played = await Task.WhenAll(outcomes.Skip(i * options.Seeds).Take(options.Seeds));
        Console.WriteLine(compares ? hands.Add(stage, hand, played) : Report.Of(stage, played));
    }
    if (compares) foreach (string line in hands.Sum()) Console.WriteLine(line);
    all = await Task.WhenAll(outcomes);
}

if (options.Heroes || options.Skills)
{
    Boot.Start(new Settings());
    ScriptManager.LoadAllScripts(true);
    // OfType drops null, so battles that came to no end are missing from both tables.
    BattleResult[] results = [.. all.Select(one => one.Result).OfType<BattleResult>()];
    if (options.Heroes) Tell(Report.HeroHead, Report.Heroes(results));
    if (options.Skills) Tell(Report.SkillHead, Report.Skills(results));
}
// Only faults lead to 1, not defeats. A run without battles gives 0.
return all.All(one => one.Faults.Count == 0) ? 0 : 1;

static void Tell(string head, IEnumerable<string> lines)
{
    Console.WriteLine($"\n{head}");
    foreach (string line in lines) Console.WriteLine(line);
}
