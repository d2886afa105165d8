namespace Fablemarch.Rules;

/// <summary>Chat attachment with which a player shows either a mod or an item. The id that isn't needed is 0.</summary>
public sealed record InfoData
{
    public int mod_id { get; set; }

    public int item_id { get; set; }
}
