namespace Fablemarch.Rules;

/// <summary>Chat attachment with which a player shows a mod or an item. The id of the other kind is 0.</summary>
public sealed record InfoData
{
    public int mod_id { get; set; }

    public int item_id { get; set; }
}
