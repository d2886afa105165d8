namespace Fablemarch.Lobby;

/// <summary>Messages that reach a player from outside the game. No service sends any here; one can be handed in: <c>--set push=WORDS</c></summary>
public static class FirebasePush
{
    static string waiting = "";

    public static void ReadOptions(Settings settings) => waiting = settings.Text("push");

    /// <summary>Shows the message that was handed in, once.</summary>
    internal static void ShowWaiting()
    {
        if (waiting == "") return;
        Receive(Lang.MSG("NOTICE"), waiting, new Dictionary<string, string>());
        waiting = "";
    }

    /// <param name="data">What stands under "Simple" is short enough to be read in passing.</param>
    public static void Receive(string title, string body, IReadOnlyDictionary<string, string> data)
    {
        if (Loop.Current.Scenes.Current.Name is "StartFlow" or "TutorialFlow") return;
        PopupAlarm.SHOW(null, title, data.GetValueOrDefault("Simple", body), isOkButton: true, action: null);
    }

    internal static void ResetStatics() => waiting = "";
}
