/*
 * Overrides the steps of PlatformLoginHandler that need a server request, handing the token on
 * unchanged to the Facebook requests for signing in, registering and linking a guest.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Signs in with the account of a social network.</summary>
public sealed class FacebookLoginHandler : PlatformLoginHandler
{
    protected override void Login(string token, Action<ErrorCode>? failed) => FacebookLogin.Request(token, failed);

    protected override void Register(string nickname, string token) => FacebookRegister.Request(nickname, token);

    protected override void Link(string token, Action<HttpHandler> callback) =>
        GuestToFacebook.Request(token, callback);
}
