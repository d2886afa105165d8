/*
 * Implements the partial methods through which the option "as" signs in by name alone.
 */
namespace Fablemarch.Lobby;

public sealed partial class LogInHandler
{
    static partial void ReadDeveloperName(Settings settings) => Developer = settings.Text("as");

    static partial void SignInDeveloper() => new TestLoginHandler().login(Developer, null, IsAskLoginUI: false);
}
