using System.Diagnostics;
using StbImageWriteSharp;

namespace Fablemarch.Desktop;

/// <summary>
/// Runs a scene up to a given time and saves a picture. Each frame has the same length, so the picture is the same on
/// every machine.
/// </summary>
static class Screenshot
{
    const float FrameSeconds = 1 / 30f; // Seconds of game time by which each frame advances the scene.

    /// <summary>Runs the scene and saves the pictures.</summary>
    /// <param name="moments">Seconds into the scene, in order. If there are several, the names of the files contain
    /// them.</param>
    /// <param name="started">When the program began, as a timestamp of Stopwatch.</param>
    public static void Save(GameHost host, string file, float[] moments, WindowShape size, long started)
    {
        host.SmoothEdges = true;
        host.Frame(FrameSeconds);
        host.Finish();
        double first = Stopwatch.GetElapsedTime(started).TotalMilliseconds;
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
        float time = FrameSeconds;
        foreach (float moment in moments)
        {
            for (; time < moment; time += FrameSeconds) Live(host);
            Draw(host);
            for (; host.Waits; time += FrameSeconds) Live(host); // Rather a little later than without a portrait.
            host.Draw(); // So the printed draw calls are those of the screen, without the last portrait's.
            Save(host,
                moments.Length == 1
                    ? file
                    : Path.ChangeExtension(file,
                        FormattableString.Invariant($"{moment:00.00}{Path.GetExtension(file)}")), size);
        }
        Console.WriteLine(
            FormattableString.Invariant(
                $"{file}: {host.DrawCalls} draw calls, first picture after {first:0} ms, {Environment.WorkingSet >> 20} MB"));
    }

    /// <summary>
    /// Advances the scene by one frame. If pictures are still missing, they are loaded and drawn without advancing it
    /// further, because additional frames would change a battle's decisions.
    /// </summary>
    static void Live(GameHost host)
    {
        host.Advance(FrameSeconds);
        if (host.Waits) Draw(host);
    }

    /// <summary>Draws frames without advancing the game until all pictures are loaded.</summary>
    static void Draw(GameHost host)
    {
        do host.Draw();
        while (host.Reads);
    }

    static void Save(GameHost host, string file, WindowShape size)
    {
        byte[] picture = host.Read();
        using (var stream = File.Create(file))
            new ImageWriter().WritePng(picture, size.Width, size.Height, ColorComponents.RedGreenBlue, stream);
        if (!picture.AsSpan().ContainsAnyExcept(picture[0]))
            throw new InvalidOperationException($"{file} is blank: nothing was drawn.");
    }
}
