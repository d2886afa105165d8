namespace Fablemarch.Rules;

public enum FindKind
{
    Mod,
    Item,
    Spray,

    /// <summary>Any super weapon of one grade.</summary>
    SuperItem,

    Hero,
    Skin,
    LegendarySkin,
}
