namespace Fablemarch.Lobby;

/// <summary>
/// Sign-in with the account of a phone's platform. Computers have none, but an option can simulate it for development:
/// <c>--set platform=NAME</c> signs in as NAME. The name <c>cancel</c> simulates that the player cancels, and
/// <c>fail</c> simulates an error.
/// </summary>
public static class PlatformService
{
    const string Cancel = "cancel", Fail = "fail";

    static string Answer { get; set; } = "";

    public static bool IsThere => Answer != "";

    public static void ReadOptions(Settings settings) => Answer = settings.Text("platform");

    /// <summary>Asks the platform for the player's token.</summary>
    /// <param name="tell">Called with the player's token. The token is empty if he has cancelled, and null after an
    /// error.</param>
    public static void SignIn(Action<string?> tell) =>
        Loop.Current.Post(() => tell(Answer switch { Cancel => "", Fail => null, _ => Answer }));
}
