namespace Fablemarch.Engine;

/// <summary>Receives drags with the middle mouse button, by which a player moves the whole view.</summary>
public interface IMiddleDrag
{
    void OnGrab(Pointer pointer);

    void OnHaul(Pointer pointer);
}
