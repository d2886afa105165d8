namespace Fablemarch.Server;

/// <summary>
/// A stage. A player's progress in it is one number: the next sub-stage, from 1; one more than <see cref="Pages"/> when
/// the stage is cleared; and above that the chosen challenge.
/// </summary>
/// <param name="Pages">Number of sub-stages.</param>
/// <param name="Spray">ID of the spray that can be found only in this stage.</param>
sealed record StageRow(int Id, int Pages, int Spray)
{
    public bool IsCleared(int progress) => progress > Pages;

    /// <summary>
    /// Converts a player's progress to the number of the battle that is played next: a sub-stage or a challenge. In a
    /// completed stage it is the last sub-stage again.
    /// </summary>
    public int PageOf(int progress) => progress == Pages + 1 ? Pages : progress;

    /// <summary>Challenge level of the battle with a given number; 0 for a sub-stage.</summary>
    public int LevelOf(int page) => Math.Max(0, page - Pages - 1);

    public int PageAt(int level) => Pages + 1 + level;

    /// <summary>Name of the map file with the enemies of a battle.</summary>
    public string MapOf(int page) => LevelOf(page) is > 0 and var level ? $"{Id}-challenge_{level}" : $"{Id}-{page}";
}
