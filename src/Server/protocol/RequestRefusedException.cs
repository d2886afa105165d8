namespace Fablemarch.Server;

/// <summary>Thrown by a handler to refuse a request. Nothing is saved, and the game shows the message for the error code.</summary>
sealed class RequestRefusedException(ErrorCode code, object? about = null) : Exception($"{(int)code} {code}")
{
    public ErrorCode Code { get; } = code;

    /// <summary>Line for the server's log; null for refusals that occur in normal play.</summary>
    public string? LogLine { get; init; }

    /// <summary>Additional data for the game's message, such as a missing amount.</summary>
    public object? About { get; } = about;
}
