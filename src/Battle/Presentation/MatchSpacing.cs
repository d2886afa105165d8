namespace Fablemarch.Battle;

/// <summary>
/// Draws the units of a match nearer to the middle of the field than they are. Otherwise, fights at both ends of the
/// field would leave the middle of the picture empty, and the figures would be small. Their real positions, which count
/// in the battle, aren't changed before the battle is decided.
/// </summary>
static class MatchSpacing
{
    static bool IsOn =>
        BattleContext.IsOpen && Loop.Current.View.HasWindow && BattleMode.Current.IsDuel
        && BattleContext.Controller is not { isOver: true } and not { Ending.IsMatchDecided: true };

    /// <summary>
    /// Returns the way on the ground from a real position to the place at which something is drawn. It only depends on
    /// the position, so that a standing unit is always drawn at the same place.
    /// </summary>
    /// <param name="place">Real position. The middle of the field is at 0.</param>
    public static Vector3 FindOffset(Vector3 place)
    {
        const float Most = 3; // Largest distance along the x axis.
        const float Reach = 10; // Distance from the middle at which three quarters of it are used.
        const float Depth = 0.12f; // Share of the distance from the middle along the z axis.
        return IsOn ? new(-Most * MathF.Tanh(place.X / Reach), 0, -Depth * place.Z) : Vector3.Zero;
    }

    /// <summary>
    /// Moves all heroes to the places at which the player sees them, because the pictures at the end of a match show
    /// them at their real positions. Must be called as soon as the match is decided.
    /// </summary>
    public static void End()
    {
        if (!IsOn || BattleContext.Controller is not { } controller) return;
        foreach (var hero in BattleContext.Heroes.heros)
            if (hero != null) hero.Transform.Position += FindOffset(hero.Transform.Position);
        controller.Ending.IsMatchDecided = true;
    }
}
