namespace Fablemarch.Rules;

public sealed partial record MessageData
{
    /// <summary>What lies in it beside money, heroes and costumes, from the plainest to the rarest.</summary>
    public IEnumerable<(string Kind, int Id, int Count)> Things() => new[]
    {
        ("mod", normal_mod_id, normal_mod_count), ("mod", rare_mod_id, rare_mod_count), ("mod", legendary_mod_id, legendary_mod_count),
        ("mod", super_mod_id, super_mod_count),
        ("item", normal_item_id, normal_item_count), ("item", rare_item_id, rare_item_count), ("item", legendary_item_id, legendary_item_count),
        ("item", super_item_id, super_item_count),
        ("spray", spray_id, spray_count),
    }.Where(thing => thing.Item2 > 0);
}
