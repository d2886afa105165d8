using System.Globalization;
using Fablemarch.Balance;

// Plays stages many times and tells who wins, how long it takes and what each hero adds.
// dotnet run -c Release --project tools/Balance -- [stages, as in 1-1,1-c3 or 4, or all] [seeds] [rank] [lineup]
string[] stages = Stages.Named(args.ElementAtOrDefault(0) ?? "1-1");
int seeds = Number(1, 20), rank = Number(2, 1);
string lineup = args.ElementAtOrDefault(3) ?? "";

Console.WriteLine($"{"stage",-8}{"won",6}{"seconds",9}{"longest",9}{"fallen",8}   damage of each hero in percent, healing, skills");
int broken = 0;
foreach (string stage in stages)
{
    var battles = new Series(stage, rank, lineup).Play(seeds);
    broken += battles.Broken;
    Console.WriteLine(battles);
}
return broken == 0 ? 0 : 1;

int Number(int place, int otherwise) => args.Length > place ? int.Parse(args[place], CultureInfo.InvariantCulture) : otherwise;
