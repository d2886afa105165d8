namespace Fablemarch.Rules;

public sealed record Option
{
    public Push push { get; set; } = new();

    /// <summary>Each is "on" or anything else.</summary>
    public sealed record Push
    {
        public string? advertising { get; set; }

        public string? notice { get; set; }

        public string? mission_complete { get; set; }

        public string? warisland { get; set; }
    }
}
