namespace Fablemarch.Rules;

/// <summary>A rank or tech that a hero has reached and that the player shows in the chat.</summary>
public sealed record UpgradeData
{
    public int hero_id { get; set; }

    public int value { get; set; }
}
