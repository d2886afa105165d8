namespace Fablemarch.Server;

/// <summary>
/// A stage. A player's progress in it is one number: the next sub-stage, from 1; one more than <see cref="Pages"/> when the stage is cleared; and
/// above that the chosen challenge.
/// </summary>
/// <param name="Pages">Number of sub-stages.</param>
/// <param name="Spray">ID of the spray that can be found only in this stage.</param>
sealed record StageRow(int Id, int Pages, int Spray)
{
    public bool IsCleared(int progress) => progress > Pages;

    /// <summary>Sub-stage or challenge that is played at a given progress. In a stage that was just cleared it is the last sub-stage once more.</summary>
    public int PageOf(int progress) => progress == Pages + 1 ? Pages : progress;

    /// <summary>Level of a challenge; 0 for a sub-stage.</summary>
    public int LevelOf(int page) => Math.Max(0, page - Pages - 1);

    public int PageAt(int level) => Pages + 1 + level;

    /// <summary>Name of the map, which lists the enemies.</summary>
    public string MapOf(int page) => LevelOf(page) is > 0 and var level ? $"{Id}-challenge_{level}" : $"{Id}-{page}";
}
