namespace Fablemarch.Game;

/// <summary>
/// Marks a member whose name is fixed: don't rename or delete it, even if nothing calls it. Only other projects may call it; code of its own
/// project calls the member that does the work. The compiler checks this.
/// </summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class FixedNameAttribute : Attribute;
