using System.Numerics;
using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Rules;

/// <summary>
/// Encrypts the session key with RSA and PKCS#1 padding. The protocol prescribes 512-bit keys, which some systems
/// reject, so the algorithm is implemented here.
/// </summary>
public static class KeyExchange
{
    const int KeyBytes = 64; // Length of the RSA key and of an encrypted text, in bytes.

    /// <summary>
    /// Minimum length of the padding before the text, in bytes: 0, 2, at least 8 random bytes other than 0, and 0.
    /// </summary>
    const int LeastLead = 11;

    /// <summary>
    /// Number of rounds of the prime test. Hardly any number that is not prime passes the first round.
    /// </summary>
    const int PrimeTestRounds = 8;

    /// <summary>
    /// Product of small primes, for a quick check: most numbers share a factor with it and need no further test.
    /// </summary>
    const ulong SmallPrimes = 3UL * 5 * 7 * 11 * 13 * 17 * 19 * 23 * 29 * 31 * 37 * 41 * 43 * 47 * 53;

    static readonly BigInteger exponent = 65537;

    public static RSAParameters NewKeys()
    {
        BigInteger one = NewPrime(), other = NewPrime();
        var privateExponent = Inverse(exponent, (one - 1) * (other - 1));
        return new()
        {
            Modulus = ToBytes(one * other),
            Exponent = exponent.ToByteArray(isBigEndian: true),
            D = ToBytes(privateExponent),
        };
    }

    /// <summary>Encrypts a text with the public key. The result is hexadecimal.</summary>
    /// <exception cref="CryptographicException">The keys have another size, or the text is too long.</exception>
    public static string Encipher(string text, RSAParameters keys)
    {
        byte[] bytes = Encoding.ASCII.GetBytes(text), whole = new byte[KeyBytes];
        var modulus = Read(keys.Modulus);
        if (modulus.GetByteCount(isUnsigned: true) != KeyBytes || keys.Exponent is not { Length: <= KeyBytes }
            || bytes.Length > KeyBytes - LeastLead)
        {
            throw new CryptographicException("These keys cannot hide this text.");
        }
        whole[1] = 2;
        for (int i = 2; i < KeyBytes - bytes.Length - 1; i++) whole[i] = (byte)RandomNumberGenerator.GetInt32(1, 256);
        bytes.CopyTo(whole, KeyBytes - bytes.Length);
        return Convert.ToHexString(ToBytes(BigInteger.ModPow(Read(whole), Read(keys.Exponent), modulus)));
    }

    /// <summary>Decrypts a text with the private key.</summary>
    /// <exception cref="CryptographicException">The text was encrypted with other keys, or is damaged.</exception>
    public static string Decipher(string hex, RSAParameters keys)
    {
        byte[] whole = ToBytes(BigInteger.ModPow(Read(Convert.FromHexString(hex)), Read(keys.D), Read(keys.Modulus)));
        int end = Array.IndexOf(whole, (byte)0, 1);
        return whole is [0, 2, ..] && end >= LeastLead - 1
            ? Encoding.ASCII.GetString(whole.AsSpan(end + 1))
            : throw new CryptographicException("This was not written under these keys.");
    }

    /// <summary>
    /// Returns a prime of half the key size. Its two highest bits are set, so that the product of two primes has the
    /// full size.
    /// </summary>
    static BigInteger NewPrime()
    {
        byte[] digits = new byte[KeyBytes / 2];
        while (true)
        {
            RandomNumberGenerator.Fill(digits);
            digits[0] |= 0b1100_0000;
            digits[^1] |= 1;
            var number = Read(digits);
            if (BigInteger.GreatestCommonDivisor(number, SmallPrimes).IsOne && number % exponent != 1
                && IsPrime(number))
            {
                return number;
            }
        }
    }

    /// <summary>Whether a number is prime, according to the Miller-Rabin test.</summary>
    static bool IsPrime(BigInteger number)
    {
        var last = number - 1;
        int halves = (int)BigInteger.TrailingZeroCount(last);
        byte[] digits = new byte[KeyBytes / 2];
        for (int test = 0; test < PrimeTestRounds; test++)
        {
            RandomNumberGenerator.Fill(digits);
            var power = BigInteger.ModPow(Read(digits) % (number - 3) + 2, last >> halves, number);
            if (power.IsOne) continue;
            for (int i = 1; i < halves && power != last; i++) power = power * power % number;
            if (power != last) return false;
        }
        return true;
    }

    /// <summary>Returns the number that gives 1 when both are multiplied in the modulus.</summary>
    static BigInteger Inverse(BigInteger number, BigInteger modulus)
    {
        var left = modulus;
        var right = number;
        var factor = BigInteger.Zero;
        var next = BigInteger.One;
        while (!right.IsZero)
        {
            var times = left / right;
            (left, right, factor, next) = (right, left - times * right, next, factor - times * next);
        }
        return factor.Sign < 0 ? factor + modulus : factor;
    }

    static BigInteger Read(byte[]? digits) => new(digits, isUnsigned: true, isBigEndian: true);

    static byte[] ToBytes(BigInteger number)
    {
        byte[] digits = new byte[KeyBytes];
        number.TryWriteBytes(digits.AsSpan(KeyBytes - number.GetByteCount(isUnsigned: true)), out _, isUnsigned: true,
            isBigEndian: true);
        return digits;
    }
}
