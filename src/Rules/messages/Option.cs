namespace Fablemarch.Rules;

public sealed record Option
{
    public Push push { get; set; } = new();

    /// <summary>Notifications that the player wants. "on" turns one on, everything else off.</summary>
    public sealed record Push
    {
        public string? advertising { get; set; }

        public string? notice { get; set; }

        public string? mission_complete { get; set; }

        public string? warisland { get; set; }
    }
}
