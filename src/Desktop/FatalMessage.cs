using SDL;
using static SDL.SDL3;

namespace Fablemarch.Desktop;

/// <summary>Why there is no game. Whoever has double-clicked it sees no terminal, and what he would read it in may be what is missing.</summary>
static unsafe class FatalMessage
{
    const string English = "en";

    static readonly Dictionary<string, (string Missing, string Stopped)> said = new()
    {
        [English] = ("Something is missing here. Please unpack the game again.", "Fablemarch had to stop. What happened stands in this file:"),
        ["es"] = ("Aquí falta algo. Vuelve a descomprimir el juego.", "Fablemarch ha tenido que cerrarse. Lo ocurrido está en este archivo:"),
        ["ja"] = ("足りないものがあります。もう一度ゲームを展開してください。", "Fablemarchは終了しました。何が起きたかはこのファイルにあります："),
        ["ko"] = ("빠진 것이 있습니다. 게임의 압축을 다시 풀어 주세요.", "Fablemarch가 멈췄습니다. 무슨 일이 있었는지 이 파일에 적혀 있습니다:"),
        ["zh"] = ("缺少一些文件。请重新解压游戏。", "Fablemarch 已停止运行。详情请见此文件："),
    };

    public static string Missing => Both(words => words.Missing);

    /// <param name="why">For the terminal.</param>
    /// <param name="box">For a player, who waits for a window; none where nobody does.</param>
    /// <returns>What the program ends with.</returns>
    public static int Show(string why, string? box)
    {
        Console.Error.WriteLine(why);
        if (box != null) SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, GameWindow.Title, box, null);
        return 2;
    }

    /// <summary>Leaves something to send to those who can mend it.</summary>
    /// <param name="isOpen">Whether there was a game to see: before that, hardly anything but its content can be wrong.</param>
    public static void Show(Exception fault, bool isOpen)
    {
        string place = Path.Combine(FileInOutput.Folder, "fault.txt");
        try
        {
            Directory.CreateDirectory(FileInOutput.Folder);
            File.WriteAllText(place, $"{LogFile.Heading}\n{fault}\n");
        }
        catch (Exception full) when (full is IOException or UnauthorizedAccessException)
        {
            place = fault.Message;
        }
        Show(fault.Message, isOpen ? $"{Both(words => words.Stopped)}\n\n{place}" : Missing);
    }

    /// <summary>In the player's language and, because a bare system may have no letters for that, in English.</summary>
    static string Both(Func<(string Missing, string Stopped), string> choose)
    {
        string own = HasLetters && DeviceMonitor.Language() is { } spoken && said.ContainsKey(spoken) ? spoken : English;
        return own == English ? choose(said[own]) : $"{choose(said[own])}\n{choose(said[English])}";
    }

    /// <summary>On Linux only a box by Zenity is written in the desk's own letters; elsewhere the oldest fonts of the screen make a riddle of Korean.</summary>
    static bool HasLetters => !OperatingSystem.IsLinux()
        || (Environment.GetEnvironmentVariable("PATH") ?? "").Split(':').Any(static folder => File.Exists(Path.Combine(folder, "zenity")));
}
