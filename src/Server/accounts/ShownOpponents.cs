namespace Fablemarch.Server;

/// <summary>Which marches a player was shown last: he meets one of them, or nobody.</summary>
sealed record ShownOpponents(DateOnly Day, int Grade, int Level);
