namespace Fablemarch.Rules;

/// <summary>
/// Validates names of content packs. The names come from a server and become file names, so they must not lead out of
/// the pack folder or equal the name of a hash file.
/// </summary>
public static class PackNames
{
    /// <summary>Extension of the file that contains the hash of a pack. The file is next to the pack.</summary>
    public const string Hash = ".hash";

    /// <summary>
    /// Whether the name consists of words of ASCII letters, digits, '_', '-' and '.', separated by '/'. A word can't
    /// begin or end with '.'.
    /// </summary>
    public static bool IsName(string name) =>
        !name.EndsWith(Hash, StringComparison.OrdinalIgnoreCase) && name.Split('/').All(IsWord);

    static bool IsWord(string word) => word != "" && word[0] != '.' && word[^1] != '.' && word.All(IsPlain);

    static bool IsPlain(char letter) => char.IsAsciiLetterOrDigit(letter) || letter is '_' or '-' or '.';
}
