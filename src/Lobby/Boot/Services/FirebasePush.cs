namespace Fablemarch.Lobby;

/// <summary>Push messages. No service sends any, but an option can simulate one: <c>--set push=TEXT</c></summary>
public static class FirebasePush
{
    static string waiting = "";

    public static void ReadOptions(Settings settings) => waiting = settings.Text("push");

    /// <summary>Shows the simulated push message from the option <c>push</c>, once.</summary>
    internal static void ShowWaiting()
    {
        if (waiting == "") return;
        Receive(Lang.MSG("NOTICE"), waiting, new Dictionary<string, string>());
        waiting = "";
    }

    /// <summary>Shows a push message as a notice.</summary>
    /// <param name="data">May contain a shorter text with the key "Simple", which is then shown.</param>
    public static void Receive(string title, string body, IReadOnlyDictionary<string, string> data)
    {
        if (Loop.Current.Scenes.Current.Name is "StartFlow" or "TutorialFlow") return;
        PopupAlarm.SHOW(null, title, data.GetValueOrDefault("Simple", body), isOkButton: true, action: null);
    }

    internal static void ResetStatics() => waiting = "";
}
