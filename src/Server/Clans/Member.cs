using System.Text.Json.Serialization;

namespace Fablemarch.Server;

sealed class Member
{
    /// <summary>Account ID; below 0 for bots.</summary>
    public long Id { get; set; }

    public Grade Grade { get; set; } = Grade.Member;

    /// <summary>Number of the member's daily check-ins.</summary>
    public int Answers { get; set; }

    /// <summary>Total worth of the items that the member has donated to research.</summary>
    public int Gifts { get; set; }

    /// <summary>Number of a bot's battles since its last donation.</summary>
    public double Battles { get; set; }

    [JsonIgnore]
    public int Contribution => Answers * ClanAttendanceProgress.Contribution + Gifts;

    /// <summary>When the member joined or applied.</summary>
    public DateTime Since { get; set; }

    /// <summary>Returns how many battles a bot fights as a member between two times. 0 for players.</summary>
    public double CountBattles(GameContent content, DateTime from, DateTime to)
    {
        if (Since >= to || content.Bots.FindById(Id) is not { } bot) return 0;
        var begin = Since > from ? Since : from;
        return bot.plays_a_day * (to - begin).TotalDays;
    }
}
