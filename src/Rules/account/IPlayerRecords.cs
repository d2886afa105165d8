namespace Fablemarch.Rules;

/// <summary>What a player has done. Game and server each tell it of their own account, so that both judge alike.</summary>
public interface IPlayerRecords
{
    RecordInfo Records { get; }

    SchoolInfo School { get; }

    /// <summary>Whether each lesson of a sort was paid.</summary>
    bool IsAllClickSchoolSortClear(int sort);
}
