namespace Fablemarch.Server;

/// <summary>
/// Thrown if a file of the game's content can't be read. It isn't an <see cref="IOException"/>, because that means that
/// the accounts can't be saved.
/// </summary>
sealed class ContentMissingException(string message, Exception? fault = null)
    : Exception($"The server needs the game's content. {message}", fault);
