namespace Fablemarch.Server;

/// <summary>
/// Day, grade and level of the Tombstone opponents that the game has shown most recently. The player can only fight
/// opponents from that list.
/// </summary>
sealed record ShownOpponents(DateOnly Day, int Grade, int Level);
