/*
 * Registers the developer login by index, so it replaces an earlier route under "/TestLogin".
 */
namespace Fablemarch.Server;

static partial class RequestRoutes
{
    static partial void AddDeveloperRoutes(Dictionary<string, RequestRoute> routes) =>
        routes["/TestLogin"] = new(DeveloperLoginRequests.TestLogin, loginParts) { IsCompressed = true };
}
