namespace Fablemarch.Engine;

/// <summary>Hears the middle button, by which one hauls the whole picture along.</summary>
public interface IMiddleDrag
{
    void OnGrab(Pointer pointer);

    void OnHaul(Pointer pointer);
}
