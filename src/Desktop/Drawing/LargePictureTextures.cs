namespace Fablemarch.Desktop;

/// <summary>
/// Textures for large pictures. Those that are no longer visible are deleted when the screen changes.
/// </summary>
sealed unsafe class LargePictureTextures(Gpu gpu, PictureFiles files)
{
    readonly Dictionary<LargePicture, uint> known = [];

    public uint Of(LargePicture picture) =>
        known.TryGetValue(picture, out uint texture) ? texture : known[picture] = Load(picture);

    /// <summary>
    /// Copies a loaded picture of a new screen to the graphics card. Returns whether all large pictures of the screen
    /// are there. PERF: only one picture in each call, because it can take 10 ms.
    /// </summary>
    public bool Prepare(ReadOnlySpan<DrawRun> shown)
    {
        LargePicture? next = null;
        bool all = true;
        foreach (var run in shown)
        {
            if (run.Live is not LargePicture picture || known.ContainsKey(picture)) continue;
            all = false;
            if (files.Request(picture.File)) next ??= picture;
        }
        if (next != null) Of(next);
        return all;
    }

    public void KeepOnly(ReadOnlySpan<DrawRun> shown)
    {
        foreach (var (picture, texture) in known)
        {
            bool used = false;
            foreach (var run in shown) used |= ReferenceEquals(picture, run.Live);
            if (used) continue;
            gpu.Gl.DeleteTexture(texture);
            known.Remove(picture);
        }
    }

    uint Load(LargePicture picture)
    {
        // Needs no mipmaps: it is loaded at about the size at which it is drawn.
        using var pixels = files.Take(picture.File);
        int width = pixels.Width >> picture.Halved, height = pixels.Height >> picture.Halved;
        return gpu.CreateTexture(width, height, new ReadOnlySpan<byte>(pixels.At(picture.Halved), width * height * 4));
    }
}
