/*
 * Checks the encryption and compression of text by restoring what was packed and by fixed facts
 * such as lengths and derived keys. The texts hold Asian characters, so a wrong encoding would
 * show, and a wrong key must throw a CryptographicException.
 */
using System.Security.Cryptography;

namespace Fablemarch.Game.Tests;

public sealed class CipherTests
{
    const string Key = "000102030405060708090a0b0c0d0e0f";

    [Test]
    public void Encrypted_field_and_its_key_have_fixed_lengths()
    {
        string Of(string key) => CipherManager.AESEncrypt128NotUseSalt("等 A", key);
        // Padding fills a whole block of 16 bytes even for an empty text, which makes 32
        // hexadecimal digits.
        Assert.That(CipherManager.AESEncrypt128NotUseSalt("", Key), Has.Length.EqualTo(32));
        // Only the first 32 digits of a key count, and a shorter key is filled up with zeros at
        // its end.
        Assert.That((Of(Key + "ffffffff"), Of("0001020304050607")),
            Is.EqualTo((Of(Key), Of("00010203040506070000000000000000"))));
        // The digits of the encrypted text may be in either case.
        Assert.That(CipherManager.AESDecrypt128NotUseSalt(Of(Key).ToLowerInvariant(), Key), Is.EqualTo("等 A"));
        Assert.That(() => CipherManager.AESDecrypt128NotUseSalt(Of(Key), "ff"),
            Throws.InstanceOf<CryptographicException>());
    }

    /// <summary>Older versions derived the key with the class of the platform. The result must be the same.</summary>
    [Test]
    public void Settings_of_older_versions_can_be_decrypted()
    {
#pragma warning disable SYSLIB0041, CA5373, CA5379
        string phrase = Installation.PassPhrase;
        using var old = new PasswordDeriveBytes(phrase, "8"u8.ToArray());
        var (key, start) = PassPhraseCipher.Derive(phrase);
        // Each call of GetBytes continues where the last one stopped, so the order matters: the
        // first 32 bytes are the key and the next 16 the start vector.
        Assert.That((Convert.ToHexString(old.GetBytes(32)), Convert.ToHexString(old.GetBytes(16))),
            Is.EqualTo((Convert.ToHexString(key), Convert.ToHexString(start))));
        string kept = CipherManager.AESEncrypt256ToBase64("{\"id\":\"요리사\"}", phrase);
        Assert.That(CipherManager.AESDecrypt256ToBase64(kept, phrase), Is.EqualTo("{\"id\":\"요리사\"}"));
        Assert.That(() => CipherManager.AESDecrypt256ToBase64(kept, "another1"),
            Throws.InstanceOf<CryptographicException>());
    }

    [Test]
    public void Long_text_is_compressed_and_restored()
    {
        // 500 equal lines of 14 characters make 7000, so the packed text must stay below 700.
        string log = string.Concat(Enumerable.Repeat("0;hit;勇者;12.5\n", 500));
        foreach (var (pack, unpack) in new (Func<string, string>, Func<string, string>)[] { (CompressUtil.Compression,
            CompressUtil.Decompression),
            (CompressUtil.CompressionGzip, CompressUtil.DecompressionGzip) })
        {
            Assert.That(pack(log), Has.Length.LessThan(log.Length / 10));
            // Empty text has to survive the round trip too.
            Assert.That((unpack(pack(log)), unpack(pack(""))), Is.EqualTo((log, "")));
        }
    }
}
