using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Game;

#pragma warning disable CA5350 // SHA-1 is weak, but existing files were encrypted with it.

/// <summary>
/// Encryption with an AES key that is derived from a pass phrase. The algorithm must not change, because files of older
/// versions depend on it.
/// </summary>
static class PassPhraseCipher
{
    // Number of times that the pass phrase is hashed to get the key. Files of older versions depend on it.
    const int HashRounds = 100;

    public static (byte[] Key, byte[] Start) Derive(string passPhrase)
    {
        byte[] seed = SHA1.HashData([.. Encoding.UTF8.GetBytes(passPhrase), .. Digits(passPhrase.Length)]);
        for (int i = 2; i < HashRounds; i++) seed = SHA1.HashData(seed);
        byte[] first = SHA1.HashData(seed), second = Block(1), third = Block(2);
        return ([.. first, .. second[..12]], [.. first[8..16], .. third[..8]]);

        byte[] Block(int number) => SHA1.HashData([.. Digits(number), .. seed]);
    }

    public static Aes CreateAes(string passPhrase, out byte[] start)
    {
        (byte[] key, start) = Derive(passPhrase);
        var aes = Aes.Create();
        aes.Key = key;
        return aes;
    }

    static byte[] Digits(int number) => Encoding.ASCII.GetBytes(number.ToString(CultureInfo.InvariantCulture));
}
