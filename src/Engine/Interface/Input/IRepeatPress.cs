namespace Fablemarch.Engine;

/// <summary>Called when the pointer goes down, after half a second, and then ten times a second while it is held.</summary>
public interface IRepeatPress
{
    void OnHold(Pointer pointer);
}
