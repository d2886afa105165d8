namespace Fablemarch.Game.Net.Http;

public sealed class ClanList : BackgroundRequest
{
    /// <summary>The clan that the player belongs to or has applied to.</summary>
    public ClanData? my_clan { get; set; }

    public ClanData[] list { get; set; } = [];

    /// <param name="num">Number of the last clan in the list so far, or 0 for the first page.</param>
    public static void Request(long num, Action<ClanList>? callback) => Ask(new { num }, callback);

    public override void Succeed() =>
        Game.ClanData.Instance.setClanData(my_clan?.name ?? "", my_clan?.master_nickname ?? "", my_clan?.wait == true);

    public sealed class ClanData
    {
        public long seq { get; set; }
        public string name { get; set; } = "";
        public string master_nickname { get; set; } = "";

        /// <summary>The clan's greeting.</summary>
        public string msg { get; set; } = "";

        public int user_count { get; set; }

        /// <summary>Whether the clan is open, so that new members don't need approval.</summary>
        public bool visible { get; set; }

        public bool wait { get; set; }

        public int[] p_b_l { get; set; } = [];
        public ClanActiveBuff[] a_b_l { get; set; } = [];
    }
}
