/*
 * Starts the built program as a process of its own, with a Korean locale and an empty settings
 * folder, waits until it has written its settings, and reads from them which language it chose.
 */
using System.Diagnostics;
using Fablemarch.Desktop;

namespace Fablemarch.Lobby.Tests;

/// <summary>The program itself, as somebody starts it who has just unpacked it.</summary>
public sealed class ProgramTests : GameBed
{
    [Test, Platform("Linux")] // Others keep elsewhere what they speak.
    public void Whoever_opens_it_for_the_first_time_is_met_in_the_language_of_his_system()
    {
        string home = Directory.CreateTempSubdirectory("fablemarch-").FullName, settings = Path.Combine(home, "fablemarch", "SettingData.json");
        var start = new ProcessStartInfo("dotnet", [typeof(Host).Assembly.Location]) { RedirectStandardError = true };
        foreach (var (name, value) in new Dictionary<string, string>
        {
            ["LANG"] = "ko_KR.UTF-8", ["LANGUAGE"] = "", ["XDG_CONFIG_HOME"] = home, ["SDL_VIDEODRIVER"] = "offscreen", ["SDL_AUDIODRIVER"] = "dummy",
        }) start.Environment[name] = value;
        using var process = Process.Start(start)!;
        // Read while the program runs, so that a full pipe cannot block it; the text also explains
        // a failure.
        var said = process.StandardError.ReadToEndAsync();
        // An early exit ends the wait, so the file is looked for once more to tell the two cases
        // apart.
        bool isKept = SpinWait.SpinUntil(() => File.Exists(settings) || process.HasExited, TimeSpan.FromMinutes(1)) && File.Exists(settings);
        process.Kill();
        process.WaitForExit();
        Assert.That(isKept, said.Result);
        // The file is not plain JSON; it has to go through Decryption first.
        var kept = KeptJson.Read<SettingManager.SettingData>(SettingManager.Instance.Decryption(File.ReadAllText(settings)));
        Assert.That((Lang.Language)kept.local, Is.EqualTo(Lang.Language.kor));
        Directory.Delete(home, recursive: true);
    }
}
