/*
 * Stretches a pass-phrase by repeated SHA-1 into a 32-byte AES key and a 16-byte start, the same
 * for the same phrase each time.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Game;

#pragma warning disable CA5350 // The files that are there already were written with it.

/// <summary>What a pass-phrase makes into a cipher. Files of older versions were written so: not a byte may change.</summary>
static class PassPhraseCipher
{
    const int Rounds = 100;

    public static (byte[] Key, byte[] Start) Derive(string passPhrase)
    {
        byte[] seed = SHA1.HashData([.. Encoding.UTF8.GetBytes(passPhrase), .. Digits(passPhrase.Length)]);
        // One hash came before and 98 follow here; the 100th is first, while Block builds on the
        // 99th.
        for (int i = 2; i < Rounds; i++) seed = SHA1.HashData(seed);
        byte[] first = SHA1.HashData(seed), second = Block(1), third = Block(2);
        // 20 + 12 bytes make the key, 8 + 8 the start.
        return ([.. first, .. second[..12]], [.. first[8..16], .. third[..8]]);

        byte[] Block(int number) => SHA1.HashData([.. Digits(number), .. seed]);
    }

    /// <summary>
    /// The start isn't set on the Aes; the caller has to apply it.
    /// </summary>
    public static Aes Under(string passPhrase, out byte[] start)
    {
        (byte[] key, start) = Derive(passPhrase);
        var aes = Aes.Create();
        aes.Key = key;
        return aes;
    }

    static byte[] Digits(int number) => Encoding.ASCII.GetBytes(number.ToString(CultureInfo.InvariantCulture));
}
