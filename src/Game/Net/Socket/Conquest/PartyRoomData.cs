namespace Fablemarch.Game.Net.WebSocket;

/// <summary>State of a conquest party. Each list has one entry per player.</summary>
public sealed class PartyRoomData
{
    public long id { get; set; }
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

    /// <summary>Nicknames of the players who can be invited now.</summary>
    public string[] guests { get; set; } = [];

    /// <summary>Whether the party gives the members time to invite such players before it sets out.</summary>
    public bool waits { get; set; }

    /// <summary>Nicknames of the players who have an invitation and haven't answered yet.</summary>
    public string[] asked { get; set; } = [];

    /// <summary>
    /// Seconds until the running conquest ends; null before its start, or if the server doesn't send the value.
    /// </summary>
    public int? left { get; set; }
}
