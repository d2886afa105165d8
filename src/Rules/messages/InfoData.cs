namespace Fablemarch.Rules;

/// <summary>A thing that somebody shows around: one of both.</summary>
public sealed record InfoData
{
    public int mod_id { get; set; }

    public int item_id { get; set; }
}
