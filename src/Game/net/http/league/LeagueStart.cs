namespace Fablemarch.Game.Net.Http;

/// <summary>Finds an opponent, with the five whom he has set out.</summary>
public sealed class LeagueStart : HttpHandler
{
    /// <summary>In seconds: a second tap starts no second match.</summary>
    const float Interval = 5;

    public string seed { get; set; } = "";

    public string enemy_nickname { get; set; } = "";

    public int enemy_exp { get; set; }

    public string enemy_formation { get; set; } = "";

    public string enemy_chain_attack { get; set; } = "";

    public int enemy_wp { get; set; }

    public HeroInfo[] enemy_hero_info { get; set; } = [];

    public int achievements { get; set; }

    /// <summary>Who rests, as five ids with ',' between them.</summary>
    public string r_h { get; set; } = "";

    public string user_banner { get; set; } = "";

    public string enemy_banner { get; set; } = "";

    public override bool MayGetLost => true;

    protected override string[] Needed => ["seed", "enemy_nickname", "enemy_hero_info", "enemy_formation"];

    /// <param name="auto">How many matches the player begins; 0 for one that follows by itself.</param>
    public static void Request(int auto, Action<LeagueStart>? callback) => Ask(new { bin = Encipher(new BinParameters { auto = auto, machine_id = Loop.Current.Device.Id }) }, callback, Interval);

    public override void Succeed()
    {
        LineupManager.Instance.SetEnemyLineup(LineupManager.ENEMY.LEAGUE, enemy_nickname, enemy_hero_info, ServerText.Numbers(enemy_formation, LineupManager.MEMBEM_MAX), enemy_chain_attack);
        LineupManager.Instance.SetLeagueRest(r_h);
    }

    public sealed record BinParameters
    {
        public int auto { get; set; }

        public string machine_id { get; set; } = "";
    }
}
