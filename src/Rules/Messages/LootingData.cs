namespace Fablemarch.Rules;

/// <summary>Chat news about a rare reward that a player has won. Only one of the ids is set.</summary>
public sealed record LootingData
{
    /// <summary>Source of the reward, as a number of <see cref="RewardPlace"/>.</summary>
    public int place { get; set; }

    public int mod_id { get; set; }

    public int item_id { get; set; }

    public int skin_id { get; set; }

    public int hero_id { get; set; }

    /// <summary>Details of the source, such as the stage.</summary>
    public string data { get; set; } = "";
}
