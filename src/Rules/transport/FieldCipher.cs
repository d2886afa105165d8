using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Rules;

/// <summary>
/// How the fields of a request are written under the session's key. The protocol fixes it: without integrity or a proof of who
/// sent it, it hides a field from a curious eye and protects nothing.
/// </summary>
public static class FieldCipher
{
    const int KeySize = 16;

    /// <param name="hexKey">Its first 16 bytes count; what is missing is 0.</param>
    public static string Encipher(string text, string hexKey)
    {
        using var aes = Under(hexKey);
        return Convert.ToHexString(aes.EncryptEcb(Encoding.UTF8.GetBytes(text), PaddingMode.PKCS7));
    }

    /// <exception cref="CryptographicException">Another key, or a damaged text.</exception>
    /// <exception cref="FormatException">No hex text.</exception>
    public static string Decipher(string hex, string hexKey)
    {
        using var aes = Under(hexKey);
        return Encoding.UTF8.GetString(aes.DecryptEcb(Convert.FromHexString(hex), PaddingMode.PKCS7));
    }

    static Aes Under(string hexKey)
    {
        byte[] key = new byte[KeySize], given = Convert.FromHexString(hexKey);
        given.AsSpan(0, Math.Min(KeySize, given.Length)).CopyTo(key);
        var aes = Aes.Create();
        aes.Key = key;
        return aes;
    }
}
