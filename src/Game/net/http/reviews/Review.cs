using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>What a player has written, about one hero or about five.</summary>
public abstract class Review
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

    /// <summary>Whom it is about, as the writer had them then.</summary>
    public abstract HeroInfo[] Heroes { get; }

    /// <summary>How five stand, see <see cref="FormationCode"/>.</summary>
    public virtual int Formation => 0;
}
