using System.Globalization;
using System.Text.Json;

namespace Fablemarch.Tools;

/// <summary>Reads and changes the camera presets of battles.</summary>
public static class CameraPresets
{
    const string Folder = "camera";

    /// <summary>Reads a camera preset.</summary>
    /// <returns>Null if there is no such preset, or if it isn't valid.</returns>
    public static MapJsonManager.CameraData? Read(EditorFiles files, int number)
    {
        try
        {
            return files.Read(Folder, NameOf(number)) is { } text
                && MapJsonManager.GetCameraJsonToObject(text) is { MaxCameraFOV: > 0 } found
                ? found
                : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>
    /// Changes some values of the camera preset with the given number and saves it. If there is no such preset yet, it
    /// begins as a copy of the other one.
    /// </summary>
    /// <returns>The preset as it was saved; null if it wasn't.</returns>
    public static MapJsonManager.CameraData? Change(EditorFiles files, int number, int other,
        Action<MapJsonManager.CameraData> change)
    {
        if (Read(files, number) is not { } preset)
        {
            if (files.Names(Folder).Contains(NameOf(number)))
            {
                // The damaged file isn't overwritten, because it may be possible to repair it.
                EditorFiles.Tell("MAKING_NOT_READ");
                return null;
            }
            preset = Read(files, other) ?? new();
        }
        change(preset);
        return files.Write(Folder, NameOf(number), JsonSerializer.Serialize(preset)) ? preset : null;
    }

    static string NameOf(int number) => string.Create(CultureInfo.InvariantCulture, $"camera_{number}");
}
