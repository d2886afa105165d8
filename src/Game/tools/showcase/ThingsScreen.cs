namespace Fablemarch.Game;

/// <summary>Stands in for the real one where a screen is only to be looked at.</summary>
public sealed class ThingsScreen : ShowScreen;
