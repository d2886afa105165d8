/*
 * Builds the progress text that a lesson's row puts below its description, green for what is
 * reached and red for what is missing. The first case that fits the lesson decides: its sort, its
 * heroes, its challenge world, then its other requirements. Nothing is stored, so each call reads
 * the player's current records.
 */
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Describes how far the player has come with a lesson.</summary>
static class ClickSchoolProgressText
{
    /// <summary>
    /// A requirement whose column starts with none of these prefixes gets no rank name.
    /// </summary>
    static readonly IReadOnlyList<(string Prefix, string Key)> ranks = [("normal_", "Normal"), ("rare_", "RARE"),
        ("legendary_", "LEGENDARY"),
        ("super_", "SUPER")];

    public static string Of(ClickSchoolScript lesson)
    {
        var record = UserRecord.Instance;
        if (lesson.sort == ClickSchoolScript.SORT.STATISTICS_FIRST)
            return Count(record.GetCountClickSchoolGuideClear(),
                ClickSchoolScript.GET_LIST(ClickSchoolScript.SORT.LEARNING).Count);
        if (lesson.getHeroIDs.Count > 0)
            return $"({string.Join(Lang.GET_COMMA_WITH_SPACE(), lesson.getHeroIDs.Select(Name))})";
        if (lesson.clearChallengeWorld > 0)
            return Count(UserData.Instance.GetCompleteChallengeLevelCount(lesson.clearChallengeWorld - 100),
                IPlayerInventory.StagesForLevel);
        var counted =
            lesson.Requirements.All.Where(requirement =>
                !requirement.Column.StartsWith("clear_", StringComparison.Ordinal))
                .ToList(); // A battle that has to be won once needs no count.
        // Without counted requirements this is empty, and the row trims the line break left before
        // it.
        return string.Join(' ', counted.Select(Describe));

        string Describe(Requirement requirement)
        {
            // The rank is named only beside other counts, to tell them apart.
            string count = Count(requirement.Count(UserData.Instance, record), requirement.Least);
            return counted.Count > 1 ? RankOf(requirement) + count : count;
        }
    }

    static string Name(int hero) => Coloured(HeroData.GET(hero) is { IsOwn: true }, StageUnitScript.GET(hero)!.name);

    /// <summary>Returns the name of the rank that a requirement asks for.</summary>
    static string RankOf(Requirement requirement) =>
        ranks.FirstOrDefault(one => requirement.Column.StartsWith(one.Prefix, StringComparison.Ordinal)).Key is { } key
            ? $"{Lang.MSG(key)} "
            : "";

    /// <summary>
    /// Caps the shown number at the goal: 7 of 5 reads (5/5) in green, 3 of 5 reads (3/5) with a
    /// red 3.
    /// </summary>
    static string Count(int now, int goal) =>
        $"({Coloured(now >= goal, Digits.Read(Math.Min(now, goal)))}/{Digits.Read(goal)})";

    static string Coloured(bool isDone, string text) => $"<color={(isDone ? "greenD" : "redD")}>{text}</color>";
}
