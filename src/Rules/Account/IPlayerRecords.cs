namespace Fablemarch.Rules;

/// <summary>
/// Battle counts and other statistics of a player. Game and server both implement it for their own account data, so
/// that they apply the same rules.
/// </summary>
public interface IPlayerRecords
{
    RecordInfo Records { get; }

    SchoolInfo School { get; }

    /// <summary>Whether the player has collected the rewards of all lessons of a category.</summary>
    bool IsAllClickSchoolSortClear(int sort);
}
