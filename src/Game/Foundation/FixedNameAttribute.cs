namespace Fablemarch.Game;

/// <summary>
/// Marks a member that must not be renamed or deleted, even if nothing calls it. Only other projects may call it, and
/// the compiler checks this; inside its own project, call the member that does the work.
/// </summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Enum)]
public sealed class FixedNameAttribute : Attribute;
