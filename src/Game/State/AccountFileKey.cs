using System.Globalization;

namespace Fablemarch.Game;

/// <summary>
/// Calculates a short key for an account on a server, which is part of its file names. The algorithm must never change,
/// or files would no longer be found.
/// </summary>
static class AccountFileKey
{
    public static string Of(string server, string nickname) =>
        (Hash(server) ^ Hash(nickname)).ToString(CultureInfo.InvariantCulture);

    static int Hash(string text)
    {
        uint even = 5381, odd = 5381;
        for (int i = 0; i < text.Length && text[i] != 0; i++)
            if (i % 2 == 0) even = even * 33 ^ text[i];
            else odd = odd * 33 ^ text[i];
        return (int)(even + odd * 1566083941);
    }
}
