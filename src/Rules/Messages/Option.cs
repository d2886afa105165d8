namespace Fablemarch.Rules;

public sealed record Option
{
    public Push push { get; set; } = new();

    /// <summary>
    /// Push notifications that the player wants, by kind: "on" enables a kind, any other text disables it.
    /// </summary>
    public sealed record Push
    {
        public string? advertising { get; set; }

        public string? notice { get; set; }

        public string? mission_complete { get; set; }

        public string? warisland { get; set; }
    }
}
