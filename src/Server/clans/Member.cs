using System.Text.Json.Serialization;

namespace Fablemarch.Server;

sealed class Member
{
    /// <summary>Account ID; below 0 for bots.</summary>
    public long Id { get; set; }

    public Grade Grade { get; set; } = Grade.Member;

    /// <summary>Number of attendances.</summary>
    public int Answers { get; set; }

    /// <summary>Total worth of the things donated to research.</summary>
    public int Gifts { get; set; }

    /// <summary>Battles of a bot that haven't led to a donation yet.</summary>
    public double Battles { get; set; }

    [JsonIgnore]
    public int Contribution => Answers * ClanAttendanceProgress.Contribution + Gifts;

    /// <summary>When the member joined or applied.</summary>
    public DateTime Since { get; set; }
}
