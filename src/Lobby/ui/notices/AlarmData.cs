using System.Text.Json.Serialization;

namespace Fablemarch.Lobby;

/// <summary>What was announced to an account already; kept on this device.</summary>
public sealed class AlarmData
{
    public List<int> researchList { get; set; } = [];

    /// <summary>The end of the day, in Unix seconds, for which the missions below hold.</summary>
    public double RecodeMissionTime { get; set; }

    public List<int> missionList { get; set; } = [];

    public List<int> clickSchoolList { get; set; } = [];

    /// <summary>How many unopened letters the player knows of.</summary>
    public int letters { get; set; }

    /// <summary>The step of the bond that the player knows of.</summary>
    [JsonPropertyName("bond")] public int sync { get; set; }

    /// <summary>The Sunday of each week, as yyMMdd.</summary>
    public List<int> weeklyRewardList { get; set; } = [];

    /// <summary>Each month, as yyMM.</summary>
    public List<int> monthlyRewardList { get; set; } = [];
}
