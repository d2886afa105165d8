namespace Fablemarch.Tools;

/// <summary>
/// Renderer without a window. It collects the data for each picture like the real renderer, but draws nothing.
/// </summary>
public sealed class NullRenderer
{
    const float AspectRatio = 16 / 9f;

    readonly Loop loop;
    readonly Quads quads = new();

    public NullRenderer(Loop loop) => (this.loop, loop.View.HasWindow) = (loop, true);

    public void Render()
    {
        Interface.Get(loop).Draw();
        foreach (var camera in loop.View.Cameras)
        {
            (camera.Picture as StillPicture)?.Finish();
            loop.View.Fill(quads, camera, AspectRatio);
            foreach (var figure in loop.View.Figures)
                if (figure.IsSeenBy(camera, AspectRatio)) _ = figure.Bones;
        }
    }
}
