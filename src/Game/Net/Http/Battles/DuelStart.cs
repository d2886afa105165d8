namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Base class of requests that start a battle against another player's lineup. The reply contains the opponent.
/// </summary>
public abstract class DuelStart : BattleStart
{
    public string enemy_nickname { get; set; } = "";

    public int enemy_exp { get; set; }

    public string enemy_formation { get; set; } = "";

    public string enemy_chain_attack { get; set; } = "";

    public HeroInfo[] enemy_hero_info { get; set; } = [];

    public string user_banner { get; set; } = "";

    public string enemy_banner { get; set; } = "";

    protected override string[] Needed => ["seed", "enemy_nickname", "enemy_hero_info", "enemy_formation"];

    protected void SetOpponent(LineupManager.ENEMY opponent) =>
        LineupManager.Instance.SetEnemyLineup(opponent, enemy_nickname, enemy_hero_info,
            ServerNumbers.Numbers(enemy_formation, LineupManager.MEMBEM_MAX), enemy_chain_attack);
}
