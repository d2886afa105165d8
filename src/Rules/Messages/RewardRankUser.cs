namespace Fablemarch.Rules;

/// <summary>Row of a weekly or monthly ranking: a player and his place.</summary>
public sealed record RewardRankUser
{
    public int rank { get; set; }

    public string nickname { get; set; } = "";

    public long score { get; set; }
}
