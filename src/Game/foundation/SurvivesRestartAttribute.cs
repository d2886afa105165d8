namespace Fablemarch.Game;

/// <summary>On a static field: whoever runs the game has set it, so it outlives a return to the
/// first scene. Write <c>[field: SurvivesRestart]</c> on a property.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SurvivesRestartAttribute : Attribute;
