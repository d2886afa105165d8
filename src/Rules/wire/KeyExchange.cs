using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Rules;

/// <summary>The keys under which a session's own key travels. Their size is the protocol's: 53 bytes fit into one message.</summary>
public static class KeyExchange
{
    const int Bits = 512;

    public static RSAParameters NewKeys()
    {
        using var rsa = RSA.Create(Bits);
        return rsa.ExportParameters(includePrivateParameters: true);
    }

    public static string Encipher(string text, RSAParameters keys)
    {
        using var rsa = RSA.Create(keys);
        return Convert.ToHexString(rsa.Encrypt(Encoding.ASCII.GetBytes(text), RSAEncryptionPadding.Pkcs1));
    }

    public static string Decipher(string hex, RSAParameters keys)
    {
        using var rsa = RSA.Create(keys);
        return Encoding.ASCII.GetString(rsa.Decrypt(Convert.FromHexString(hex), RSAEncryptionPadding.Pkcs1));
    }
}
