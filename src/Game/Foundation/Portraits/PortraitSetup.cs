namespace Fablemarch.Game;

/// <summary>
/// Photo setup for a portrait: a figure in front of a camera of its own, far away from the visible world.
/// </summary>
sealed class PortraitSetup
{
    /// <summary>
    /// The outline of speakers is so many times as wide as usual. In the small picture, it then looks like that of the
    /// heroes on the field.
    /// </summary>
    const float SpeakerOutline = 3.4f;

    /// <summary>Degrees by which the figure is turned to its right, so that its face looks three-dimensional.</summary>
    const float Turn = 18;

    readonly SceneObject studio;
    readonly PortraitCrop crop;
    readonly Vector3 head; // Bone of the head, or the middle of the face that the picture shows elsewhere.

    /// <summary>Height of the visible part if the picture shows a face that isn't on the bone of the head.</summary>
    readonly float? faceHeight;

    readonly float free;
    float shape, room; // Of the picture: width divided by height, and size relative to the frame around the figure.
    Framing usual, now, goal;
    string fitted = ""; // Name of the clip into whose space the camera has moved.

    /// <summary>
    /// Centre and size of a figure without a head, such as a weapon; null for other figures. Its origin is the hand
    /// that holds it, not the ground.
    /// </summary>
    readonly (Vector3 Middle, Vector3 Size)? thing;

    /// <param name="room">Size of the picture relative to the frame around the figure.</param>
    /// <param name="free">Size of the space that nothing covers, relative to the frame around the figure.</param>
    public PortraitSetup(Loop loop, Vector3 place, Model model, PortraitCrop crop, string clip, LivePicture picture,
        float room, float free)
    {
        this.free = free;
        studio = new SceneObject("Portrait", loop.Scenes.Persistent) { Layer = loop.Layers["portrait"] };
        studio.Transform.Position = place;
        var sitter = new SceneObject(model.Name, studio);
        bool isThing = !model.HasBone("head");
        var (low, top) = isThing ? MeasureBounds(model) : default;
        var reach = (top - low) * model.Size;
        bool isEdgeOn = isThing && reach.Z > reach.X;
        sitter.Transform.Euler = new(0, 180 + Turn + (isEdgeOn ? 90 : 0), 0);
        if (isThing)
            thing = (Vector3.Transform((low + top) / 2 * model.Size, sitter.Transform.ToWorld),
                isEdgeOn ? new(reach.Z, reach.Y, reach.X) : reach);
        Figure = sitter.Add<Figure>();
        Figure.Model = model;
        (Figure.Shadow, Figure.Posing) = (crop == PortraitCrop.Whole && !isThing, picture is StillPicture);
        // Speakers stand in front of any scenery, even of their own colour.
        if (crop == PortraitCrop.Half && picture is StillPicture)
            (Figure.OutlineColor, Figure.OutlineWidth) = (Interface.Get(loop).Palette["ink"], SpeakerOutline);
        var player = sitter.Add<ClipPlayer>();
        _ = player.Play(clip) ?? player.Play("idle");

        Camera = new SceneObject("Camera", studio).Add<Camera>();
        (Camera.Layers, Camera.FieldOfView) = (loop.Layers.Mask("portrait"), 30);
        this.crop = crop;
        head = model.HasBone("head") ? Figure.At("head") : place + new Vector3(0, model.Height * model.Size * 0.7f, 0);
        if (model.Face is var (face, high) && crop is PortraitCrop.Face or PortraitCrop.Bust)
        {
            const float Bust = 1.5f; // Height of a bust, relative to that of a face.
            head = Vector3.Transform(face * model.Size, sitter.Transform.ToWorld);
            faceHeight = high * model.Size * (crop == PortraitCrop.Bust ? Bust : 1);
        }
        AimCamera(picture, room);
    }

    public Figure Figure { get; }

    public Camera Camera { get; }

    public void End()
    {
        if (studio != null) studio.Destroy();
    }

    /// <summary>Points the camera at the part of the figure that the portrait shows.</summary>
    /// <param name="room">Size of the picture relative to the frame around the figure.</param>
    public void AimCamera(LivePicture picture, float room)
    {
        Camera.Picture = picture;
        // PERF: without a window, no picture is drawn, and the figure's mesh isn't built.
        if (!studio.Loop.View.HasWindow) return;
        var model = Figure.Model!;
        float size = model.Size, whole = model.Height * size, half = Half(whole, size);
        float floor = studio.Transform.Position.Y;
        (float middle, float high) = crop switch
        {
            PortraitCrop.Face or PortraitCrop.Bust when faceHeight is { } face => (head.Y, face),
            PortraitCrop.Face => (head.Y + 0.30f * size, 0.95f * size),
            PortraitCrop.Bust => (head.Y + 0.12f * size, 1.45f * size),
            PortraitCrop.Half => (floor + whole * 1.04f - half / 2, half),
            _ => (floor + whole * 0.49f, whole * 1.08f),
        };
        (shape, this.room) = (picture.Width / (float)picture.Height, room);
        float wide = crop == PortraitCrop.Whole ? MathF.Max(whole * 0.8f, Span(model) * size / room) : high;
        if (thing is var (center, reach))
        {
            middle = center.Y;
            high = reach.Y * 1.08f;
            wide = reach.X * 1.03f + reach.Z * 0.33f;
        }
        usual = new(high, middle, MathF.Max(high, wide / shape), Aside: 0);
        Fit();
    }

