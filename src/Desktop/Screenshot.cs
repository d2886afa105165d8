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
        host.DrawAside(size.Width, size.Height);
        host.SmoothEdges = true;
        host.Frame(FrameSeconds);
        host.Finish();
        double first = Stopwatch.GetElapsedTime(started).TotalMilliseconds;
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
        float time = FrameSeconds;
        foreach (float moment in moments)
        {
            for (; time < moment; time += FrameSeconds) Advance(host);
            if (Loop.Current.Ended) return; // A scene has refused an option.
            Draw(host);
            // A portrait that is still missing is drawn before the picture is saved, while time stands still.
            while (host.Waits)
            {
                host.Advance(0);
                Draw(host);
            }
            host.Draw(); // Otherwise, the printed number of draw calls would include those of the last portrait.
            Save(host, moments.Length == 1 ? file : AddMoment(file, moment), size);
        }
        Console.WriteLine(
            FormattableString.Invariant(
                $"{file}: {host.DrawCalls} draw calls, first picture after {first:0} ms, {Environment.WorkingSet >> 20} MB"));
    }

    /// <summary>
    /// Advances the scene by one frame. If pictures are still missing, they are loaded and drawn without advancing it
    /// further, because additional frames would change a battle's decisions.
    /// </summary>
    static void Advance(GameHost host)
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

    /// <summary>Returns the name of the file for one of several moments, such as duel.04.50.png.</summary>
    static string AddMoment(string file, float moment) =>
        Path.ChangeExtension(file, FormattableString.Invariant($"{moment:00.00}{Path.GetExtension(file)}"));

    static void Save(GameHost host, string file, WindowShape size)
    {
        byte[] picture = host.Read();
        using (var stream = File.Create(file))
            new ImageWriter().WritePng(picture, size.Width, size.Height, ColorComponents.RedGreenBlue, stream);
        if (!picture.AsSpan().ContainsAnyExcept(picture[0]))
            throw new InvalidOperationException($"{file} is blank: nothing was drawn.");
    }
}
