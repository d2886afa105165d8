using System.Text.Json.Serialization;

namespace Fablemarch.Server;

sealed class Member
{
    /// <summary>The number of the account, below 0 for somebody invented.</summary>
    public long Id { get; set; }

    public Grade Grade { get; set; } = Grade.Member;

    /// <summary>How often he has answered the roll-call.</summary>
    public int Answers { get; set; }

    /// <summary>What he has brought for studies, by its worth.</summary>
    public int Gifts { get; set; }

    /// <summary>Somebody invented has fought so many without having brought anything for them.</summary>
    public double Battles { get; set; }

    [JsonIgnore]
    public int Contribution => Answers * ClanAttendanceProgress.Contribution + Gifts;

    /// <summary>When he came in, or knocked.</summary>
    public DateTime Since { get; set; }
}
