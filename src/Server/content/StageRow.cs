namespace Fablemarch.Server;

/// <summary>
/// A tale. How far a player is in it is one number: the page that comes next, from 1; one more than there are once it is told;
/// and above that the level at which it is told again.
/// </summary>
/// <param name="Pages">How many battles it has.</param>
/// <param name="Spray">The dye that is its own.</param>
sealed record StageRow(int Id, int Pages, int Spray)
{
    public bool IsCleared(int progress) => progress > Pages;

    /// <summary>What is played at that point: of a tale just told the last page once more.</summary>
    public int PageOf(int progress) => progress == Pages + 1 ? Pages : progress;

    /// <summary>0 the first time.</summary>
    public int LevelOf(int page) => Math.Max(0, page - Pages - 1);

    public int PageAt(int level) => Pages + 1 + level;

    /// <summary>The file that says who waits there.</summary>
    public string MapOf(int page) => LevelOf(page) is > 0 and var level ? $"{Id}-challenge_{level}" : $"{Id}-{page}";
}
