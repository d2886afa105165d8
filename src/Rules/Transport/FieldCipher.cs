using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Rules;

/// <summary>
/// Encrypts fields of a request with the session key. The protocol prescribes AES in ECB mode without authentication,
/// so changed or forged fields are not detected.
/// </summary>
public static class FieldCipher
{
    const int KeySize = 16; // Length of the AES key in bytes.

    /// <summary>Encrypts a text. The result is hexadecimal.</summary>
    /// <param name="hexKey">Key as hexadecimal text. Only the first 16 bytes are used, and missing bytes are 0.</param>
    public static string Encipher(string text, string hexKey)
    {
        using var aes = CreateAes(hexKey);
        return Convert.ToHexString(aes.EncryptEcb(Encoding.UTF8.GetBytes(text), PaddingMode.PKCS7));
    }

    /// <summary>Decrypts a hexadecimal text.</summary>
    /// <exception cref="CryptographicException">The key is wrong or the text is damaged.</exception>
    /// <exception cref="FormatException">The text is not hexadecimal.</exception>
    public static string Decipher(string hex, string hexKey)
    {
        using var aes = CreateAes(hexKey);
        return Encoding.UTF8.GetString(aes.DecryptEcb(Convert.FromHexString(hex), PaddingMode.PKCS7));
    }

    static Aes CreateAes(string hexKey)
    {
        byte[] key = new byte[KeySize], given = Convert.FromHexString(hexKey);
        given.AsSpan(0, Math.Min(KeySize, given.Length)).CopyTo(key);
        var aes = Aes.Create();
        aes.Key = key;
        return aes;
    }
}
