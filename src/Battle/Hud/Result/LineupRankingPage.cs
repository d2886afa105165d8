namespace Fablemarch.Battle;

/// <summary>
/// Address of a page in the ranking that shows with which lineups other players have won a battle: kind of battle
/// (Book), then for example stage (First) and challenge (Second).
/// </summary>
/// <param name="Book">Section of the book: 1 for stages, 2 for the league, 3 for the defence, 4 for summons, 5 for the
/// conquest.</param>
public sealed record LineupRankingPage(int Book, int First, int Second);
