namespace Fablemarch.Game;

/// <summary>The screens round a march, as long as nothing happens on them.</summary>
public sealed class MarchScreen : ShowScreen;
