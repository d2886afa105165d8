namespace Fablemarch.Engine;

/// <summary>
/// Marks a property that returns null if its object is destroyed. The compiler therefore allows <c>?.</c>, <c>??</c>
/// and <c>is null</c> on it, which it otherwise refuses for stored scene objects (FM001).
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class NullIfDestroyedAttribute : Attribute;
