/*
 * Reads the content on trial and packs it only if that finds no fault; exits with 2 for wrong
 * arguments, 1 for faults.
 */
using Fablemarch.NewPages;

if (args is not [var source, var target])
{
    Console.WriteLine("FOLDER TARGET    makes a pack of each folder in it, for players who have the game already");
    return 2;
}

var faults = TestRead.Faults(source);
foreach (string fault in faults) Console.Error.WriteLine(fault);
if (faults.Count > 0) return 1;
Console.WriteLine($"{Packer.Write(source, target)} packs");
return 0;
