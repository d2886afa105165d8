namespace Fablemarch.Engine;

/// <summary>
/// What a component may care about: this, <see cref="ITap"/>, <see cref="IDrag"/>, <see cref="IRepeatPress"/>, <see cref="IHover"/> and <see cref="IWheel"/>.
/// It hears the pointer on its own object and on everything below that has no such listener itself.
/// </summary>
public interface IPress
{
    void OnPress(Pointer pointer);

    /// <summary>When it goes up, wherever that is, or begins to drag.</summary>
    void OnRelease(Pointer pointer);
}
