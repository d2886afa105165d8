namespace Fablemarch.Game;

/// <summary>Nobody in the game calls it: it keeps a name under which others may know it. A test finds who carries this wrongly, and who lacks it.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class FixedNameAttribute : Attribute;
