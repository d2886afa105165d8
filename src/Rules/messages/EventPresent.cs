using System.Text.Json.Serialization;

namespace Fablemarch.Rules;

/// <summary>Five battles of one kind, and then a present.</summary>
public record EventPresent
{
    public const int PLAYS = 5;

    /// <summary>The kind that counts: an <see cref="EventBattleKind"/>.</summary>
    [JsonPropertyName("l")] public int Kind { get; set; }

    [JsonPropertyName("l_p")] public int Played { get; set; }

    /// <summary>It has been taken.</summary>
    [JsonPropertyName("l_b")] public bool IsTaken { get; set; }

    /// <param name="rounds">Held on the bridge today: there they are the count.</param>
    public void Add(EventBattleKind battle, int rounds)
    {
        if (Kind != 0 && (int)battle == Kind) Played = Math.Min(battle == EventBattleKind.Defence ? rounds : Played + 1, PLAYS);
    }

    /// <summary>These battles count, and there is still something to get.</summary>
    public bool IsFor(EventBattleKind battle) => !IsTaken && Kind != 0 && (int)battle == Kind;

    public bool IsReady() => !IsTaken && Played >= PLAYS;
}
