namespace Fablemarch.Rules;

/// <summary>A rank or craft that somebody is proud of.</summary>
public sealed record UpgradeData
{
    public int hero_id { get; set; }

    public int value { get; set; }
}
