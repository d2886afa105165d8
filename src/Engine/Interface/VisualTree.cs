/*
 * Flattens the canvases into one array of elements, ordered back to front, which serves drawing,
 * touch and lookup. Arrange has to run first: it sorts the canvases, and Visit walks down from
 * each visible one, passing an InheritedState by value and adding elements through AddVisuals.
 * AddElement compares an element with what the same slot held in the previous frame, which tells
 * whether a new drawing is needed. Draw and Collect then read the array forwards, while At, Find
 * and BackButton read it backwards to meet the topmost object first.
 */
namespace Fablemarch.Engine;

/// <summary>
/// All visible objects of the interface, back to front. Once a frame it updates the layout and compares the result with
/// the last frame, so objects needn't report that they were moved, hidden or reordered.
/// </summary>
sealed class VisualTree
{
    const float LetterOverhang = 64; // Units by which letters and their outlines may reach beyond their rectangle.

    struct VisibleElement
    {
        public VisualNode Node;
        public Matrix3x2 Matrix;
        /// <summary>
        /// Box is in the object's own space with the pivot at (0, 0). Clip is in screen space,
        /// before View is applied.
        /// </summary>
        public Box Box, Clip;
        /// <summary>
        /// Opacity without that of FadeLayer; the two have to be multiplied to get what is seen.
        /// </summary>
        public float Alpha;
        public bool Touchable;
        public FadeLayer FadeLayer;

        /// <summary>Change of the picture on the screen, which doesn't affect touches.</summary>
        public Matrix3x2 View;

        /// <summary>Offset of the picture. It affects neither touches nor the area in which masks show it.</summary>
        public Vector2 Slide;

        /// <summary>Matrix from the object's space to its picture on the screen.</summary>
        public readonly Matrix3x2 Shown => Matrix * Matrix3x2.CreateTranslation(Slide) * View;

        /// <summary>
        /// Leaves out View and Slide, so it is the point where a touch finds the object, even while
        /// its picture is still moving.
        /// </summary>
        public readonly Vector2 Center => Vector2.Transform(Box.Center, Matrix);

        /// <summary>Whether masks or the edges of the screen hide all of it.</summary>
        public readonly bool IsCutAway => Box.Inset(-LetterOverhang).Through(Matrix).Cut(Clip).Empty;

        /// <summary>
        /// Compares placement and state, not what the visuals contain; a widget reports such a
        /// change through Redraw. A cleared slot has no node, so it differs from any real element.
        /// </summary>
        public readonly bool IsEqualTo(in VisibleElement other) =>
            ReferenceEquals(Node, other.Node)
            && Matrix == other.Matrix
            && Box == other.Box
            && Clip == other.Clip
            && Alpha == other.Alpha
            && View == other.View
            && Slide == other.Slide
            && FadeLayer == other.FadeLayer
            && Touchable == other.Touchable;
    }

    /// <summary>
    /// What an object takes over from those above it. Size is that of the parent rectangle, Shift
    /// an offset in screen space. Being a value, it can be changed for one branch without touching
    /// the siblings.
    /// </summary>
    readonly record struct InheritedState(Vector2 Size, Vector2 Shift, Box Clip, float Alpha = 1, bool Touchable = true,
        FadeLayer FadeLayer = default)
    {
        /// <summary>Movement of the growing panel around the object; null if there is none.</summary>
        public Opening? Opening { get; init; }

        public Vector2 Slide { get; init; }

        /// <summary>
        /// Adds what a node does to itself and to everything below it. Effects on the children
        /// alone are left to Within.
        /// </summary>
        public InheritedState Under(VisualNode? node)
        {
            if (node == null) return this;
            var inside = this with { Shift = Shift + node.VisualOffset + node.Sunk };
            // An opening that is still growing replaces one from further up; a finished one leaves
            // the other in force.
            if (node.Opening.OrNull() is { View.IsIdentity: false } opening) inside = inside with { Opening = opening };
            if (node.SlideIn.OrNull() is { IsWhole: true } sliding)
                inside = inside with { Slide = Slide + sliding.Offset, Alpha = Alpha * sliding.Opacity };
            if (node.Group.OrNull() is not { } group) return inside;
            inside = inside with { Alpha = inside.Alpha * group.Alpha, Touchable = Touchable && group.Touchable };
            // A Whole group fades as one picture: the layer takes the opacity and its elements
            // start again at 1. Layers don't nest, so a group inside one just multiplies Alpha.
            // With 0.5 from above and a group of 0.5, the layer gets 0.25; another group of 0.5
            // inside gives its elements Alpha 0.5, in total 0.125.
            bool apart = group.Whole && group.Alpha is > 0 and < 1 && FadeLayer.Group == 0;
            return apart ? inside with { FadeLayer = new(group.Id, inside.Alpha), Alpha = 1 } : inside;
        }

        /// <summary>Returns the state for the children of an object, without the object itself.</summary>
        public InheritedState Within(VisualNode node)
        {
            var inside = this with { Shift = Shift + node.Inner };
            return node.SlideIn.OrNull() is { IsWhole: false } sliding
                ? inside with { Slide = Slide + sliding.Offset, Alpha = Alpha * sliding.Opacity }
                : inside;
        }
    }

