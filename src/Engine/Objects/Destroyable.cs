namespace Fablemarch.Engine;

/// <summary>
/// Base class of scene objects and components, which can be destroyed while others still refer to them. A destroyed
/// object equals null in every comparison, so <c>if (target != null)</c> is always enough.
/// </summary>
public abstract class Destroyable
{
    /// <summary>
    /// Number that grows with each created object; it is the same in every run. Callbacks are called in the order of
    /// these numbers.
    /// </summary>
    public int Id { get; private set; }

    public Loop Loop { get; private set; } = null!;

    public bool Destroyed { get; private protected set; }

    /// <summary>Destroys the object and all that belongs to it before this method returns.</summary>
    public abstract void DestroyNow();

    /// <summary>Destroys the object at the end of this frame. Until then it can still be used.</summary>
    public void Destroy() => Loop.DestroyAtFrameEnd(this);

    /// <summary>Destroys the object after the given seconds of game time.</summary>
    public void DestroyAfter(float seconds) => Loop.Delayed.Add(this, DestroyNow, seconds);

    /// <summary>
    /// Wraps a callback so that it does nothing once this object is destroyed:
    /// <c>BallOpen.Request(kind, 1, WhileAlive((BallOpen reply) => ...))</c>.
    /// </summary>
    [return: Owned]
    public Action<T> WhileAlive<T>(Action<T> callback) => value =>
    {
        if (!Destroyed) callback(value);
    };

    /// <inheritdoc cref="WhileAlive{T}(Action{T})"/>
    [return: Owned]
    public Action<T1, T2> WhileAlive<T1, T2>(Action<T1, T2> callback) => (first, second) =>
    {
        if (!Destroyed) callback(first, second);
    };

    /// <inheritdoc cref="WhileAlive{T}(Action{T})"/>
    [return: Owned]
    public Action WhileAlive(Action callback) => () =>
    {
        if (!Destroyed) callback();
    };

    public static bool operator ==(Destroyable? a, Destroyable? b) => ReferenceEquals(a, b) || (IsGone(a) && IsGone(b));

    public static bool operator !=(Destroyable? a, Destroyable? b) => !(a == b);

    // Collections compare by identity, so a destroyed object can still be removed from a list or looked up as a key.
    public sealed override bool Equals(object? obj) => ReferenceEquals(this, obj);

    public sealed override int GetHashCode() => Id;

    static bool IsGone(Destroyable? destroyable) => destroyable is null or { Destroyed: true };

    private protected void SetLoopAndId(Loop loop)
    {
        Loop = loop;
        Id = loop.NextId();
    }
}

public static class DestroyableExtensions
{
    /// <summary>
    /// Returns the object, or a real null if it is destroyed. Needed before <c>?.</c> and <c>??</c>, and for references
    /// of an interface type.
    /// </summary>
    public static T? OrNull<T>(this T? item) where T : class => item is Destroyable { Destroyed: true } ? null : item;

    /// <summary>Removes destroyed objects from a list.</summary>
    public static void DropDestroyed<T>(this List<T> kept)
        where T : Destroyable => kept.RemoveAll(static item => item.Destroyed);
}
