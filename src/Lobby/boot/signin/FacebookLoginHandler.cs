/*
 * Hands the token that PlatformLoginHandler got from the platform to one of three server requests:
 * sign in, register under a nickname, or link the guest.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>By a network of friends.</summary>
public sealed class FacebookLoginHandler : PlatformLoginHandler
{
    protected override void Login(string token, Action<ErrorCode>? failed) => FacebookLogin.Request(token, failed);

    protected override void Register(string nickname, string token) => FacebookRegister.Request(nickname, token);

    protected override void Link(string token, Action<HttpHandler> told) => GuestToFacebook.Request(token, told);
}
