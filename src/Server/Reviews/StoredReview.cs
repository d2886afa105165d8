using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A review about a hero or a lineup.</summary>
/// <param name="Seq">Number of the review. Reviews of players have numbers above
/// <see cref="ReviewStore.LastBotReview"/>.</param>
/// <param name="Writer">Account ID of the writer; below 0 for a bot.</param>
/// <param name="Time">When it was published, in UTC.</param>
/// <param name="Heroes">The hero or the lineup of five, as strong as they were when the review was written.</param>
/// <param name="Formation">Formation of a lineup, see <see cref="FormationCode"/>.</param>
/// <param name="Chain">Hero IDs of the lineup's chain attack, separated by commas.</param>
/// <param name="Up">Votes by bots in favour. Those of players are counted by <see cref="ReviewStore.VotesOn"/>.</param>
/// <param name="Down">Votes by bots against.</param>
sealed record StoredReview(int Seq, long Writer, DateTime Time, string Text, HeroInfo[] Heroes, int Formation = 0,
    string Chain = "", int Up = 0, int Down = 0)
{
    /// <summary>Key under which all reviews about the same heroes are found, in any order.</summary>
    public string About => KeyOf(Heroes.Select(hero => hero.id));

    public bool IsLineup => Heroes.Length > 1;

    public static string KeyOf(IEnumerable<int> heroes) => string.Join(',', heroes.Order());
}