    /// <summary>
    /// Kept between frames. During Arrange, slots below count hold the new frame and those after it
    /// still the last one.
    /// </summary>
    VisibleElement[] all = new VisibleElement[512];
    int count;
    bool changed;
    Vector2 screen;

    /// <summary>Matrix from an object's space to the screen.</summary>
    public static Matrix3x2 Flat(Transform transform)
    {
        var world = transform.ToWorld;
        return new(world.M11, world.M12, world.M21, world.M22, world.M41, world.M42);
    }

    /// <summary>Updates the layout of all canvases. Returns whether the interface has to be drawn again.</summary>
    public bool Arrange(List<Canvas> canvases, Vector2 screen)
    {
        Sort(canvases);
        // Needed to compare the lengths and to clear the slots that are left over.
        int before = count;
        (count, changed) = (0, false);
        this.screen = screen;
        foreach (var canvas in canvases)
        {
            if (!canvas.Seen) continue;
            var parent = canvas.Object.Parent.OrNull();
            var state = new InheritedState(parent.OrNull()?.Get<Rect>()?.Size ?? Vector2.Zero, Vector2.Zero,
                new Box(0, 0, screen.X, screen.Y));
            // The walk below starts at the canvas, so the effects of the objects above it are
            // gathered here. Clip starts as the whole screen, and masks above the canvas don't
            // narrow it.
            for (; parent != null; parent = parent.Parent.OrNull()) state = state.Under(parent.Get<VisualNode>());
            Visit(canvas.Rect, state);
        }
        for (int i = count; i < before; i++) all[i] = default; // Otherwise objects that are gone would stay in memory.
        // If the last element disappears, the remaining slots are equal to before, and just the
        // count shows the change.
        return changed || count != before;
    }

    /// <param name="only">Objects that are drawn, with everything below them. If it is empty, all are drawn.</param>
    public void Draw(DrawList list, Painter painter, params ReadOnlySpan<SceneObject> only)
    {
        list.Begin();
        foreach (ref readonly var element in all.AsSpan(0, count))
        {
            if (only.IsEmpty) list.BeginObject(element.Node.Object);
            if (element.Alpha <= 0 || element.IsCutAway || !IsBelowAny(element.Node.Object, only)) continue;
            list.FadeLayer = element.FadeLayer;
            // View moves the clip area along with the picture, Slide doesn't: contents slide
            // beneath a mask that stays in place.
            if (element.View.IsIdentity && element.Slide == default)
                painter.Enter(element.Matrix, element.Clip, element.Alpha);
            else painter.Enter(element.Shown, element.Clip.Through(element.View), element.Alpha);
            foreach (var visual in element.Node.Visuals) visual.Draw(painter, element.Box);
            // The previous contents come after the object's own visuals but before its children,
            // which are later elements, so they lie behind the new contents. They need a layer of
            // their own, hence none are drawn within another layer.
            if (element.Node.SlideIn.OrNull() is not { Before: { } before } sliding || element.FadeLayer.Group != 0)
                continue;
            list.FadeLayer = new(sliding.Id, element.Alpha * sliding.OpacityBefore);
            painter.Enter(Matrix3x2.Identity, Box.Everything, 1);
            painter.Repeat(before, Matrix3x2.Identity);
        }
    }