    /// <summary>Moves the camera at once after the figure has put on or taken up something else.</summary>
    public void Fit()
    {
        fitted = "";
        Follow(1);
    }

    /// <summary>
    /// Moves the camera nearer to the place from which everything that the figure holds, wears and raises in its
    /// present clip is visible.
    /// </summary>
    /// <param name="share">Share of the way. 1 for the whole way.</param>
    public void Follow(float share)
    {
        const float Tolerance = 0.001f; // Difference that isn't visible, relative to the frame.
        if (!studio.Loop.View.HasWindow) return;
        string clip = Figure.Object.Get<ClipPlayer>()!.PlayingOn(0)?.Name ?? "idle";
        if (fitted != clip) (fitted, goal) = (clip, Fit(usual, clip));
        if (now == goal) return;
        now = share >= 1 || MathF.Abs(now.Size - goal.Size) + MathF.Abs(now.Aside - goal.Aside) < usual.Size * Tolerance
            ? goal
            : goal with
            {
                Size = float.Lerp(now.Size, goal.Size, share),
                Aside = float.Lerp(now.Aside, goal.Aside, share),
            };
        PlaceCamera(now);
    }

    /// <summary>
    /// Returns a frame into which the whole figure fits during a clip. Those that are wider at one side move aside
    /// before they become smaller. Raised poles may be cut off, because the figure would become too small.
    /// </summary>
    Framing Fit(Framing frame, string clip)
    {
        const float AboveHead = 1.04f; // Factor for the figure's height, so that it doesn't touch the edge.
        const float Largest = 1.65f; // Largest size of the frame, relative to the usual one.
        if (crop != PortraitCrop.Whole || thing != null || Camera.Picture is StillPicture) return frame;
        var model = Figure.Model!;
        var (low, top) = model.MeasureClip(clip, -Turn * (MathF.PI / 180), Figure.HiddenPiece);
        (low, top) = (low * model.Size, top * model.Size);
        using var things = studio.Loop.RentList<Figure>();
        Figure.Object.CollectBelow(things);
        foreach (var held in things)
        {
            if (held.BoneAttachment == null) continue;
            var (lowest, highest) = held.MeasurePose();
            var place = studio.Transform.Position;
            (low, top) = (Vector3.Min(low, lowest - place), Vector3.Max(top, highest - place));
        }
        float middle = head.X - studio.Transform.Position.X, floor = studio.Transform.Position.Y;
        float left = middle - low.X, right = top.X - middle;
        float high = floor + top.Y * AboveHead - (frame.Middle - frame.Height / 2);
        float size = MathF.Max(high / ((1 + free) / 2), (left + right) / (shape * free));
        size = Math.Clamp(size, frame.Size, frame.Size * Largest);
        float half = size * shape * free / 2;
        float aside = right > half ? right - half : MathF.Min(0, half - left);
        return frame with { Size = size, Aside = aside };
    }

    void PlaceCamera(Framing frame)
    {
        float seen = frame.Size * room;
        float away = seen / 2 / MathF.Tan(15 * MathF.PI / 180) + (thing?.Size.Z ?? 0) / 2;
        float middle = frame.Middle;
        // A figure that needs more room for its wings still stands at the bottom.
        if (room > 1 && thing == null) middle += (frame.Size - frame.Height) / 2;
        float depth = faceHeight == null ? studio.Transform.Position.Z : head.Z;
        var aim = new Vector3((thing?.Middle.X ?? head.X) + frame.Aside, middle, depth);
        Camera.Transform.Position = aim + new Vector3(0, away * 0.07f, -away);
        Camera.LookAt(aim);
    }

    /// <summary>
    /// Height of the visible part in a half portrait, from the hat to the hips. For large figures it is larger.
    /// </summary>
    static float Half(float whole, float size) => MathF.Max(1.8f * size, whole * 0.85f);

    /// <summary>Width of the figure, including wings and scarves.</summary>
    static float Span(Model model)
    {
        var (low, top) = MeasureBounds(model);
        return MathF.Max(-low.X, top.X) * 2.1f;
    }

    /// <summary>Returns the lowest and the highest corner of a model.</summary>
    static (Vector3 Low, Vector3 Top) MeasureBounds(Model model)
    {
        var (low, top) = (Vector3.Zero, Vector3.Zero);
        foreach (var vertex in model.Vertices)
            (low, top) = (Vector3.Min(low, vertex.Pos), Vector3.Max(top, vertex.Pos));
        return (low, top);
    }

    /// <summary>The visible part of the studio.</summary>
    /// <param name="Height">Height of the shown part of the figure.</param>
    /// <param name="Middle">Height of its middle above the studio's origin.</param>
    /// <param name="Size">Height of the frame, which also has room for the figure's width.</param>
    /// <param name="Aside">Distance by which the camera stands to the right of the head.</param>
    readonly record struct Framing(float Height, float Middle, float Size, float Aside);
}
