namespace Fablemarch.Lobby;

/// <summary>
/// What a phone's platform does for its players. This machine has none; for development a stand-in answers as it is told:
/// <c>--set platform=NAME</c> signs in as NAME, <c>cancel</c> and <c>fail</c> do what they say.
/// </summary>
public static class PlatformService
{
    const string Cancel = "cancel", Fail = "fail";

    static string Answer { get; set; } = "";

    public static bool IsThere => Answer != "";

    public static void ReadOptions(Settings settings) => Answer = settings.Text("platform");

    /// <param name="tell">Gets the player's token: empty when he has changed his mind, null when it failed.</param>
    public static void SignIn(Action<string?> tell) => Loop.Current.Post(() => tell(Answer switch { Cancel => "", Fail => null, _ => Answer }));
}
