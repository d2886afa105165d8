namespace Fablemarch.Rules;

/// <summary>Chat attachment with which a player shows the new rank or tech level of a hero.</summary>
public sealed record UpgradeData
{
    public int hero_id { get; set; }

    public int value { get; set; }
}
