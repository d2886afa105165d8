namespace Fablemarch.Engine;

/// <summary>
/// Marks a callback that is called later, when whoever passed it may have been destroyed. The compiler (FM003) demands
/// that it has an owner: pass <see cref="Destroyable.WhileAlive{T}(Action{T})"/>, or another callback that is marked.
/// Callbacks for replies of the server need no mark.
/// </summary>
[AttributeUsage(AttributeTargets.Parameter | AttributeTargets.ReturnValue)]
public sealed class OwnedAttribute : Attribute;
