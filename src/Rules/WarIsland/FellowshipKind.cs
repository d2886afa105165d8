namespace Fablemarch.Rules;

/// <summary>Battle modes that have a fellowship level each. Requests and templates contain the numbers.</summary>
public enum FellowshipKind
{
    Summon = 0,
    Defence = 1,

    /// <summary>Conquest and competition share a level.</summary>
    Conquest = 2,
}
