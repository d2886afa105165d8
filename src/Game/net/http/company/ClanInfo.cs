/*
 * Fetches the player's company and carries the answer into the shared ClanData. Succeed and Failed
 * can both blank the names held there, while the grade and the button are set only from an answer
 * that names a company.
 */
namespace Fablemarch.Game.Net.Http;

/// <summary>How one's own company stands today.</summary>
public sealed class ClanInfo : HttpHandler
{
    const string NoCompany = "40";

    public ClanInfoData? my_clan { get; set; }

    public ClanUserName[] user_list { get; set; } = [];

    public static void Request(Action<ClanInfo>? callback) => Ask(new { }, callback);

    public override void Succeed()
    {
        var data = ClanData.Instance;
        // No company and one with an empty name are treated alike; the return leaves the grade and
        // the button as they were.
        if (my_clan is not { name: not "" })
        {
            data.setClanData("", "", false);
            return;
        }
        // The player's grade comes from his own row in the list, found by nickname; without such a
        // row it is 0.
        data.SetClanGrade(user_list.FirstOrDefault(one => one.nickname == UserData.Instance.Nickname)?.clan_grade ?? 0);
        data.SetClanButtonNew(my_clan.u_a_c);
    }

    public override void Failed()
    {
        // This code blanks the names as Succeed does, and the warning still follows.
        if (E == NoCompany) ClanData.Instance.setClanData("", "", false);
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
    }

    public sealed class ClanUserName
    {
        public string nickname { get; set; } = "";
        public int clan_grade { get; set; }
        public int clan_contribution { get; set; }
    }
}
