namespace Fablemarch.Game;

/// <summary>
/// On a static method without parameters, called whenever the game starts: here a part hangs itself on the static events of others.
/// <code>[RunsAtStart] static void Attach() => StageEnd.Recorded += end => ...;</code>
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class RunsAtStartAttribute : Attribute;
