namespace Fablemarch.Game.Net.Http;

/// <summary>Finds an opponent, with the five whom he has set out.</summary>
public sealed class LeagueStart : DuelStart
{
    public int enemy_wp { get; set; }

    public int achievements { get; set; }

    /// <summary>Who rests, as five ids with ',' between them.</summary>
    public string r_h { get; set; } = "";

    /// <param name="auto">How many matches the player begins; 0 for one that follows by itself.</param>
    public static void Request(int auto, Action<LeagueStart>? callback) =>
        Ask(new { bin = Encipher(new BinParameters { auto = auto, machine_id = Loop.Current.Device.Id }) }, callback, Interval);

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
