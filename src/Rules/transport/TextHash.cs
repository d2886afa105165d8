using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Rules;

/// <summary>By which a text is known again, and nobody can tell what it says.</summary>
public static class TextHash
{
    public static string Of(string text) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
