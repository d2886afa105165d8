using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What somebody has written into the book.</summary>
/// <param name="Seq">Those of players begin above <see cref="ReviewStore.Before"/>.</param>
/// <param name="Writer">The number of his account; below 0 for an invented player.</param>
/// <param name="Time">In universal time.</param>
/// <param name="Heroes">Whom it is about, as the writer had them when he wrote: one or five.</param>
/// <param name="Formation">Of five, see <see cref="FormationCode"/>.</param>
/// <param name="Chain">Which of the five tell their ending.</param>
/// <param name="Up">The votes of invented players; those of the others are counted in the store.</param>
/// <param name="Down"><inheritdoc cref="StoredReview" path="/param[@name='Up']"/></param>
sealed record StoredReview(int Seq, long Writer, DateTime Time, string Text, HeroInfo[] Heroes, int Formation = 0, string Chain = "", int Up = 0, int Down = 0)
{
    /// <summary>By what others find it: the same five in any order are the same.</summary>
    public string About => KeyOf(Heroes.Select(hero => hero.id));

    public bool IsLineup => Heroes.Length > 1;

    public static string KeyOf(IEnumerable<int> heroes) => string.Join(',', heroes.Order());
}
