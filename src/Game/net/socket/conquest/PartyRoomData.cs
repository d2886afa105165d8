namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A party as the server knows it: beside its own, a column for each thing that is known of its members.</summary>
public sealed class PartyRoomData
{
    public int rank { get; set; }
    public bool secret { get; set; }
    public string master { get; set; } = "";
    public string[] nickname { get; set; } = [];
    public string[] clanname { get; set; } = [];
    public int[][] line_up { get; set; } = [];
    public int[][] line_up_skin { get; set; } = [];
    public int[] contribute { get; set; } = [];
    public bool[] ready { get; set; } = [];
    public bool[] connect { get; set; } = [];

    /// <summary>Seconds of the march still to come; none before it, or when the server does not count them.</summary>
    public int? left { get; set; }
}
