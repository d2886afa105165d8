using System.Numerics;
using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Rules;

/// <summary>
/// The keys under which a session's own key travels: RSA as everybody writes it, in the protocol's size, where 53 bytes fit into one
/// message. It is counted here, because some systems neither make nor take keys as short as these.
/// </summary>
public static class KeyExchange
{
    const int Size = 64;

    /// <summary>What stands before the text: 0, 2, at least 8 bytes of chance without a 0 among them, 0.</summary>
    const int LeastLead = 11;

    /// <summary>Of numbers by chance that are none hardly any passes the first.</summary>
    const int PrimeTests = 8;

    /// <summary>Multiplied: most numbers share a factor with it, and need no longer test.</summary>
    const ulong SmallPrimes = 3UL * 5 * 7 * 11 * 13 * 17 * 19 * 23 * 29 * 31 * 37 * 41 * 43 * 47 * 53;

    static readonly BigInteger exponent = 65537;

    public static RSAParameters NewKeys()
    {
        BigInteger one = NewPrime(), other = NewPrime();
        return new()
        {
            Modulus = Written(one * other), Exponent = exponent.ToByteArray(isBigEndian: true), D = Written(Inverse(exponent, (one - 1) * (other - 1)))
        };
    }

    /// <exception cref="CryptographicException">These are no keys of this protocol, or the text is too long for them.</exception>
    public static string Encipher(string text, RSAParameters keys)
    {
        byte[] said = Encoding.ASCII.GetBytes(text), whole = new byte[Size];
        var modulus = Read(keys.Modulus);
        if (modulus.GetByteCount(isUnsigned: true) != Size || keys.Exponent is not { Length: <= Size } || said.Length > Size - LeastLead)
            throw new CryptographicException("These keys cannot hide this text.");
        whole[1] = 2;
        for (int i = 2; i < Size - said.Length - 1; i++) whole[i] = (byte)RandomNumberGenerator.GetInt32(1, 256);
        said.CopyTo(whole, Size - said.Length);
        return Convert.ToHexString(Written(BigInteger.ModPow(Read(whole), Read(keys.Exponent), modulus)));
    }

    /// <exception cref="CryptographicException">It was written under other keys, or is damaged.</exception>
    public static string Decipher(string hex, RSAParameters keys)
    {
        byte[] whole = Written(BigInteger.ModPow(Read(Convert.FromHexString(hex)), Read(keys.D), Read(keys.Modulus)));
        int end = Array.IndexOf(whole, (byte)0, 1);
        return whole is [0, 2, ..] && end >= LeastLead - 1
            ? Encoding.ASCII.GetString(whole.AsSpan(end + 1))
            : throw new CryptographicException("This was not written under these keys.");
    }

    /// <summary>Half as long as the keys, with both highest bits set: two such numbers multiplied fill them.</summary>
    static BigInteger NewPrime()
    {
        byte[] digits = new byte[Size / 2];
        while (true)
        {
            RandomNumberGenerator.Fill(digits);
            digits[0] |= 0b1100_0000;
            digits[^1] |= 1;
            var number = Read(digits);
            if (BigInteger.GreatestCommonDivisor(number, SmallPrimes).IsOne && number % exponent != 1 && IsPrime(number)) return number;
        }
    }

    /// <summary>By Miller and Rabin.</summary>
    static bool IsPrime(BigInteger number)
    {
        var last = number - 1;
        int halves = (int)BigInteger.TrailingZeroCount(last);
        byte[] digits = new byte[Size / 2];
        for (int test = 0; test < PrimeTests; test++)
        {
            RandomNumberGenerator.Fill(digits);
            var power = BigInteger.ModPow(Read(digits) % (number - 3) + 2, last >> halves, number);
            if (power.IsOne) continue;
            for (int i = 1; i < halves && power != last; i++) power = power * power % number;
            if (power != last) return false;
        }
        return true;
    }

    static BigInteger Inverse(BigInteger number, BigInteger modulus)
    {
        var (left, right, factor, next) = (modulus, number, BigInteger.Zero, BigInteger.One);
        while (!right.IsZero)
        {
            var times = left / right;
            (left, right, factor, next) = (right, left - times * right, next, factor - times * next);
        }
        return factor.Sign < 0 ? factor + modulus : factor;
    }

    static BigInteger Read(byte[]? digits) => new(digits, isUnsigned: true, isBigEndian: true);

    static byte[] Written(BigInteger number)
    {
        byte[] digits = new byte[Size];
        number.TryWriteBytes(digits.AsSpan(Size - number.GetByteCount(isUnsigned: true)), out _, isUnsigned: true, isBigEndian: true);
        return digits;
    }
}
