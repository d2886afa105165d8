namespace Fablemarch.Server;

/// <summary>
/// Thrown by a handler to refuse a request. Nothing is saved, and the game shows the message for the error code.
/// </summary>
sealed class RequestRefusedException(ErrorCode code, object? about = null) : Exception($"{(int)code} {code}")
{
    public ErrorCode Code { get; } = code;

    /// <summary>Additional data for the game's message, such as a missing amount.</summary>
    public object? About { get; } = about;
}
