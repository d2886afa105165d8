namespace Fablemarch.Game;

/// <summary>A place that nobody has brought to life yet: its top bar works, all else waits for a screen of its own.</summary>
public sealed class QuietScreen : ShowScreen;
