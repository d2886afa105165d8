/*
 * Keeps a player's battle counters as plain values that other code reads and raises; the record
 * itself does no counting and checks no ranges. Totals and daily counts sit side by side, and
 * BeginDay separates them: it overwrites the day's values from another RecordInfo and leaves the
 * totals as they are. RankOf and SetRankOf let callers reach the separate rank properties of the
 * super monsters by monster id. The JSON names are independent of the property names, so a
 * property can be renamed freely, but with a changed JSON name the serializer no longer finds the
 * stored value and by default leaves the property at its initial value.
 */
using System.Text.Json.Serialization;

namespace Fablemarch.Rules;

/// <summary>Player's battle counts, in total and for today. The short JSON names are sent and stored.</summary>
public sealed record RecordInfo
{
    /// <summary>
    /// BeginDay touches none of the values whose JSON name starts with "t_", so they carry over
    /// from day to day.
    /// </summary>
    [JsonPropertyName("t_w")] public int TotalWorld { get; set; }
    [JsonPropertyName("t_w_w")] public int TotalWorldWin { get; set; }
    [JsonPropertyName("t_w_k")] public int TotalWorldKill { get; set; }
    [JsonPropertyName("t_w_d")] public int TotalWorldDeath { get; set; }
    [JsonPropertyName("t_w_c")] public int TotalWorldChallenge { get; set; }
    [JsonPropertyName("t_w_c_w")] public int TotalWorldChallengeWin { get; set; }
    [JsonPropertyName("t_w_c_k")] public int TotalWorldChallengeKill { get; set; }
    [JsonPropertyName("t_w_c_d")] public int TotalWorldChallengeDeath { get; set; }
    [JsonPropertyName("t_l")] public int TotalLeague { get; set; }
    [JsonPropertyName("t_l_w")] public int TotalLeagueWin { get; set; }
    [JsonPropertyName("t_l_k")] public int TotalLeagueKill { get; set; }
    [JsonPropertyName("t_l_d")] public int TotalLeagueDeath { get; set; }
    [JsonPropertyName("t_l_r")] public int TotalLeagueRank { get; set; }
    [JsonPropertyName("t_d")] public int TotalDefence { get; set; }
    [JsonPropertyName("t_d_r")] public int TotalDefenceRound { get; set; }
    [JsonPropertyName("t_d_k")] public int TotalDefenceKill { get; set; }
    [JsonPropertyName("t_d_d")] public int TotalDefenceDeath { get; set; }
    [JsonPropertyName("t_s")] public int TotalSummon { get; set; }
    [JsonPropertyName("t_s_w")] public int TotalSummonWin { get; set; }
    [JsonPropertyName("t_s_k")] public int TotalSummonKill { get; set; }
    [JsonPropertyName("t_s_d")] public int TotalSummonDeath { get; set; }
    [JsonPropertyName("t_q")] public int TotalConquest { get; set; }
    [JsonPropertyName("t_q_w")] public int TotalConquestWin { get; set; }
    [JsonPropertyName("t_q_k")] public int TotalConquestKill { get; set; }
    [JsonPropertyName("t_q_d")] public int TotalConquestDeath { get; set; }

    /// <summary>Number of conquest classes that the player has finished. The next class is open.</summary>
    [JsonPropertyName("t_q_r")] public int TotalConquestRank { get; set; }

    [JsonPropertyName("t_q_m")] public int TotalConquestMission { get; set; }
    [JsonPropertyName("t_q_h")] public int TotalConquestHidden { get; set; }
    [JsonPropertyName("t_p")] public int TotalCompetition { get; set; }
    [JsonPropertyName("t_p_w")] public int TotalCompetitionWin { get; set; }
    [JsonPropertyName("t_p_k")] public int TotalCompetitionKill { get; set; }
    [JsonPropertyName("t_p_d")] public int TotalCompetitionDeath { get; set; }

    /// <summary>
    /// The prefix "d_" doesn't prove that a value is daily: "d_f_e" and "d_f_l" below stay when the
    /// day changes, while "s_d_u" and "s_try" are replaced. The list in BeginDay decides.
    /// </summary>
    [JsonPropertyName("d_w")] public int DailyWorld { get; set; }
    [JsonPropertyName("d_w_w")] public int DailyWorldWin { get; set; }
    [JsonPropertyName("d_l")] public int DailyLeague { get; set; }
    [JsonPropertyName("d_l_w")] public int DailyLeagueWin { get; set; }
    [JsonPropertyName("d_d")] public int DailyDefence { get; set; }
    [JsonPropertyName("d_s")] public int DailySummon { get; set; }
    [JsonPropertyName("d_s_w")] public int DailySummonWin { get; set; }