    public void Collect(List<(SceneObject Object, Box Area, float Opacity)> found)
    {
        found.Clear();
        foreach (ref readonly var element in all.AsSpan(0, count))
        {
            // An Alpha of 0.5 in a layer of 0.25 gives 0.125.
            float opacity = element.FadeLayer.Group == 0 ? element.Alpha : element.Alpha * element.FadeLayer.Alpha;
            if (opacity > 0 && !element.IsCutAway)
                found.Add((element.Node.Object, element.Box.Through(element.Shown), opacity));
        }
    }

    /// <summary>
    /// Tests the place in the layout, without View and Slide, so a panel can be used while it still
    /// grows. Opacity plays no part.
    /// </summary>
    public SceneObject? At(Vector2 point)
    {
        for (int i = count - 1; i >= 0; i--)
        {
            ref readonly var element = ref all[i];
            if (!element.Touchable || !element.Clip.Contains(point) || !IsTouchable(element.Node)) continue;
            // A matrix that flattens the object, such as a scale of 0, has no inverse, and there
            // is no area to touch.
            if (!Matrix3x2.Invert(element.Matrix, out var inverse)) continue;
            if (element.Box.Contains(Vector2.Transform(point, inverse))) return element.Node.Object;
        }
        return null;
    }

    /// <summary>The topmost visible object whose path ends with the given one.</summary>
    public SceneObject? Find(string path)
    {
        // Climbing from each element also finds containers that draw nothing themselves, through
        // something visible inside them.
        for (int i = count - 1; i >= 0; i--)
            for (var at = all[i].Node.Object; at != null && at.Get<Rect>() != null; at = at.Parent)
                if (EndsWithPath(at, path)) return at;
        return null;
    }

    /// <summary>Centre of a visible object on the screen.</summary>
    public Vector2 CenterOf(SceneObject shown)
    {
        for (int i = 0; i < count; i++)
            if (all[i].Node.Object == shown) return all[i].Center;
        // Objects without an element, such as plain containers, get their place from the
        // transform, without the offsets of nodes.
        return Vector2.Transform(shown.Get<Rect>()?.LocalBox().Center ?? Vector2.Zero, Flat(shown.Transform));
    }

    /// <summary>The topmost back button that can be tapped now; null if there is none.</summary>
    public Button? BackButton()
    {
        // A touch at the button's centre has to end up in the button, which rules out one that is
        // covered by a panel or cut off by a mask.
        for (int i = count - 1; i >= 0; i--)
            if (all[i].Node.Object.Get<Button>() is { Back: true, Usable: true } button
                && At(all[i].Center)?.IsBelow(button.Object) == true)
            {
                return button;
            }
        return null;
    }

    static bool IsBelowAny(SceneObject shown, ReadOnlySpan<SceneObject> places)
    {
        if (places.IsEmpty) return true;
        foreach (var place in places)
            if (shown.IsBelow(place)) return true;
        return false;
    }

    /// <summary>
    /// Compares names from the end while climbing. For "Panel/Price", the object must be called
    /// Price and its parent Panel; then no slash is left and the path matches. Running out of
    /// parents first means no match.
    /// </summary>
    static bool EndsWithPath(SceneObject at, ReadOnlySpan<char> path)
    {
        for (var up = at; up != null; up = up.Parent)
        {
            int slash = path.LastIndexOf('/');
            if (!path[(slash + 1)..].SequenceEqual(up.Name)) return false;
            if (slash < 0) return true;
            path = path[..slash];
        }
        return false;
    }

    /// <summary>
    /// Without a touchable visual, a node lets the touch through to what lies behind it.
    /// </summary>
    static bool IsTouchable(VisualNode node)
    {
        foreach (var visual in node.Visuals)
            if (visual.Touchable) return true;
        return false;
    }

