namespace Fablemarch.Rules;

public enum DropKind
{
    Mod,
    Item,
    Spray,

    /// <summary>Any super weapon of one grade.</summary>
    SuperItem,

    Hero,
    Skin,
    LegendarySkin,

    /// <summary>Any legendary bookmark.</summary>
    LegendaryMod,

    /// <summary>Any legendary weapon, of whatever grade.</summary>
    LegendaryItem,
}
