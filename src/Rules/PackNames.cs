namespace Fablemarch.Rules;

/// <summary>
/// Checks names of packs. They come from a server and become file names: they must not lead out of the folder or equal the name of a hash file.
/// </summary>
public static class PackNames
{
    /// <summary>Ending of the file with the hash of a pack. It is next to the pack.</summary>
    public const string Hash = ".hash";

    /// <summary>Whether the name consists of words of ASCII letters, digits, '_', '-' and '.', separated by '/'. A word can't begin or end with '.'.</summary>
    public static bool IsName(string name) => !name.EndsWith(Hash, StringComparison.OrdinalIgnoreCase)
        && name.Split('/').All(part => part != "" && part[0] != '.' && part[^1] != '.' && part.All(IsPlain));

    static bool IsPlain(char letter) => char.IsAsciiLetterOrDigit(letter) || letter is '_' or '-' or '.';
}
