using Fablemarch.Balance;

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

if (options.Stages[0].StartsWith(Stages.Green, StringComparison.Ordinal))
{
    foreach (string line in await Task.WhenAll(options.Stages.Select(day => Season.Play(day, options.Seeds)))) Console.WriteLine(line);
    return 0;
}

if (options.Stages[0].StartsWith(Stages.Evening, StringComparison.Ordinal))
{
    Boot.Start(new Settings());
    ScriptManager.LoadAllScripts(true);
    Console.WriteLine(Evening.Head);
    foreach (string stage in options.Stages) Console.WriteLine(await Evening.Play(stage, options.Seeds));
    return 0;
}

var outcomes = Workers.Play([.. options.Stages.SelectMany(stage => Fight.Of(options, stage))], options.Jobs);
Console.WriteLine(Report.StageHead);
foreach (var (i, stage) in options.Stages.Index())
    Console.WriteLine(Report.Of(stage, await Task.WhenAll(outcomes.Skip(i * options.Seeds).Take(options.Seeds))));

var all = await Task.WhenAll(outcomes);
if (options.Heroes)
{
    Boot.Start(new Settings());
    ScriptManager.LoadAllScripts(true);
    Console.WriteLine($"\n{Report.HeroHead}");
    foreach (string hero in Report.Heroes(all.Select(one => one.Result).OfType<BattleResult>())) Console.WriteLine(hero);
}
return all.All(one => one.Faults.Count == 0) ? 0 : 1;
