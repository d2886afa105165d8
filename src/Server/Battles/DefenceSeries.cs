namespace Fablemarch.Server;

/// <summary>Several Defence runs that the player has started at once.</summary>
/// <param name="Round">First round of the first run, which decides the price of each run.</param>
/// <param name="Left">Number of runs that are still to come.</param>
sealed record DefenceSeries(int Round, int Left);
