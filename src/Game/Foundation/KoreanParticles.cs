using System.Text.RegularExpressions;

namespace Fablemarch.Game;

/// <summary>
/// Inserts the correct Korean particles into texts. They depend on the last sound of the word before them:
/// <c>{0}&lt;t3&gt;</c> becomes 활을 or 무기를.
/// </summary>
public static partial class KoreanParticles
{
    const string DigitsInL = "178"; // 일, 칠 and 팔 end in ㄹ.

    const int DirectionParticle = 5; // Number of the particle 으로 (towards) in placeholders: <t5>.
    const int FinalL = 8; // Index of the final consonant ㄹ in the Unicode order of Hangul syllables.

    /// <summary>
    /// Pattern for the placeholder of a particle, with the last letter of the word before it and the quotes or colour
    /// tags between them.
    /// </summary>
    [GeneratedRegex(@"(?:(?<last>[\p{L}\p{N}])(?<close>(?:</?color[^>]*>|[^\p{L}\p{N}<>])*))?<t(?<kind>[1-5])>")]
    private static partial Regex Place();

    public static string InsertParticles(string text) =>
        !text.Contains("<t", StringComparison.Ordinal) ? text : Place().Replace(text, found =>
        {
            string last = found.Groups["last"].Value, kind = found.Groups["kind"].Value;
            bool isFinal = last != "" && IsFinal(last[0], kind[0] - '0');
            return $"{last}{found.Groups["close"].Value}{Lang.MSG($"TAG{kind}_{(isFinal ? 1 : 2)}")}";
        });

    /// <summary>
    /// Whether the form of the particle after a consonant must be used. An exception: 으로 becomes 로 after ㄹ, as in 서울로.
    /// </summary>
    static bool IsFinal(char last, int kind)
    {
        if (!Lang.Instance.IsBadChim(last)) return false;
        bool endsInL = char.IsAsciiDigit(last) ? DigitsInL.Contains(last) : (last - '가') % 28 == FinalL;
        return kind != DirectionParticle || !endsInL;
    }
}
