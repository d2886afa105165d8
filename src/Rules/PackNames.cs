namespace Fablemarch.Rules;

/// <summary>What packs may be called. Their names come from outside and become files: none may lead anywhere else, or be taken for another's hash.</summary>
public static class PackNames
{
    /// <summary>Beside each pack lies a file with its name and this, which tells what the pack should be.</summary>
    public const string Hash = ".hash";

    /// <summary>Words with '/' between them.</summary>
    public static bool IsName(string name) => !name.EndsWith(Hash, StringComparison.OrdinalIgnoreCase)
        && name.Split('/').All(part => part != "" && part[0] != '.' && part[^1] != '.' && part.All(IsPlain));

    static bool IsPlain(char letter) => char.IsAsciiLetterOrDigit(letter) || letter is '_' or '-' or '.';
}
