namespace Fablemarch.Server;

/// <summary>Refuses a request. It changes nothing, and the player is told why.</summary>
sealed class RequestRefusedException(ErrorCode code, object? about = null) : Exception($"{(int)code} {code}")
{
    public ErrorCode Code { get; } = code;

    /// <summary>Line for the server's log; null for refusals that are normal.</summary>
    public string? LogLine { get; init; }

    /// <summary>Data that help the player to decide what to do.</summary>
    public object? About { get; } = about;
}
