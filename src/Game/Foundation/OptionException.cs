namespace Fablemarch.Game;

/// <summary>
/// An option of <c>--set</c> has a value that can't be used. The program prints the message and ends.
/// </summary>
/// <param name="flaw">What is wrong with the value, or what it should be.</param>
public sealed class OptionException(string name, string value, string flaw)
    : FormatException($"--set {name}={value}: {flaw}");
