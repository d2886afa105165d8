using Direction = Fablemarch.Game.StageEventScript.SCREEN_DIRECTION;

namespace Fablemarch.Battle;

/// <summary>Path on which a group of actors walks through the section, one behind the other.</summary>
/// <param name="Depth">Position along z where the actors enter from the left. Null if they start from their current
/// position.</param>
readonly record struct StoryColumn(float? Depth, bool Talks)
{
    // Metres between the start of the section and the point before it at which the first unit starts.
    const float StartDistance = 12;
    const float WayLength = 48; // Metres that each unit walks.
    public const float UnitDistance = 4; // Metres between two units.

    public static StoryColumn? For(Direction direction) => direction switch
    {
        Direction.POS_TO_NEXT_SECTION => new(null, false),
        Direction.PREV_TO_NEXT_SECTION => new(8, false),
        Direction.LEFT_PREV_TO_NEXT_SECTION_AND_MSG => new(14.5f, true),
        Direction.RIGHT_PREV_TO_NEXT_SECTION_AND_MSG => new(0.5f, true),
        Direction.CENTER_LEFT_PREV_TO_NEXT_SECTION_AND_MSG => new(8.5f, true),
        Direction.CENTER_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG => new(6.5f, true),
        Direction.EDGE_LEFT_PREV_TO_NEXT_SECTION_AND_MSG => new(13.5f, true),
        Direction.EDGE_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG => new(1.5f, true),
        _ => null,
    };

    /// <summary>
    /// Returns the start position and the path of one actor. The first argument is the actor's number in the group,
    /// from 0.
    /// </summary>
    public (Vector3 From, Vector3 Way) Of(int place, Vector3 standing, float sectionStart)
    {
        float late = UnitDistance * place;
        return Depth is { } z
            ? (new(sectionStart - StartDistance - late, 0, z), new(WayLength + late, 0, 0))
            : (standing, new(WayLength, 0, 0));
    }
}
