using System.Security.Cryptography;

namespace Fablemarch.Game;

/// <summary>
/// What this installation enciphers its settings with, in a file beside them. Whoever moves an installation, or has settings of an
/// older one, writes the pass-phrase there; else the first start draws one.
/// </summary>
sealed record PassPhrase(string Key)
{
    const string FileName = "Installation.json";
    const int Length = 8;

    public static string OfInstallation()
    {
        PassPhrase? found = null;
        if (KeptText.Read(FileName, text => found = KeptJson.Read<PassPhrase>(text)) && found is { Key.Length: > 0 }) return found.Key;
        found = new(RandomNumberGenerator.GetString("abcdefghijklmnopqrstuvwxyz0123456789", Length));
        KeptText.Write(FileName, KeptJson.Write(found));
        return found.Key;
    }
}
