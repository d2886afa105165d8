/*
 * Checks the RSA encryption of short texts with keys of 512 bits. One test passes texts through
 * Encipher and Decipher and exchanges them in both directions with the RSA class of .NET, which
 * shows that the padding follows PKCS #1. The other hands over unusable keys, a text that is too
 * long and badly padded blocks, and expects a CryptographicException for each.
 */
using System.Numerics;
using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Rules.Tests;

public sealed class KeyExchangeTests
{
    /// <summary>
    /// These are 53 characters, the most that fit: the 64 bytes of the modulus less 11 for the
    /// padding. The other test appends one more and expects a refusal.
    /// </summary>
    const string Longest = "{\"map\":{\"key\":\"0123456789abcdef0123456789abcdef\"}}...";

    [Test]
    public void Enciphered_text_can_be_read_back_also_with_the_library_of_the_system()
    {
        for (int i = 0; i < 20; i++)
        {
            var keys = KeyExchange.NewKeys();
            // A first byte of at least 128 means that the highest bit is set, so the modulus has
            // the full 512 bits.
            Assert.That((keys.Modulus!.Length, keys.Modulus[0] >= 128), Is.EqualTo((64, true)));
            foreach (string text in new[] { "", "key", Longest })
                Assert.That(KeyExchange.Decipher(KeyExchange.Encipher(text, keys), keys), Is.EqualTo(text));
            if (OperatingSystem.IsMacOS()) continue; // RSA on macOS doesn't accept keys of this size.
            using var system = RSA.Create(new RSAParameters { Modulus = keys.Modulus, Exponent = keys.Exponent });
            Assert.That(
                KeyExchange.Decipher(
                    Convert.ToHexString(system.Encrypt(Encoding.ASCII.GetBytes(Longest), RSAEncryptionPadding.Pkcs1)),
                    keys), Is.EqualTo(Longest));
            using var other = RSA.Create(512);
            Assert.That(
                Encoding.ASCII.GetString(
                    other.Decrypt(Convert.FromHexString(KeyExchange.Encipher(Longest, other.ExportParameters(false))),
                        RSAEncryptionPadding.Pkcs1)),
                Is.EqualTo(Longest));
        }
    }

    [Test]
    public void Invalid_keys_and_damaged_texts_are_refused()
    {
        var keys = KeyExchange.NewKeys();
        var odd =
            new[] { [], new byte[64], [5], [1, .. keys.Modulus!] }.Select(modulus => keys with { Modulus = modulus })
                .Append(keys with { Exponent = new byte[65] });
        foreach (var one in odd)
            Assert.That(() => KeyExchange.Encipher("key", one), Throws.InstanceOf<CryptographicException>());
        Assert.That(() => KeyExchange.Encipher(Longest + ".", keys), Throws.InstanceOf<CryptographicException>());
        Assert.That(() => KeyExchange.Decipher(KeyExchange.Encipher("key", KeyExchange.NewKeys()), keys),
            Throws.InstanceOf<CryptographicException>());
        // A text needs padding of type 2 with at least eight bytes.
        foreach (var (type, padding) in new[] { (1, 58), (2, 7) })
        {
            // The block has 64 bytes, and each case breaks one rule. With (1, 58) the padding is
            // long enough but of the wrong type, with (2, 7) the type is right but one byte of
            // padding is missing.
            byte[] whole = [0, (byte)type, .. Enumerable.Repeat((byte)255, padding), 0, .. new byte[61 - padding]];
            // This is RSA without any padding step, because Encipher would add a valid one. The
            // leading zero byte keeps the number below the modulus, whose first byte is at least
            // 128.
            var hidden = BigInteger.ModPow(Number(whole), Number(keys.Exponent!), Number(keys.Modulus!));
            Assert.That(() =>
                KeyExchange.Decipher(Convert.ToHexString(hidden.ToByteArray(isUnsigned: true, isBigEndian: true)),
                    keys),
                Throws.InstanceOf<CryptographicException>());
        }

        // By default, BigInteger takes the last byte as the highest and reads a set top bit as a
        // minus sign.
        static BigInteger Number(byte[] digits) => new(digits, isUnsigned: true, isBigEndian: true);
    }
}
