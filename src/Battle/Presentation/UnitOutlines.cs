namespace Fablemarch.Battle;

/// <summary>Chooses the outlines of units, by which the player tells friend from foe.</summary>
/// <param name="own">Colour for the player's units.</param>
/// <param name="falling">Colour for a hero who falls.</param>
/// <param name="foe">Colour for enemies.</param>
readonly struct UnitOutlines(Color own, Color falling, Color foe)
{
    /// <summary>
    /// Factor for the width of a falling hero's outline, so that the player finds the hero in a crowd.
    /// </summary>
    const float FallingHeroFactor = 1.8f;

    public void Draw(List<VisibleUnit> units)
    {
        foreach (var one in units)
        {
            one.Figure.OutlineColor = one switch
            {
                { IsThing: true } => Color.None,
                { IsFallingHero: true } => falling,
                { IsOwn: true } => own,
                { Falls: true, IsWatched: false } => Color.None, // Defeated enemies have no outline.
                _ => foe,
            };
            one.Figure.OutlineWidth = one.IsFallingHero ? FallingHeroFactor : 1;
        }
    }
}
