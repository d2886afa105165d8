namespace Fablemarch.Rules;

/// <summary>An old march that waits at the Quiet Stones.</summary>
public sealed record TombstoneUser
{
    public string nickname { get; set; } = "";

    public string clan_name { get; set; } = "";

    /// <summary>The tale in which it is met.</summary>
    public int stage_id { get; set; }

    public string formation { get; set; } = "";

    public string chain_attack { get; set; } = "";

    public HeroInfo[] hero_info { get; set; } = [];
}
