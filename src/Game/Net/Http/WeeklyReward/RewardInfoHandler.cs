namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests for a ranking, including the current player's place in it.</summary>
public abstract class RewardInfoHandler : BackgroundRequest
{
    public RewardRankUser[] list { get; set; } = [];

    /// <summary>Place of the current player; 0 if he isn't in the ranking.</summary>
    public int my_rank { get; set; }

    public long my_score { get; set; }

    protected override string[] Needed => ["list"];
}
