namespace Fablemarch.Rules;

/// <summary>
/// Limits for the temporary researches of a clan: three can be active, but only one of grade 2 and one of grade 3.
/// </summary>
public static class ClanResearchSlots
{
    const int ActiveResearches = 3; // Number of researches that work at the same time.

    /// <summary>Time for which a research that has started can't be replaced by another one.</summary>
    static readonly TimeSpan protectedTime = TimeSpan.FromHours(3);

    /// <summary>Result of the check whether a research can start. The game has a text for each number.</summary>
    public enum StartResult
    {
        Free = 0,
        GradeRests = 1,
        AllRest = 2,
        Rests = 3,
        BeginsAnew = 4,
        ReplacesGrade = 5,
        ReplacesOldest = 6,
    }

    public static StartCheck CheckStart(IReadOnlyCollection<RunningResearch> working, int id, int grade, DateTime now)
    {
        if (grade == 0) return new(StartResult.Free);
        var oldest = working.MinBy(research => research.Begun);
        var sameGrade = working.Where(research => IsUniqueGrade(grade) && research.Grade == grade);
        if (sameGrade.FirstOrDefault(IsProtected) is { } fresh)
            return new(StartResult.GradeRests, fresh, Left(fresh));
        if (working.Count == ActiveResearches && IsProtected(oldest!))
            return new(StartResult.AllRest, oldest, Left(oldest!));
        if (working.FirstOrDefault(research => research.Id == id) is { } itself)
            return IsProtected(itself)
                ? new(StartResult.Rests, itself, Left(itself))
                : new(StartResult.BeginsAnew, itself);
        if (sameGrade.FirstOrDefault() is { } like) return new(StartResult.ReplacesGrade, like);
        return working.Count == ActiveResearches ? new(StartResult.ReplacesOldest, oldest) : new(StartResult.Free);

        bool IsProtected(RunningResearch research) => Left(research) > TimeSpan.Zero;

        TimeSpan Left(RunningResearch research) => research.Begun + protectedTime - now;
    }

    static bool IsUniqueGrade(int grade) => grade > 1;

    public sealed record RunningResearch(int Id, int Grade, DateTime Begun);

    /// <summary>Whether a research can start, and if not, why.</summary>
    /// <param name="About">The research that can't be replaced yet, or that will be replaced.</param>
    /// <param name="Wait">Time until it can be replaced. Zero if the new research can start.</param>
    public readonly record struct StartCheck(StartResult Result, RunningResearch? About = null, TimeSpan Wait = default)
    {
        public bool IsAllowed => Wait == TimeSpan.Zero;
    }
}
