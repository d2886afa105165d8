using System.Diagnostics;
using StbImageWriteSharp;

namespace Fablemarch.Desktop;

/// <summary>Runs a scene to its moment in even steps, so that the same picture comes out on every machine, and saves it.</summary>
static class Screenshot
{
    const float Step = 1 / 30f;

    /// <param name="moments">One after the other. Several pictures take the moment into their names.</param>
    /// <param name="started">When the program began, as Stopwatch counts.</param>
    public static void Save(GameHost host, string file, float[] moments, WindowShape size, long started)
    {
        host.SmoothEdges = true;
        host.Frame(Step);
        host.Finish();
        double first = Stopwatch.GetElapsedTime(started).TotalMilliseconds;
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
        float time = Step;
        foreach (float moment in moments)
        {
            for (; time < moment; time += Step) Live(host);
            Draw(host);
            for (; host.Waits; time += Step) Live(host); // Rather a little later than without somebody's face.
            host.Draw(); // The calls that are told are those of the screen, without the last portrait's.
            Save(host, moments.Length == 1 ? file : Path.ChangeExtension(file, FormattableString.Invariant($"{moment:00.00}{Path.GetExtension(file)}")), size);
        }
        Console.WriteLine(
            FormattableString.Invariant($"{file}: {host.DrawCalls} draw calls, first picture after {first:0} ms, {Environment.WorkingSet >> 20} MB"));
    }

    /// <summary>Portraits are drawn one a frame, as in a window. Every frame takes its time, also for a picture: a fight decides
    /// something in each, and one more would make it another fight.</summary>
    static void Live(GameHost host)
    {
        host.Advance(Step);
        if (host.Waits) Draw(host);
    }

    /// <summary>With all that is still read from files.</summary>
    static void Draw(GameHost host)
    {
        do host.Draw();
        while (host.Reads);
    }

    static void Save(GameHost host, string file, WindowShape size)
    {
        byte[] picture = host.Read();
        using (var stream = File.Create(file)) new ImageWriter().WritePng(picture, size.Width, size.Height, ColorComponents.RedGreenBlue, stream);
        if (!picture.AsSpan().ContainsAnyExcept(picture[0])) throw new InvalidOperationException($"{file} is blank: nothing was drawn.");
    }
}
