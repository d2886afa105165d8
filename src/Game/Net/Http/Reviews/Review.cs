using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of a player's review of a hero or a lineup.</summary>
public abstract class Review
{
    public int seq { get; set; }

    public string nickname { get; set; } = "";

    public string msg { get; set; } = "";

    public int like { get; set; }

    public int unlike { get; set; }

    /// <summary>Time at which the review was written, in UTC.</summary>
    public string wrtime { get; set; } = "";

    /// <summary>Vote of the current player on the review: 0 none, 1 for, 2 against.</summary>
    public int recommend { get; set; }

    public string clan_name { get; set; } = "";

    public int banner { get; set; }

    /// <summary>The reviewed heroes, with the equipment that they had when the review was written.</summary>
    public abstract HeroInfo[] Heroes { get; }

    /// <summary>Formation of a reviewed lineup as a number, see <see cref="FormationCode"/>.</summary>
    public virtual int Formation => 0;
}
