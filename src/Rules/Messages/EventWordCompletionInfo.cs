using System.Text.Json.Serialization;

namespace Fablemarch.Rules;

/// <summary>
/// Player's progress in the word event: enough battles in a day give a point, points buy rewards, and each reward also
/// gives the next letter of a word.
/// </summary>
public sealed record EventWordCompletionInfo
{
    /// <summary>Points that the player can spend.</summary>
    [JsonPropertyName("t_p")] public int Points { get; set; }

    /// <summary>Number of rewards bought, which is also the number of letters found.</summary>
    [JsonPropertyName("e_c")] public int Parcels { get; set; }

    /// <summary>Indexes of the words for which the player has already received the reward.</summary>
    [JsonPropertyName("w_c_l")] public List<int> Rewarded { get; set; } = [];

    [JsonPropertyName("d_w")] public int WorldToday { get; set; }

    [JsonPropertyName("d_l")] public int LeagueToday { get; set; }

    [JsonPropertyName("d_d")] public int DefenceToday { get; set; }

    [JsonPropertyName("d_s")] public int SummonToday { get; set; }

    /// <summary>
    /// Number of battles in a day that gives a point, for each battle mode by its index in the daily counts.
    /// </summary>
    public static IReadOnlyList<int> WORD_MISSION_COUNTS { get; } = [5, 5, 3, 3];

    /// <summary>Price of each reward in points.</summary>
    public static IReadOnlyList<int> WORD_EXCHANGE_NEED_POINTS { get; } = [1, 3, 1, 1];

    /// <summary>Number of letters of each word.</summary>
    public static IReadOnlyList<int> WORD_LETTER_COUNTS { get; } = [7, 7, 6];

    /// <summary>Whether the player can buy a reward, or collect the reward for a completed word.</summary>
    public bool HasRipe =>
        Points >= WORD_EXCHANGE_NEED_POINTS.Min()
        || Enumerable.Range(0, WORD_LETTER_COUNTS.Count).Any(IsEnableWordReward);

    /// <summary>
    /// Number of letters that the player needs to complete a word, counted from the first letter of the first word.
    /// </summary>
    public static int GetNeedExchangeCount(int word) => WORD_LETTER_COUNTS.Take(word + 1).Sum();

    public void Add(EventBattleKind battle)
    {
        int index = battle.InDay();
        if (index < 0) return;
        int count = index switch { 0 => ++WorldToday, 1 => ++LeagueToday, 2 => ++DefenceToday, _ => ++SummonToday };
        if (count == WORD_MISSION_COUNTS[index]) Points++;
    }

    public void BeginDay() => WorldToday = LeagueToday = DefenceToday = SummonToday = 0;

    /// <summary>Number of today's battles in a mode, at most the number that gives a point.</summary>
    public int GetMissionCount(int index) => Math.Min(Count(index), WORD_MISSION_COUNTS[index]);

    public int GetTodayPoint() =>
        Enumerable.Range(0, WORD_MISSION_COUNTS.Count).Count(index => Count(index) >= WORD_MISSION_COUNTS[index]);

    public bool IsEnableExchange(int parcel) => Points >= WORD_EXCHANGE_NEED_POINTS[parcel];

    public void Exchange(int parcel) => (Points, Parcels) = (Points - WORD_EXCHANGE_NEED_POINTS[parcel], Parcels + 1);

    public bool IsEnableWordReward(int word) => !Rewarded.Contains(word) && Parcels >= GetNeedExchangeCount(word);

    int Count(int index) => index switch { 0 => WorldToday, 1 => LeagueToday, 2 => DefenceToday, _ => SummonToday };
}
