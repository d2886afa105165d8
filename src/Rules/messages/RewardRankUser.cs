namespace Fablemarch.Rules;

/// <summary>One line of a contest's table.</summary>
public sealed record RewardRankUser
{
    public int rank { get; set; }

    public string nickname { get; set; } = "";

    public long score { get; set; }
}
