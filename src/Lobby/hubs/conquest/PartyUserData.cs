using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>Somebody at the fire.</summary>
public sealed class PartyUserData(PartyRoomData room, int place)
{
    public string nickname { get; } = room.nickname[place];

    /// <summary>Empty for none.</summary>
    public string clanname { get; } = room.clanname.ElementAtOrDefault(place) ?? "";

    /// <summary>0 for nobody.</summary>
    public int[] line_up { get; } = room.line_up.ElementAtOrDefault(place) ?? [];

    public int[] line_up_skin { get; } = room.line_up_skin.ElementAtOrDefault(place) ?? [];

    /// <summary>How often he has marched so.</summary>
    public int contribute { get; } = room.contribute.ElementAtOrDefault(place);

    public bool isReady { get; set; } = room.ready.ElementAtOrDefault(place);

    public bool isBadConnect { get; } = !room.connect.ElementAtOrDefault(place);

    /// <summary>His five, by their figures and faces.</summary>
    public string?[] Faces =>
        [.. line_up.Select((id, i) => SkinScript.GET(line_up_skin.ElementAtOrDefault(i))?.GetFace() ?? StageUnitScript.GET(id)?.template)];
}
