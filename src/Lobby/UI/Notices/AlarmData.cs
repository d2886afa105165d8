using System.Text.Json.Serialization;

namespace Fablemarch.Lobby;

/// <summary>
/// Stores on this device what notifications have already announced to an account, so that each appears only once.
/// </summary>
public sealed class AlarmData
{
    public List<int> researchList { get; set; } = [];

    /// <summary>End of the day to which <see cref="missionList"/> belongs, in Unix seconds.</summary>
    public double RecodeMissionTime { get; set; }

    public List<int> missionList { get; set; } = [];

    public List<int> clickSchoolList { get; set; } = [];

    /// <summary>Number of unopened mails that the player knows of.</summary>
    public int letters { get; set; }

    /// <summary>Buttons of <see cref="MoreMenu"/> that have a badge of which the player knows.</summary>
    public List<string> menuBadges { get; set; } = [];

    /// <summary>Index of the most recently announced step of the player's sync rate (overall progress).</summary>
    [JsonPropertyName("bond")] public int sync { get; set; }

    /// <summary>Announced weekly rewards: the Sunday of each week, as yyMMdd.</summary>
    public List<int> weeklyRewardList { get; set; } = [];

    /// <summary>Announced monthly rewards: each month, as yyMM.</summary>
    public List<int> monthlyRewardList { get; set; } = [];

    /// <summary>
    /// Whether a battle has begun whose result isn't stored yet. If this is still so when the player signs in, the game
    /// was closed during the battle. It stays so until he has been told.
    /// </summary>
    public bool isFighting { get; set; }
}
