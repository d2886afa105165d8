namespace Fablemarch.Rules;

public enum DropKind
{
    Mod,
    Item,
    Spray,

    /// <summary>A random super item of one grade.</summary>
    SuperItem,

    Hero,
    Skin,
    LegendarySkin,

    /// <summary>A random legendary mod.</summary>
    LegendaryMod,

    /// <summary>A random legendary item of any grade.</summary>
    LegendaryItem,
}
