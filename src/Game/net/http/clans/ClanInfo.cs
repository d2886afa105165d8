/*
 * Fetches the state of the player's clan and copies it into the shared ClanData. Request sends the
 * question; Succeed reads the answer from the properties and passes on grade, buffs, mission and
 * attendance, while Remind adds chat notices for what is still open. An answer without a clan and
 * the NoClan error clear the clan data in the same way.
 */
namespace Fablemarch.Game.Net.Http;

/// <summary>How one's own company stands today.</summary>
public sealed class ClanInfo : HttpHandler
{
    public ClanInfoData? my_clan { get; set; }

    public ClanUserName[] user_list { get; set; } = [];

    public static void Request(Action<ClanInfo>? callback) => Ask(new { }, callback);

    public override void Succeed()
    {
        var data = ClanData.Instance;
        // Null and an empty name both count as no clan, and nothing below is then applied.
        if (my_clan is not { name: not "" })
        {
            data.setClanData("", "", false);
            return;
        }
        // The player's own grade is looked up by nickname in the member list; it is 0 if he isn't
        // listed.
        data.SetClanGrade(user_list.FirstOrDefault(one => one.nickname == UserData.Instance.Nickname)?.clan_grade ?? 0);
        data.SetClanBuffs(my_clan.a_b_l, my_clan.p_b_l, my_clan.r_c_l);
        data.MissionId = my_clan.mission_id;
        if (!data.IsAddNotice) Remind(data, my_clan);
        data.SetClanButtonNew(my_clan.u_a_c);
    }

    /// <summary>Once after each coming in.</summary>
    static void Remind(ClanData data, ClanInfoData clan)
    {
        // Set even when nothing is due, so later answers add no notices as long as the flag stays.
        data.IsAddNotice = true;
        if (!clan.u_a_c) data.AddNoticeChat(Lang.MSG("CLAN_NOTICE_ATTENDANCE"));
        // A mission that GET doesn't find gives no notice, nor does a finished one: 3 of 5
        // reminds, 5 of 5 doesn't.
        if (ClanMissionScript.GET(clan.mission_id) is { } mission && clan.mission_count < mission.GetClanMissionCount())
            data.AddNoticeChat(Lang.FORMAT("CLAN_NOTICE_MISSION", mission.name));
    }

    public override void Failed()
    {
        // Other errors don't clear the clan here; Warn runs either way.
        if (E == ErrorCode.NoClan) ClanData.Instance.setClanData("", "", false);
        Warn();
    }

    public sealed class ClanInfoData
    {
        public long seq { get; set; }
        public string name { get; set; } = "";
        public string master_nickname { get; set; } = "";
        public int user_count { get; set; }
        public bool visible { get; set; }

        /// <summary>The player has answered today.</summary>
        public bool u_a_c { get; set; }

        /// <summary>The answers on the page.</summary>
        public int a_c { get; set; }

        /// <summary>The player has been paid for it.</summary>
        public bool a_c_r { get; set; }

        public int mission_id { get; set; }
        public int mission_count { get; set; }

        /// <summary>The same for the errand.</summary>
        public bool m_r { get; set; }

        public int[] p_b_l { get; set; } = [];
        public ClanActiveBuff[] a_b_l { get; set; } = [];

        /// <summary>All studies that were ever begun.</summary>
        public int[] r_c_l { get; set; } = [];
    }

    public sealed class ClanUserName
    {
        public string nickname { get; set; } = "";
        public int clan_grade { get; set; }
        public int clan_contribution { get; set; }

        /// <summary>The five that one may play against, and what each wears.</summary>
        public string l_friendly { get; set; } = "";

        public int[] s_friendly { get; set; } = [];
        public string l_formation { get; set; } = "";
        public string l_chain_attack { get; set; } = "";
    }
}
