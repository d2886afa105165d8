namespace Fablemarch.Server;

sealed class Member
{
    /// <summary>The number of the account, below 0 for somebody invented.</summary>
    public long Id { get; set; }

    public Grade Grade { get; set; } = Grade.Member;

    /// <summary>How often he has answered the roll-call.</summary>
    public int Answers { get; set; }

    /// <summary>When he came in, or knocked.</summary>
    public DateTime Since { get; set; }
}
