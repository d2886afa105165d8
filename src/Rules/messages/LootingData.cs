namespace Fablemarch.Rules;

/// <summary>A reward that other players are told about. Only one of the ids is set.</summary>
public sealed record LootingData
{
    /// <summary>Where the reward comes from, as a number of the enumeration of reward places.</summary>
    public int place { get; set; }

    public int mod_id { get; set; }

    public int item_id { get; set; }

    public int skin_id { get; set; }

    public int hero_id { get; set; }

    /// <summary>Details of the place, such as the stage.</summary>
    public string data { get; set; } = "";
}
