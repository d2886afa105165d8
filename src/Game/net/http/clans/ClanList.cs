namespace Fablemarch.Game.Net.Http;

public sealed class ClanList : HttpHandler
{
    /// <summary>The one to which the player belongs, or at whose door he waits.</summary>
    public ClanData? my_clan { get; set; }

    public ClanData[] list { get; set; } = [];

    /// <param name="num">The last one that is shown; 0 for the beginning.</param>
    public static void Request(long num, Action<ClanList>? callback) => Ask(new { num }, callback);

    public override void Succeed() => Game.ClanData.Instance.setClanData(my_clan?.name ?? "", my_clan?.master_nickname ?? "", my_clan?.wait == true);

    public sealed class ClanData
    {
        public long seq { get; set; }
        public string name { get; set; } = "";
        public string master_nickname { get; set; } = "";

        /// <summary>Its greeting.</summary>
        public string msg { get; set; } = "";

        public int user_count { get; set; }

        /// <summary>Whoever comes is taken in at once.</summary>
        public bool visible { get; set; }

        public bool wait { get; set; }

        public int[] p_b_l { get; set; } = [];
        public ClanActiveBuff[] a_b_l { get; set; } = [];
    }
}
