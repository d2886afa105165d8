namespace Fablemarch.Rules;

/// <summary>The lineup of another player that can be fought at a tombstone.</summary>
public sealed record TombstoneUser
{
    public string nickname { get; set; } = "";

    public string clan_name { get; set; } = "";

    /// <summary>The stage in which the battle takes place.</summary>
    public int stage_id { get; set; }

    public string formation { get; set; } = "";

    public string chain_attack { get; set; } = "";

    public HeroInfo[] hero_info { get; set; } = [];
}
