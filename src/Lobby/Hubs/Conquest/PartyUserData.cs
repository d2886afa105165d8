using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>A member of the party.</summary>
public sealed class PartyUserData(PartyRoomData room, int place)
{
    public string nickname { get; } = room.nickname[place];

    /// <summary>Empty if the player has no clan.</summary>
    public string clanname { get; } = room.clanname.ElementAtOrDefault(place) ?? "";

    /// <summary>IDs of the five heroes. 0 for an empty place.</summary>
    public int[] line_up { get; } = room.line_up.ElementAtOrDefault(place) ?? [];

    public int[] line_up_skin { get; } = room.line_up_skin.ElementAtOrDefault(place) ?? [];

    /// <summary>Number of conquests that the player has taken part in.</summary>
    public int contribute { get; } = room.contribute.ElementAtOrDefault(place);

    public bool isReady { get; set; } = room.ready.ElementAtOrDefault(place);

    public bool isBadConnect { get; } = !room.connect.ElementAtOrDefault(place);

    /// <summary>Names of the heroes' figures, with their skins. Null for an empty place.</summary>
    public string?[] Faces =>
        [.. line_up.Select((id, i) =>
            SkinScript.GET(line_up_skin.ElementAtOrDefault(i))?.GetFace() ?? StageUnitScript.GET(id)?.template)];
}
