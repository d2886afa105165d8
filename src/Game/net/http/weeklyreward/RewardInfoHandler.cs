namespace Fablemarch.Game.Net.Http;

/// <summary>A ranking, and the player's place in it.</summary>
public abstract class RewardInfoHandler : HttpHandler
{
    public RewardRankUser[] list { get; set; } = [];

    /// <summary>0 if the player isn't in the ranking.</summary>
    public int my_rank { get; set; }

    public long my_score { get; set; }

    public override bool MayGetLost => true;

    protected override string[] Needed => ["list"];
}
