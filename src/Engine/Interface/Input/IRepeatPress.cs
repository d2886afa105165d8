namespace Fablemarch.Engine;

/// <summary>At once, after half a second, and then ten times a second for as long as it is held.</summary>
public interface IRepeatPress
{
    void OnHold(Pointer pointer);
}
