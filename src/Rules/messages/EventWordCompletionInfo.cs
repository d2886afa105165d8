using System.Text.Json.Serialization;

namespace Fablemarch.Rules;

/// <summary>
/// Letters that become words. Who has fought often enough in a kind of battle has a point for today, points buy parcels, and each parcel
/// brings a letter.
/// </summary>
public sealed record EventWordCompletionInfo
{
    /// <summary>Points to spend.</summary>
    [JsonPropertyName("t_p")] public int Points { get; set; }

    /// <summary>Parcels bought, and with them letters found.</summary>
    [JsonPropertyName("e_c")] public int Parcels { get; set; }

    /// <summary>Words already rewarded.</summary>
    [JsonPropertyName("w_c_l")] public List<int> Rewarded { get; set; } = [];

    [JsonPropertyName("d_w")] public int WorldToday { get; set; }

    [JsonPropertyName("d_l")] public int LeagueToday { get; set; }

    [JsonPropertyName("d_d")] public int DefenceToday { get; set; }

    [JsonPropertyName("d_s")] public int SummonToday { get; set; }

    /// <summary>So many battles a day are worth a point, in the order of <see cref="EventBattleNumbers"/>.</summary>
    public static IReadOnlyList<int> WORD_MISSION_COUNTS { get; } = [5, 5, 3, 3];

    /// <summary>By parcel.</summary>
    public static IReadOnlyList<int> WORD_EXCHANGE_NEED_POINTS { get; } = [1, 3, 1, 1];

    /// <summary>By word.</summary>
    public static IReadOnlyList<int> WORD_LETTER_COUNTS { get; } = [7, 7, 6];

    /// <summary>Whether a parcel or the present of a word can be taken.</summary>
    public bool HasRipe => Points >= WORD_EXCHANGE_NEED_POINTS.Min() || Enumerable.Range(0, WORD_LETTER_COUNTS.Count).Any(IsEnableWordReward);

    /// <summary>With so many letters a word is complete: those before it come first.</summary>
    public static int GetNeedExchangeCount(int word) => WORD_LETTER_COUNTS.Take(word + 1).Sum();

    public void Add(EventBattleKind battle)
    {
        int index = battle.InDay();
        if (index < 0) return;
        int count = index switch { 0 => ++WorldToday, 1 => ++LeagueToday, 2 => ++DefenceToday, _ => ++SummonToday };
        if (count == WORD_MISSION_COUNTS[index]) Points++;
    }

    public void BeginDay() => WorldToday = LeagueToday = DefenceToday = SummonToday = 0;

    /// <summary>Never more than count.</summary>
    public int GetMissionCount(int index) => Math.Min(Count(index), WORD_MISSION_COUNTS[index]);

    public int GetTodayPoint() => Enumerable.Range(0, WORD_MISSION_COUNTS.Count).Count(index => Count(index) >= WORD_MISSION_COUNTS[index]);

    public bool IsEnableExchange(int parcel) => Points >= WORD_EXCHANGE_NEED_POINTS[parcel];

    public void Exchange(int parcel) => (Points, Parcels) = (Points - WORD_EXCHANGE_NEED_POINTS[parcel], Parcels + 1);

    public bool IsEnableWordReward(int word) => !Rewarded.Contains(word) && Parcels >= GetNeedExchangeCount(word);

    int Count(int index) => index switch { 0 => WorldToday, 1 => LeagueToday, 2 => DefenceToday, _ => SummonToday };
}
