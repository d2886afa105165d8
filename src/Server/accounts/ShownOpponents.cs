namespace Fablemarch.Server;

/// <summary>The choice that produced the last shown list of Tombstone opponents. The player can only fight one from that list.</summary>
sealed record ShownOpponents(DateOnly Day, int Grade, int Level);
