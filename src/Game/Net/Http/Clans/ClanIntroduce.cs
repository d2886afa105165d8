/*
 * Looks up a clan by name and holds its details, members and applicants as the reply delivers
 * them. When the clan is the one named in ClanData, Succeed searches the member list for the
 * player's nickname and derives the player's grade, buffs and membership from whether it is found.
 * ClanData is brought up to date first and passes the reply on last.
 */
namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request for the members of any clan. For the player's own clan, the reply also updates whether he still belongs to
/// it.
/// </summary>
public sealed class ClanIntroduce : BackgroundRequest
{
    /// <summary>
    /// Inside this class, ClanInfo means the nested class below, not the request of the same name.
    /// </summary>
    public ClanInfo clan { get; set; } = new();

    public MemberData[] user_list { get; set; } = [];

    /// <summary>Players who have applied for membership and wait for approval.</summary>
    public MemberData[] wait_user_list { get; set; } = [];

    public static void Request(string name, Action<ClanIntroduce>? callback) => Ask(new { name }, callback);

    public override void Succeed()
    {
        var data = ClanData.Instance;
        // The reply for a different clan ends here, so it changes nothing in ClanData and isn't
        // passed to TellMembers.
        if (data.clan_name != clan.name) return;
        var me = user_list.FirstOrDefault(member => member.nickname == UserData.Instance.Nickname);
        // Only members pay the lower prices that the clan's research brings, not applicants.
        if (me != null) data.SetClanBuffs(clan.a_b_l, clan.p_b_l, null);
        // A player who isn't in the member list, such as an applicant, gets grade 0.
        data.SetClanGrade(me?.clan_grade ?? 0);
        // Only staff get the real count: with three applicants, it is 3 for them and 0 for others.
        data.SetClanJoinWaitCount(data.IsClanStaff ? wait_user_list.Length : 0);
        // The state changes only when it contradicts the list: a waiting player who is now listed
        // becomes a member, and a member who is no longer listed loses the clan. An applicant who
        // still waits isn't listed either, but stays in JoinWait.
        if (me != null && data.state == ClanData.State.JoinWait)
            data.setClanData(clan.name, clan.master_nickname, false);
        else if (me == null && data.state == ClanData.State.Join) data.setClanData("", "", false);
        // Comes last, so that whoever reacts to it finds the new grade and membership in ClanData.
        data.TellMembers(this);
    }

    public sealed class ClanInfo
    {
        public long seq { get; set; }
        public string name { get; set; } = "";
        public string master_nickname { get; set; } = "";
        public int user_count { get; set; }
        public bool visible { get; set; }
        public int[] p_b_l { get; set; } = [];
        public ClanActiveBuff[] a_b_l { get; set; } = [];
    }

    public sealed class MemberData
    {
        public string nickname { get; set; } = "";
        public int exp { get; set; }
        public string join_date { get; set; } = "";
        public string last_login { get; set; } = "";
        public int clan_grade { get; set; }
        public int clan_contribution { get; set; }
        public LineupData l_world { get; set; } = new();
        public LineupData l_league { get; set; } = new();
        public LineupData l_defence { get; set; } = new();
        public LineupData l_summon { get; set; } = new();
        public LineupData l_conquest { get; set; } = new();
        public LineupData l_competition { get; set; } = new();
        public int[] s_world { get; set; } = [];
        public int[] s_league { get; set; } = [];
        public int[] s_defence { get; set; } = [];
        public int[] s_summon { get; set; } = [];
        public int[] s_conquest { get; set; } = [];
        public int[] s_competition { get; set; } = [];

        /// <summary>Hero whom the member has chosen to represent him.</summary>
        public HeroInfo hero_info { get; set; } = new();
    }

    public sealed class LineupData
    {
        public string line_up { get; set; } = "";
        public string chain_attack { get; set; } = "";
        public string formation { get; set; } = "";
    }

    public sealed class HeroInfo
    {
        public int id { get; set; }
        public int rank { get; set; }
        public int tech { get; set; }
    }
}
