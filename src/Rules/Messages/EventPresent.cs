using System.Text.Json.Serialization;

namespace Fablemarch.Rules;

/// <summary>Player's progress in an event that gives a present after five battles in one mode.</summary>
public record EventPresent
{
    public const int PLAYS = 5; // Number of battles for the present.

    /// <summary>Battle mode that counts, as a number of <see cref="EventBattleKind"/>; 0 for none.</summary>
    [JsonPropertyName("l")] public int Kind { get; set; }

    [JsonPropertyName("l_p")] public int Played { get; set; }

    /// <summary>Whether the player has received the present.</summary>
    [JsonPropertyName("l_b")] public bool IsTaken { get; set; }

    /// <summary>Counts a battle, if the event is about battles of its kind.</summary>
    /// <param name="rounds">Rounds that the player won today. For defences this is the progress.</param>
    public void Add(EventBattleKind battle, int rounds)
    {
        if (Kind != 0 && (int)battle == Kind)
            Played = Math.Min(battle == EventBattleKind.Defence ? rounds : Played + 1, PLAYS);
    }

    /// <summary>Whether battles in this mode count and the present is still available.</summary>
    public bool IsFor(EventBattleKind battle) => !IsTaken && Kind != 0 && (int)battle == Kind;

    public bool IsReady() => !IsTaken && Played >= PLAYS;
}
