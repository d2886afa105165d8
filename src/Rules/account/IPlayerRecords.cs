namespace Fablemarch.Rules;

/// <summary>Counted deeds of a player. Game and server both implement it for their own account data, so that they apply the same rules.</summary>
public interface IPlayerRecords
{
    RecordInfo Records { get; }

    SchoolInfo School { get; }

    /// <summary>Whether the rewards of all lessons of a sort were collected.</summary>
    bool IsAllClickSchoolSortClear(int sort);
}
