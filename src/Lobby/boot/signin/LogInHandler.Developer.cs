/*
 * Reads a name from the setting "as" and signs in through TestLoginHandler.
 */
namespace Fablemarch.Lobby;

public sealed partial class LogInHandler
{
    static partial void HearName(Settings settings) => Developer = settings.Text("as");

    static partial void EnterNamed() => new TestLoginHandler().login(Developer, null, IsAskLoginUI: false);
}
