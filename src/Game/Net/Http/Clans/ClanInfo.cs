namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the state and the members of the player's clan.</summary>
public sealed class ClanInfo : BackgroundRequest
{
    public ClanInfoData? my_clan { get; set; }

    public ClanUserName[] user_list { get; set; } = [];

    public static void Request(Action<ClanInfo>? callback) => Ask(new { }, callback);

    public override void Succeed()
    {
        var data = ClanData.Instance;
        if (my_clan is not { name: not "" })
        {
            data.setClanData("", "", false);
            return;
        }
        data.SetClanGrade(
            user_list.FirstOrDefault(member => member.nickname == UserData.Instance.Nickname)?.clan_grade ?? 0);
        data.SetClanBuffs(my_clan.a_b_l, my_clan.p_b_l, my_clan.r_c_l);
        data.MissionId = my_clan.mission_id;
        data.SetClanJoinWaitCount(my_clan.c_w ?? data.joinWaitCount);
        if (!data.IsAddNotice) Remind(data, my_clan);
        data.SetClanButtonNew(my_clan.u_a_c);
    }

    /// <summary>
    /// Adds reminders about attendance and the clan's mission to the clan chat, once after each sign-in.
    /// </summary>
    static void Remind(ClanData data, ClanInfoData clan)
    {
        data.IsAddNotice = true;
        if (!clan.u_a_c) ClanData.AddNoticeChat(Lang.MSG("CLAN_NOTICE_ATTENDANCE"));
        if (ClanMissionScript.GET(clan.mission_id) is { } mission && clan.mission_count < mission.GetClanMissionCount())
            ClanData.AddNoticeChat(Lang.Format("CLAN_NOTICE_MISSION", mission.name));
    }

    public override void Failed()
    {
        string formerClan = E == ErrorCode.NoClan ? ClanData.Instance.GetJoinedClanName() : "";
        if (E == ErrorCode.NoClan) ClanData.Instance.setClanData("", "", false);
        // With a former clan, the player was expelled, or the clan was dissolved.
        if (formerClan == "") Warn();
        else
            IBattleState.Current.RunInLobby(() =>
                PopupMessage.MSG_WARNING(null, Lang.Format("CLAN_NO_LONGER", Lang.Escape(formerClan)), true, null));
    }

    public sealed class ClanInfoData
    {
        public long seq { get; set; }
        public string name { get; set; } = "";
        public string master_nickname { get; set; } = "";
        public int user_count { get; set; }
        public bool visible { get; set; }

        /// <summary>Whether the player has recorded his attendance today.</summary>
        public bool u_a_c { get; set; }

        /// <summary>Number of attendances of all members that count towards the next reward.</summary>
        public int a_c { get; set; }

        /// <summary>Number of applicants whom the player can accept; null if the server doesn't send it.</summary>
        public int? c_w { get; set; }

        /// <summary>Whether the player has collected the reward for the current attendances.</summary>
        public bool a_c_r { get; set; }

        public int mission_id { get; set; }
        public int mission_count { get; set; }

        /// <summary>Whether the player has collected the reward for the clan's current mission.</summary>
        public bool m_r { get; set; }

        public int[] p_b_l { get; set; } = [];
        public ClanActiveBuff[] a_b_l { get; set; } = [];

        /// <summary>Ids of all clan researches that were ever started.</summary>
        public int[] r_c_l { get; set; } = [];
    }

    public sealed class ClanUserName
    {
        public string nickname { get; set; } = "";
        public int clan_grade { get; set; }
        public int clan_contribution { get; set; }

        /// <summary>Unit ids of the heroes in the member's lineup for friendly matches, separated by commas.</summary>
        public string l_friendly { get; set; } = "";

        /// <summary>
        /// Skin ids of the heroes in the member's lineup for friendly matches, in the order of the lineup.
        /// </summary>
        public int[] s_friendly { get; set; } = [];
        public string l_formation { get; set; } = "";
        public string l_chain_attack { get; set; } = "";
    }
}
