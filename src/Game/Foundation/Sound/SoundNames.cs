using System.Text.Json;

namespace Fablemarch.Game;

/// <summary>Finds the sound file for a name. Several units share a voice, and some events share a sound.</summary>
public sealed class SoundNames
{
    const string List = "sounds/sounds.json";

    readonly Sounds sounds;
    readonly Dictionary<string, string> music, voices, moments;
    readonly Dictionary<string, string?> found = [];

    SoundNames(Sounds sounds, JsonElement list)
    {
        this.sounds = sounds;
        Dictionary<string, string> Table(string name) =>
            list.GetProperty(name).Deserialize<Dictionary<string, string>>()!;
        music = Table("music");
        voices = Table("voices");
        moments = Table("moments");
    }

    public static void RegisterLoader(Loop loop) =>
        loop.Assets.RegisterLoader(name =>
            name == List ? new SoundNames(loop.Sounds, JsonDocument.Parse(loop.Assets.Text(List)!).RootElement) : null);

    public static SoundNames Of(Loop loop) => loop.Assets.Load<SoundNames>(List)!;

    public IEnumerable<string> Music => music.Keys;

    /// <summary>Names of all figures that have recorded voices.</summary>
    public IEnumerable<string> Speakers => voices.Keys;

    /// <summary>Path of the sound file in the content, without extension; null if the sound doesn't exist.</summary>
    public string? Find(string name, string folder)
    {
        if (found.TryGetValue(name, out string? known)) return known;
        return found[name] = FileOf(name, folder) is { } file && Exists(file) ? file : null;
    }

    bool Exists(string file) => sounds.LengthOf(file) > 0;

    /// <summary>Returns the sound file for a name, or null.</summary>
    string? FileOf(string name, string folder)
    {
        if (folder == "BackGroundSound/")
            return music.TryGetValue(name, out string? piece) ? $"sounds/music/{piece}" : null;
        return Voice(name) ?? $"sounds/effects/{name}";
    }

    /// <summary>
    /// Finds the sound file of a voice by a name like "come_joan" or "casting_joan_2", which consists of event, figure
    /// and number. With a skin, as in "cheer_joan_12", the voice of the plain figure is used.
    /// </summary>
    string? Voice(string name)
    {
        string[] parts = name.Split('_');
        if (parts.Length < 2 || !voices.TryGetValue(parts[1], out string? speaker)) return null;
        string moment = parts[0], which = parts.Length > 2 ? parts[^1] : "";
        if (which != "" && moments.TryGetValue($"{moment}_{which}", out string? same))
            (moment, which) = (same.Split('_')[0], same.Split('_')[1]);
        string file = $"sounds/voices/{speaker}/{moment}_{speaker}";
        return which != "" && $"{file}_{which}" is var variant && Exists(variant) ? variant : file;
    }
}
