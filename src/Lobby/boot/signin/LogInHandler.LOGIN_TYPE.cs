/*
 * Numbers the ways to sign in; HANDLER treats NONE and GAMECENTER like GUEST.
 */
namespace Fablemarch.Lobby;

public sealed partial class LogInHandler
{
    public enum LOGIN_TYPE
    {
        NONE = 0,
        GOOGLE = 1,
        FACEBOOK = 2,
        GUEST = 3,
        GAMECENTER = 4,
    }
}
