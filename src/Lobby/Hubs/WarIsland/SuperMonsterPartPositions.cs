/*
 * Looks up where a part's icon goes around the picture, by the super monster's name and the part's
 * index.
 */
using System.Collections.Frozen;

namespace Fablemarch.Lobby;

/// <summary>Positions of the part icons around each super monster, from the middle of the picture.</summary>
static class SuperMonsterPartPositions
{
    static readonly FrozenDictionary<string, Vector2[]> places = new Dictionary<string, Vector2[]>
    {
        ["trojanhorse"] = [new(-240, 110), new(-280, -70), new(130, 30), new(-84, -152), new(100, -150)],
        ["humbaba"] = [new(-120, 125), new(-270, -160), new(150, -140), new(180, 110), new(110, -20)],
        ["jabberwock"] = [new(-268, 60), new(-290, -116), new(106, 176), new(-84, -152), new(158, -96)],
        ["colossus"] = [new(-250, 70), new(150, 125), new(-240, -90), new(-84, -152), new(100, -145)],
        ["henhut"] = [new(-215, 85), new(-240, -180), new(50, -165), new(-84, -100), new(200, -20)],
    }.ToFrozenDictionary();

    /// <summary>
    /// Names are case-sensitive, and an unknown one throws, as does a part outside 0 to 4. For
    /// example, "humbaba" with part 1 gives (-270, -160).
    /// </summary>
    public static Vector2 Of(string superMonster, int part) => places[superMonster][part];
}
