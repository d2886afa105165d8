using SDL;
using static SDL.SDL3;

namespace Fablemarch.Desktop;

/// <summary>
/// Shows a message box with the reason why the game can't start or continue. The game's own texts aren't used, because
/// their files may be missing.
/// </summary>
static unsafe class FatalMessage
{
    const string English = "en";

    static readonly Dictionary<string, (string Missing, string Stopped, string Undrawn)> texts = new()
    {
        [English] = ("Something is missing here. Please unpack the game again.",
            "Fablemarch had to stop. What happened stands in this file:",
            "Fablemarch cannot draw here. It needs a screen, and a graphics driver with OpenGL 3.3."),
        ["es"] = ("Aquí falta algo. Vuelve a descomprimir el juego.",
            "Fablemarch ha tenido que cerrarse. Lo ocurrido está en este archivo:",
            "Fablemarch no puede dibujar aquí. Necesita una pantalla y un controlador gráfico con OpenGL 3.3."),
        ["ja"] = ("足りないものがあります。もう一度ゲームを展開してください。", "Fablemarchは終了しました。何が起きたかはこのファイルにあります：",
            "このパソコンでは画面を表示できません。ディスプレイと、OpenGL 3.3に対応したグラフィックドライバーが必要です。"),
        ["ko"] = ("빠진 것이 있습니다. 게임의 압축을 다시 풀어 주세요.", "Fablemarch가 멈췄습니다. 무슨 일이 있었는지 이 파일에 적혀 있습니다:",
            "여기서는 화면을 그릴 수 없습니다. 모니터와 OpenGL 3.3을 지원하는 그래픽 드라이버가 필요합니다."),
        ["zh"] = ("缺少一些文件。请重新解压游戏。", "Fablemarch 已停止运行。详情请见此文件：",
            "无法在这里显示画面。游戏需要显示器，以及支持 OpenGL 3.3 的显卡驱动。"),
    };

    public static string Missing => Both(words => words.Missing);

    /// <summary>Says that the system can't open a window to draw in, and what the game needs.</summary>
    public static string Undrawn => Both(words => words.Undrawn);

    /// <summary>Shows the reason, and returns the exit code of the program.</summary>
    /// <param name="why">Text for the terminal.</param>
    /// <param name="box">Text for a message box, if a player waits for a window; else null.</param>
    /// <returns>Exit code of the program.</returns>
    public static int Show(string why, string? box)
    {
        Console.Error.WriteLine(why);
        if (box != null)
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, GameWindow.Title, box, null);
        return 2;
    }

    /// <summary>Writes the exception to a file for the developers, and tells the player where the file is.</summary>
    /// <param name="isOpen">Whether the game was already visible. Before that, hardly anything but its content can be
    /// wrong.</param>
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
        Show(fault.Message, Explain(place, isOpen));
    }

    /// <summary>Text for the player about an exception that has ended the game.</summary>
    /// <param name="place">Path of the file that describes it.</param>
    internal static string Explain(string place, bool isOpen) =>
        isOpen ? $"{Both(words => words.Stopped)}\n\n{place}" : Missing;

    /// <summary>
    /// A text in the player's language followed by English, because the system may lack the characters of that
    /// language.
    /// </summary>
    static string Both(Func<(string Missing, string Stopped, string Undrawn), string> choose)
    {
        string own = HasLetters && DeviceMonitor.Language() is { } spoken && texts.ContainsKey(spoken)
            ? spoken
            : English;
        return own == English ? choose(texts[own]) : $"{choose(texts[own])}\n{choose(texts[English])}";
    }

    /// <summary>
    /// Whether message boxes can show the characters of all languages. On Linux only those of Zenity can.
    /// </summary>
    static bool HasLetters
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return true;
            string path = Environment.GetEnvironmentVariable("PATH") ?? "";
            return path.Split(':').Any(static folder => File.Exists(Path.Combine(folder, "zenity")));
        }
    }
}
