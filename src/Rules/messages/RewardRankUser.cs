namespace Fablemarch.Rules;

/// <summary>A line of a weekly or monthly ranking.</summary>
public sealed record RewardRankUser
{
    public int rank { get; set; }

    public string nickname { get; set; } = "";

    public long score { get; set; }
}
