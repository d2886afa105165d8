namespace Fablemarch.Rules;

/// <summary>How well somebody fights, as a letter from E to S.</summary>
public static class LeagueGrades
{
    public const string Letters = "EDCBAS";

    /// <summary>The winning points at which each but the lowest begins.</summary>
    static ReadOnlySpan<int> Points => [30, 90, 150, 300, 1000];

    /// <summary>That of so many winning points.</summary>
    public static int OfPoints(int points)
    {
        int grade = 0;
        while (grade < Points.Length && points >= Points[grade]) grade++;
        return grade;
    }

    /// <summary>0 for the lowest; -1 for what is none.</summary>
    public static int IndexOf(string grade) => grade.Length == 1 ? Letters.IndexOf(grade[0]) : -1;
}
