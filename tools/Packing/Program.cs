/*
 * Builds the package, writes it and inspects the written archive, not the files in memory. With
 * flaws it exits with 1, and the archive stays where it is.
 */
using Fablemarch.Packing;

if (args is not [var system, var built, var icon, var content, var to, var program])
{
    Console.Error.WriteLine("tools/publish calls this, once all is built: SYSTEM BUILT ICON CONTENT TO PROGRAM");
    return 2;
}
string archive = new Package(system, built, icon, content).Write(to);
var flaws = Inspection.Of(archive, system, program).ToList();
foreach (string flaw in flaws) Console.Error.WriteLine($"{archive}: {flaw}");
if (flaws.Count > 0) return 1;
Console.WriteLine(archive);
return 0;
