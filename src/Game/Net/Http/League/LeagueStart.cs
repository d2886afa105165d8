namespace Fablemarch.Game.Net.Http;

/// <summary>Request that starts a league battle. The reply contains the opponent's lineup.</summary>
public sealed class LeagueStart : DuelStart
{
    public int enemy_wp { get; set; }

    public int achievements { get; set; }

    /// <summary>Unit ids of the heroes who must rest and can't fight in the league now, separated by commas.</summary>
    public string r_h { get; set; } = "";

    /// <param name="auto">Number of battles that the player starts in a row. 0 for a battle that follows
    /// automatically.</param>
    public static void Request(int auto, Action<LeagueStart>? callback)
    {
        Ask(new { bin = Encipher(new BinParameters { auto = auto, machine_id = ServerIdentity.DeviceNumber }) },
            callback, RequestInterval);
    }

    public override void Succeed()
    {
        SetOpponent(LineupManager.ENEMY.LEAGUE);
        LineupManager.Instance.SetLeagueRest(r_h);
    }

    public sealed record BinParameters
    {
        public int auto { get; set; }

        public string machine_id { get; set; } = "";
    }
}
