namespace Fablemarch.Server;

/// <summary>Ends a request without changing anything: the player is told why.</summary>
sealed class RequestRefusedException(ErrorCode code, object? about = null) : Exception($"{(int)code} {code}")
{
    public ErrorCode Code { get; } = code;

    /// <summary>What the log of the server says about it; null for what happens every day.</summary>
    public string? LogLine { get; init; }

    /// <summary>What the player needs to decide.</summary>
    public object? About { get; } = about;
}