    /// <summary>
    /// Insertion sort in place: a list already in order costs one comparison per canvas. The Id
    /// decides between equal Orders, so their sequence can't change from frame to frame.
    /// </summary>
    static void Sort(List<Canvas> canvases)
    {
        for (int i = 1; i < canvases.Count; i++)
            for (int at = i; at > 0 && IsBehind(canvases[at], canvases[at - 1]); at--)
                (canvases[at], canvases[at - 1]) = (canvases[at - 1], canvases[at]);

        static bool IsBehind(Canvas one, Canvas other) =>
            one.Order != other.Order ? one.Order < other.Order : one.Id < other.Id;
    }

    void Visit(Rect rect, in InheritedState above)
    {
        var node = rect.Object.Get<VisualNode>();
        node.OrNull()?.FitToContent.OrNull()?.Apply();
        // Uses the size handed down instead of Rect.Size, which would ask the parents again.
        // Anchors 0 and 1 in a parent of 400 with Extra -40 give 360. FitToContent comes before
        // this, so that a size it sets counts in the same frame.
        var size = (rect.AnchorMax - rect.AnchorMin) * above.Size + rect.Extra;
        node.OrNull()?.Layout.OrNull()?.Arrange(size);

        var inside = above.Under(node) with { Size = size };
        // A SlideIn needs an element even without visuals, to carry its previous picture. Other
        // nodes merely pass their state on.
        if (node is { Visuals.Count: > 0 } or { Mask: not null } or { SlideIn: not null })
            inside = AddVisuals(rect, node, inside);

        var children = rect.Object.Children;
        // Has to follow AddVisuals, or the object itself would move with its children.
        if (node != null) inside = inside.Within(node);
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i];
            // A child with its own canvas is left out, since Arrange visits that canvas separately
            // and would otherwise add it twice. A child without a rectangle ends the branch.
            if (child.ActiveInScene && child.Get<Rect>() is { } below
                && ReferenceEquals(child.Get<VisualNode>()?.Canvas, null))
            {
                Visit(below, inside);
            }
        }
    }

    InheritedState AddVisuals(Rect rect, VisualNode node, in InheritedState inside)
    {
        var matrix = Flat(rect.Transform);
        matrix.Translation += inside.Shift;
        var box = Box.Round(inside.Size, rect.Pivot);
        var opening = inside.Opening;
        // A part that covers the screen fades in and keeps its place; growing would uncover the
        // edges.
        bool isBackground = opening != null && Covers(box.Through(matrix));
        if (node.Visuals.Count > 0 || node.SlideIn.OrNull() is { Before: not null })
            AddElement(new VisibleElement
            {
                Node = node,
                Matrix = matrix,
                Box = box,
                Clip = inside.Clip,
                Alpha = isBackground ? inside.Alpha * opening!.BackgroundOpacity : inside.Alpha,
                Touchable = inside.Touchable,
                FadeLayer = inside.FadeLayer,
                View = opening == null || isBackground ? Matrix3x2.Identity : opening.View,
                Slide = inside.Slide,
            });
        // The object's own element keeps the inherited clip; the mask narrows that of its
        // children. The negative inset widens the box: 100 units with a Margin of 8 show 116.
        return node.Mask.OrNull() is { } mask
            ? inside with { Clip = inside.Clip.Cut(box.Inset(-mask.Margin).Through(matrix)) }
            : inside;
    }

    /// <summary>Whether an area covers the whole screen.</summary>
    bool Covers(in Box area) =>
        area is { Left: <= 0, Bottom: <= 0 } && area.Right >= screen.X && area.Top >= screen.Y;

    void AddElement(in VisibleElement now)
    {
        if (count == all.Length) Array.Resize(ref all, count * 2);
        // Taken after the resize, which replaces the array; an earlier reference would write to
        // the old one.
        ref var before = ref all[count++];
        if (before.IsEqualTo(now)) return;
        changed = true;
        before = now;
    }
}
