namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message that signs in to the conquest server, also after the connection was broken. The reply contains all that the
/// server knows: the player's party, his totals, his progress in the conquest, and invitations. If it has a progress
/// but no party, the player has lost his place and is paid when he leaves.
/// </summary>
public sealed class ConquestLogin : PartyMessage<ConquestLogin>
{
    /// <summary>ID of the party for which the player has paid; 0 for none.</summary>
    public long party { get; set; }

    /// <summary>Action points that the player has left; null if he has paid for no conquest.</summary>
    public int? feet { get; set; }

    /// <summary>Number of the player's victories in each stage of the conquest map.</summary>
    public int[] wins { get; set; } = [];

    /// <summary>
    /// For each stage of the conquest map: its progress (for a single boss the damage done to it), then the remaining
    /// health of a super monster's core and parts. An entry is empty if the player's game has not reported anything for
    /// the stage.
    /// </summary>
    public int[][] left { get; set; } = [];

    /// <summary>Hashes of the battle logs that the server has counted, see <see cref="UnsentFight.Hash"/>.</summary>
    public string[] logs { get; set; } = [];

    /// <summary>
    /// The last fights of all members, oldest first; null if the player is in no party, or if an older server doesn't
    /// know them.
    /// </summary>
    public ConquestRecord[]? records { get; set; }

    /// <summary>Signals that the maps of the other members show.</summary>
    public ConquestSignal[] signals { get; set; } = [];

    /// <summary>The members' phrases of the last half minute, oldest first, at most one of each member.</summary>
    public ConquestMacroChat[] phrases { get; set; } = [];

    /// <summary>Invitations that the player hasn't answered yet.</summary>
    public ConquestInvite[] calls { get; set; } = [];

    public static void REQ() =>
        Nets.CONQUEST.Send(nameof(ConquestLogin), new { nickname = UserData.Instance.Nickname });
}
