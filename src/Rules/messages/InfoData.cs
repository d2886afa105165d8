namespace Fablemarch.Rules;

/// <summary>A mod or an item that a player shows in the chat. The other id is 0.</summary>
public sealed record InfoData
{
    public int mod_id { get; set; }

    public int item_id { get; set; }
}
