namespace Fablemarch.Server;

/// <summary>Day, grade and level for which the game last showed Tombstone opponents. The player can only fight opponents from that list.</summary>
sealed record ShownOpponents(DateOnly Day, int Grade, int Level);
