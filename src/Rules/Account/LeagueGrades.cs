namespace Fablemarch.Rules;

/// <summary>Grades of the league, from E (lowest) to S.</summary>
public static class LeagueGrades
{
    public const string Letters = "EDCBAS";

    /// <summary>League points from which each grade after the lowest begins.</summary>
    static ReadOnlySpan<int> Points => [30, 90, 150, 300, 1000];

    /// <summary>Index of the grade that a number of league points gives; 0 for the lowest grade.</summary>
    public static int OfPoints(int points)
    {
        int grade = 0;
        while (grade < Points.Length && points >= Points[grade]) grade++;
        return grade;
    }

    /// <summary>Index of a grade by its letter: 0 for the lowest grade, -1 if the text is no grade.</summary>
    public static int IndexOf(string grade) => grade.Length == 1 ? Letters.IndexOf(grade[0]) : -1;
}
