namespace Fablemarch.Desktop;

/// <summary>Textures for large pictures. Those that are no longer visible are deleted when the screen changes.</summary>
sealed unsafe class LargePictureTextures(Gpu gpu, PictureFiles files)
{
    readonly Dictionary<LargePicture, uint> known = [];

    public uint Of(LargePicture picture) => known.TryGetValue(picture, out uint texture) ? texture : known[picture] = Load(picture);

    /// <summary>Whether all large pictures of a screen are loaded.</summary>
    public bool AreRead(ReadOnlySpan<DrawRun> shown)
    {
        bool all = true;
        foreach (var run in shown)
            if (run.Live is LargePicture picture && !known.ContainsKey(picture)) all &= files.IsRead(picture.File);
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
        using var pixels = files.Take(picture.File); // Needs no mipmaps: it is loaded at about the size at which it is drawn.
        uint texture = gpu.Texture(pixels.Width >> picture.Halved, pixels.Height >> picture.Halved,
            new ReadOnlySpan<byte>(pixels.At(picture.Halved), (pixels.Width >> picture.Halved) * (pixels.Height >> picture.Halved) * 4));
        return texture;
    }
}
