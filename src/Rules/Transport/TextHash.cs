using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Rules;

/// <summary>Hashes secrets such as passwords, so that they can be compared without being stored.</summary>
public static class TextHash
{
    public static string Compute(string text) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
