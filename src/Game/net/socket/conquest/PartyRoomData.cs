namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A party. Each list has one entry per player.</summary>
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

    /// <summary>Players who can be invited now.</summary>
    public string[] guests { get; set; } = [];

    /// <summary>Seconds until the conquest ends. Null before its start, or if the server doesn't send it.</summary>
    public int? left { get; set; }
}
