namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Base class of requests that the player doesn't wait for: they only read, or the game has sent them by itself, or
/// their sender remembers what the player changes meanwhile. During all other requests, controls are locked, see
/// <see cref="ControlLock"/>.
/// </summary>
public abstract class BackgroundRequest : HttpHandler;
