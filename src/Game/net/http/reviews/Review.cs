using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>A player's review of a hero or a lineup.</summary>
public abstract class Review
{
    public int seq { get; set; }

    public string nickname { get; set; } = "";

    public string msg { get; set; } = "";

    public int like { get; set; }

    public int unlike { get; set; }

    /// <summary>Time of writing in UTC.</summary>
    public string wrtime { get; set; } = "";

    /// <summary>The reader's vote: 0 none, 1 for, 2 against.</summary>
    public int recommend { get; set; }

    public string clan_name { get; set; } = "";

    public int banner { get; set; }

    /// <summary>The reviewed heroes, with the writer's equipment at that time.</summary>
    public abstract HeroInfo[] Heroes { get; }

    /// <summary>The formation of a lineup, see <see cref="FormationCode"/>.</summary>
    public virtual int Formation => 0;
}
