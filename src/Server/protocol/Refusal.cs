namespace Fablemarch.Server;

/// <summary>Ends a request without changing anything: the player is told why.</summary>
sealed class Refusal(ErrorCode code) : Exception($"{(int)code} {code}")
{
    public ErrorCode Code { get; } = code;
}
