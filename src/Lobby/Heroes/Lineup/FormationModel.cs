namespace Fablemarch.Lobby;

/// <summary>
/// A three-dimensional board of tiles for heroes, seen at an angle or from above. The name of each tile is its number.
/// </summary>
public sealed class FormationModel : Widget, IPress, IDrag
{
    const float TurnTime = 0.5f; // Seconds in which the board turns from one view to another.

    /// <summary>Distance that a finger may move while its touch still counts as a tap.</summary>
    const float TapTolerance = 5;

    const float NormalTilt = -25; // Angle of the board in degrees when it is seen from the front.
    const float TopTilt = -90; // Angle of the board in degrees when it is seen from above.
    const float NormalScale = 72; // Size of the board when it is seen from the front.
    const float TopScale = 46; // Size of the board when it is seen from above.

    static readonly Vector3 TopPlace = new(0, 0, 57);

    bool isTopView;
    Vector2 orgTouch, pointerDownPos;

    /// <summary>Raised with a touched tile and its number.</summary>
    public static event Action<SceneObject, int> OnClickGridAction = delegate { };

    /// <summary>
    /// Object whose rotation tilts the board. Its parent <see cref="PanelY"/> turns the board, and its child
    /// <see cref="TilePanel"/> contains the tiles.
    /// </summary>
    [NotCopied]
    public SceneObject PanelX { get; set; } = null!;

    [NotCopied]
    public SceneObject PanelY { get; set; } = null!;

    [NotCopied]
    public SceneObject TilePanel { get; set; } = null!;

    [FixedName] public void DefaultView()
    {
        isTopView = false;
        Start(Tilt(NormalScale, Vector3.Zero, NormalTilt));
    }

    /// <summary>Returns to the default view at once, without an animation.</summary>
    public void OnDefaultView()
    {
        isTopView = false;
        SetView(Vector3.One * NormalScale, Vector3.Zero, new(NormalTilt, 0, 0));
    }

    public void TopView()
    {
        isTopView = true;
        Start(LookDown());
    }

    void IPress.OnPress(Pointer pointer) => pointerDownPos = pointer.At;

    void IPress.OnRelease(Pointer pointer)
    {
        if (!pointer.Held && Vector2.Distance(pointer.At, pointerDownPos) <= TapTolerance) Touch(pointerDownPos);
    }

    void IDrag.OnDragStart(Pointer pointer)
    {
        if (!isTopView) orgTouch = pointer.From;
    }

    void IDrag.OnDrag(Pointer pointer) { }

    void IDrag.OnDragEnd(Pointer pointer) => Touch(orgTouch);

    void Touch(Vector2 at)
    {
        if (TileAt(at) is not { } tile) return;
        SoundManager.instance.PlayUISound(SoundManager.UISound.button_touch);
        OnClickGridAction(tile, Cell.ToInt(tile.Name));
    }

    /// <summary>Returns the tile at a point of the screen, or null.</summary>
    SceneObject? TileAt(Vector2 at)
    {
        if (Interface.ScreenRay(at) is not var (eye, way)) return null;
        Vector3 from = TilePanel.Transform.ToLocal(eye), along = TilePanel.Transform.ToLocal(eye + way) - from;
        if (along.Y >= 0) return null; // The line of sight doesn't hit the upper side of the board.
        var point = from - along * (from.Y / along.Y);
        foreach (var tile in TilePanel.Children)
        {
            var off = Vector3.Abs(point - tile.Transform.LocalPosition) * 2;
            if (off.X <= 1 && off.Z <= 1) return tile;
        }
        return null;
    }

    IEnumerator<Wait> LookDown()
    {
        var turned = PanelY.Transform.LocalEuler;
        if (turned.Y != 0)
            yield return Wait.Over(TurnTime,
                share => PanelY.Transform.LocalEuler = Vector3.Lerp(turned, Vector3.Zero, share));
        yield return Wait.For(Tilt(TopScale, TopPlace, TopTilt));
    }

    IEnumerator<Wait> Tilt(float scale, Vector3 place, float angle)
    {
        var fromScale = TilePanel.Transform.LocalScale;
        var fromPlace = TilePanel.Transform.LocalPosition;
        var fromAngle = PanelX.Transform.LocalEuler;
        yield return Wait.Over(TurnTime, share =>
            SetView(Vector3.Lerp(fromScale, Vector3.One * scale, share), Vector3.Lerp(fromPlace, place, share),
                Vector3.Lerp(fromAngle, new(angle, 0, 0), share)));
    }

    void SetView(Vector3 scale, Vector3 place, Vector3 tilt)
    {
        TilePanel.Transform.LocalScale = scale;
        TilePanel.Transform.LocalPosition = place;
        PanelX.Transform.LocalEuler = tilt;
    }

    internal static void ResetStatics() => OnClickGridAction = delegate { };
}
