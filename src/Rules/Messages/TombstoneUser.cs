namespace Fablemarch.Rules;

/// <summary>Opponent in a tombstone battle: another player's lineup, placed in a world stage.</summary>
public sealed record TombstoneUser
{
    public string nickname { get; set; } = "";

    public string clan_name { get; set; } = "";

    /// <summary>Id of the world stage in which the battle takes place.</summary>
    public int stage_id { get; set; }

    public string formation { get; set; } = "";

    public string chain_attack { get; set; } = "";

    public HeroInfo[] hero_info { get; set; } = [];
}
