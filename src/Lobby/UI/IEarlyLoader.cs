namespace Fablemarch.Lobby;

/// <summary>
/// Screen that loads something before it is shown, because the first picture must contain it. It implements this in the
/// component beside its <see cref="UIView"/>.
/// </summary>
interface IEarlyLoader
{
    /// <summary>
    /// Starts to load, and returns whether that is done. Called in each frame until it is, also before OnCreate.
    /// </summary>
    /// <param name="data">Data with which the screen is opened; null if the player returns to it.</param>
    bool IsLoaded(string? data);
}
