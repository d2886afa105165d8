namespace Fablemarch.Lobby;

/// <summary>
/// Swipe area in which the player browses the tips of a <see cref="PatchScene"/>, the download screen.
/// </summary>
public sealed class BISwipe : Widget, IDrag
{
    const float SwipeDistance = 200; // Units after which a movement counts as a swipe.

    PatchScene Book => Object.GetAbove<PatchScene>()!;

    void IDrag.OnDrag(Pointer pointer) { }

    void IDrag.OnDragEnd(Pointer pointer)
    {
        float way = pointer.At.X - pointer.From.X;
        if (way > SwipeDistance) Book.prev();
        else if (way < -SwipeDistance) Book.next();
    }
}
