namespace Fablemarch.Battle;

/// <summary>Where the book shows with whom others have won.</summary>
/// <param name="Book">1 the world, 2 the league, 3 the defence, 4 the giants, 5 the conquest.</param>
public sealed record LineupRankingPage(int Book, int First, int Second);
