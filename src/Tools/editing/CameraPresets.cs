using System.Globalization;
using System.Text.Json;

namespace Fablemarch.Tools;

/// <summary>The presets by which battles are seen, as the makers' tools read and keep them.</summary>
public static class CameraPresets
{
    const string Folder = "camera";

    /// <returns>Null when there is no such preset, or it makes no sense.</returns>
    public static MapJsonManager.CameraData? Read(EditorFiles files, int number)
    {
        try
        {
            return files.Read(Folder, NameOf(number)) is { } text && MapJsonManager.GetCameraJsonToObject(text) is { MaxCameraFOV: > 0 } found
                ? found
                : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Changes some of a preset and leaves the rest as it is. A new one begins with what another has.</summary>
    /// <returns>What is kept now; null when nothing was.</returns>
    public static MapJsonManager.CameraData? Change(EditorFiles files, int number, int other, Action<MapJsonManager.CameraData> change)
    {
        if (Read(files, number) is not { } preset)
        {
            if (files.Names(Folder).Contains(NameOf(number)))
            {
                EditorFiles.Tell("MAKING_NOT_READ"); // Somebody may still make sense of it.
                return null;
            }
            preset = Read(files, other) ?? new();
        }
        change(preset);
        return files.Write(Folder, NameOf(number), JsonSerializer.Serialize(preset)) ? preset : null;
    }

    static string NameOf(int number) => string.Create(CultureInfo.InvariantCulture, $"camera_{number}");
}
