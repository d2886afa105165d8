namespace Fablemarch.Engine;

/// <summary>Receives drags with the middle mouse button, by which a player moves the whole view.</summary>
public interface IMiddleDrag
{
    void OnMiddlePress(Pointer pointer);

    void OnMiddleDrag(Pointer pointer);
}