    /// <summary>
    /// Number of defences that were started today. <see cref="DailyDefence"/> counts the rounds that were won.
    /// </summary>
    [JsonPropertyName("d_d_p")] public int DailyDefencePlay { get; set; }
    [JsonPropertyName("d_d_p_c")] public int DailyDefencePlayCharge { get; set; }
    [JsonPropertyName("d_d_u")] public bool DefenceSuperUP { get; set; }
    [JsonPropertyName("d_s_p_c")] public int DailySummonPlayCharge { get; set; }
    [JsonPropertyName("s_d_u")] public bool SummonSuperUP { get; set; }

    // The current super monster.
    [JsonPropertyName("s_id")] public int SummonID { get; set; }
    /// <summary>
    /// Unlike the id, rank and HP of the current monster, which continue into the next day, this
    /// value is replaced by BeginDay.
    /// </summary>
    [JsonPropertyName("s_try")] public int SummonTry { get; set; }
    [JsonPropertyName("s_rank")] public int SummonRank { get; set; }
    /// <summary>
    /// Held as text, unlike the other values here, so code that calculates with it must parse it
    /// first.
    /// </summary>
    [JsonPropertyName("s_hp")] public string SummonHP { get; set; } = "";

    [JsonPropertyName("s_f_e")] public int FellowshipSummonExp { get; set; }
    [JsonPropertyName("s_f_l")] public int FellowshipSummonLv { get; set; }
    [JsonPropertyName("d_f_e")] public int FellowshipDefenceExp { get; set; }
    [JsonPropertyName("d_f_l")] public int FellowshipDefenceLv { get; set; }
    /// <summary>
    /// Conquest and competition share this one pair of values, whereas their totals are separate
    /// under "t_q" and "t_p".
    /// </summary>
    [JsonPropertyName("q_p_f_e")] public int FellowshipConquestCompetitionExp { get; set; }
    [JsonPropertyName("q_p_f_l")] public int FellowshipConquestCompetitionLv { get; set; }

    /// <summary>
    /// Each super monster has its own property with its id in the JSON name. A further monster
    /// needs a property here and a case in both RankOf and SetRankOf.
    /// </summary>
    [JsonPropertyName("t_s_r_9400")] public int SummonRank9400 { get; set; }
    [JsonPropertyName("t_s_r_9410")] public int SummonRank9410 { get; set; }
    [JsonPropertyName("t_s_r_9420")] public int SummonRank9420 { get; set; }
    [JsonPropertyName("t_s_r_9430")] public int SummonRank9430 { get; set; }
    [JsonPropertyName("t_s_r_9440")] public int SummonRank9440 { get; set; }

    /// <summary>
    /// Number of additional tries that the player bought today for defence, summon and tombstone battles.
    /// </summary>
    [JsonPropertyName("a_c_c")] public int ExtraTries { get; set; }

    /// <summary>Replaces all numbers that count for one day.</summary>
    /// <param name="day">The values with which the new day starts.</param>
    public void BeginDay(RecordInfo day)
    {
        // Copies the values instead of setting them to 0, so a day can start with other numbers; a
        // newly created RecordInfo as argument gives 0 and false throughout. A new daily property
        // must be added to this list, or yesterday's value remains.
        DailyWorld = day.DailyWorld;
        DailyWorldWin = day.DailyWorldWin;
        DailyLeague = day.DailyLeague;
        DailyLeagueWin = day.DailyLeagueWin;
        DailySummon = day.DailySummon;
        DailySummonWin = day.DailySummonWin;
        SummonTry = day.SummonTry;
        DailySummonPlayCharge = day.DailySummonPlayCharge;
        DailyDefence = day.DailyDefence;
        DailyDefencePlay = day.DailyDefencePlay;
        DailyDefencePlayCharge = day.DailyDefencePlayCharge;
        DefenceSuperUP = day.DefenceSuperUP;
        SummonSuperUP = day.SummonSuperUP;
    }

    /// <summary>Highest rank at which the player has defeated a super monster; 0 for none.</summary>
    public int RankOf(int superMonster) =>
        superMonster switch
        {
            9400 => SummonRank9400,
            9410 => SummonRank9410,
            9420 => SummonRank9420,
            9430 => SummonRank9430,
            9440 => SummonRank9440,
            _ => 0,
        };

    /// <summary>
    /// Overwrites the rank without comparing. To keep the highest one, the caller must check RankOf
    /// first: after rank 5, SetRankOf(9410, 3) leaves 3.
    /// </summary>
    public void SetRankOf(int superMonster, int rank)
    {
        // An id without a case, such as 9450, changes nothing and raises no error, and RankOf then
        // still returns 0 for it.
        switch (superMonster)
        {
            case 9400: SummonRank9400 = rank; break;
            case 9410: SummonRank9410 = rank; break;
            case 9420: SummonRank9420 = rank; break;
            case 9430: SummonRank9430 = rank; break;
            case 9440: SummonRank9440 = rank; break;
        }
    }
}
