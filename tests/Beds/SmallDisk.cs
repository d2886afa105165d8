using System.Diagnostics;

namespace Fablemarch.Tests;

/// <summary>
/// Runs a server whose accounts are on a disk with 3 MB. Only Linux allows this without special rights; on other
/// systems the test is ignored.
/// </summary>
public sealed class SmallDisk : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("fablemarch-");
    readonly Process server;

    public SmallDisk()
    {
        const string mount = "mount -t tmpfs -o size=3m none \"$0\" && exec dotnet \"$1\"";
        if (!OperatingSystem.IsLinux()) Assert.Ignore("Not run: only Linux has small disks for everybody.");
        var start = new ProcessStartInfo("unshare",
            ["--user", "--map-root-user", "--mount", "sh", "-c", mount, folder.FullName,
                Path.Combine(AppContext.BaseDirectory, "Fablemarch.Server.dll")]) { RedirectStandardOutput = true };
        start.Environment["XDG_CONFIG_HOME"] = folder.FullName;
        server = Process.Start(start)!;
        if (server.StandardOutput.ReadLine() is not { } firstLine)
        {
            Dispose();
            Assert.Ignore("Not run: this system lets nobody mount a small disk of his own.");
            return;
        }
        Address = firstLine.Split(' ')[4].TrimEnd(';');
        _ = server.StandardOutput.ReadToEndAsync(); // The server would block when the buffer of its output is full.
    }

    public string Address { get; } = "";

    /// <summary>File that fills the disk, in the file system of the server process.</summary>
    string Ballast => $"/proc/{server.Id}/root{folder.FullName}/ballast";

    public void Fill()
    {
        using var file = new FileStream(Ballast, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        try
        {
            while (true) file.Write(new byte[1024]);
        }
        catch (IOException)
        {
            // The disk is full.
        }
    }

    public void Free() => File.Delete(Ballast);

    public void Dispose()
    {
        server.Kill();
        server.WaitForExit();
        server.Dispose();
        folder.Delete(recursive: true);
    }
}
