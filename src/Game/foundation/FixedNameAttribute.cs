namespace Fablemarch.Game;

/// <summary>
/// Marks a member that nothing in the game calls. Its name is kept for callers outside the game. A test finds members that are marked wrongly or not
/// at all.
/// </summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class FixedNameAttribute : Attribute;
