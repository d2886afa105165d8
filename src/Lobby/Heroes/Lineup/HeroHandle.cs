namespace Fablemarch.Lobby;

/// <summary>
/// Lets the player drag a hero from the list, or from a card of the lineup, to another card. Dragging the list up or
/// down still scrolls it.
/// </summary>
public sealed class HeroHandle : Widget, IDrag
{
    DraggedHero Carrier => Object.GetAbove<LineupView>()!.DraggedHero;

    HeroData? Hero => Object.Get<HeroPRT>() is { } card ? card.Hero : Object.Get<HeroFace>()?.heroData;

    // The lineup is to the left of the list.
    bool IDrag.Wants(Vector2 way) =>
        Hero != null && (Object.Get<HeroPRT>() != null || (way.X < 0 && MathF.Abs(way.Y) < 2 * -way.X));

    void IDrag.OnDragStart(Pointer pointer) => Carrier.Begin(Hero!, Rect.ScreenBox().Center);

    void IDrag.OnDrag(Pointer pointer) => Carrier.Move(pointer.At);

    void IDrag.OnDragEnd(Pointer pointer) => Carrier.Drop(pointer.At);
}
