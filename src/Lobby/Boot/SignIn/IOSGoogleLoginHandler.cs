/*
 * Overrides the same three steps as FacebookLoginHandler with Google requests; failures of Login
 * reach the caller through the callback, whereas Register takes none.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Signs in with the account of the phone's platform.</summary>
public sealed class IOSGoogleLoginHandler : PlatformLoginHandler
{
    protected override void Login(string token, Action<ErrorCode>? failed) => GoogleLogin.Request(token, failed);

    protected override void Register(string nickname, string token) => GoogleRegister.Request(nickname, token);

    protected override void Link(string token, Action<HttpHandler> callback) => GuestToGoogle.Request(token, callback);
}
