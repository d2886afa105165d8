/*
 * Judges a drag only once it ends, by horizontal distance alone, then calls the PatchScene above.
 */
namespace Fablemarch.Lobby;

/// <summary>Turns the book's pages as a finger does.</summary>
public sealed class BISwipe : Widget, IDrag
{
    const float Far = 200;

    PatchScene Book => Object.GetAbove<PatchScene>()!;

    void IDrag.OnDrag(Pointer pointer) { }

    void IDrag.OnDragEnd(Pointer pointer)
    {
        float way = pointer.At.X - pointer.From.X;
        // Exactly 200 either way turns nothing.
        if (way > Far) Book.prev();
        else if (way < -Far) Book.next();
    }
}
