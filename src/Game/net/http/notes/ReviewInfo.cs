using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>What a player has written about a hero, with that hero as he had him then.</summary>
public sealed class ReviewInfo
{
    public int seq { get; set; }

    public string nickname { get; set; } = "";

    public string msg { get; set; } = "";

    public int like { get; set; }

    public int unlike { get; set; }

    /// <summary>In universal time.</summary>
    public string wrtime { get; set; } = "";

    /// <summary>What the reader thinks of it: 0 nothing yet, 1 for, 2 against.</summary>
    public int recommend { get; set; }

    public string clan_name { get; set; } = "";

    public int banner { get; set; }

    public HeroInfo hero_info { get; set; } = new();
}
