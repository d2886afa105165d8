namespace Fablemarch.Engine;

/// <summary>
/// Receives when the pointer goes down and up. Components may also be <see cref="ITap"/>, <see cref="IDrag"/>,
/// <see cref="IRepeatPress"/>, <see cref="IHover"/> and <see cref="IWheel"/>. They receive the pointer on their own
/// object and on all objects below that have no such listener themselves.
/// </summary>
public interface IPress
{
    void OnPress(Pointer pointer);

    /// <summary>Called when the pointer goes up, even outside the object, or when a drag begins.</summary>
    void OnRelease(Pointer pointer);
}
