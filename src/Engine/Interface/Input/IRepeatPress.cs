namespace Fablemarch.Engine;

/// <summary>
/// Receives a press repeatedly while the pointer is held: at once, after half a second, and then ten times a second.
/// </summary>
public interface IRepeatPress
{
    void OnHold(Pointer pointer);
}
