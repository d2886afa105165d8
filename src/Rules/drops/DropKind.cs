namespace Fablemarch.Rules;

public enum DropKind
{
    Mod,
    Item,
    Spray,

    /// <summary>Any super item of one grade.</summary>
    SuperItem,

    Hero,
    Skin,
    LegendarySkin,

    /// <summary>Any legendary mod.</summary>
    LegendaryMod,

    /// <summary>Any legendary item of any grade.</summary>
    LegendaryItem,
}
