using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <param name="Sort">On which shelf it lies; 1 explains the game.</param>
sealed record ClickSchoolRow(int Sort, Requirements Requirements, int Gold, int Chip, int Ball, int BallSuper);
