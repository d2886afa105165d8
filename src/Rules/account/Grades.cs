namespace Fablemarch.Rules;

/// <summary>How well somebody fights, as a letter from E to S.</summary>
public static class Grades
{
    public const string Letters = "EDCBAS";

    /// <summary>0 for the lowest; -1 for what is none.</summary>
    public static int IndexOf(string grade) => grade.Length == 1 ? Letters.IndexOf(grade[0]) : -1;
}
