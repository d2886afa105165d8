namespace Fablemarch.Battle;

/// <summary>Draws important units in front of others that stand nearer to the camera.</summary>
static class DrawingOrder
{
    /// <summary>
    /// SmallBossOffset: distance by which bosses up to the height <see cref="VisibleUnit.Tall"/> are drawn nearer to
    /// the camera, so that units in front don't hide them. BossOnViewOffset: the same for a boss on view, whatever its
    /// height, so that effects don't hide it either. WinnerOffset: the same for the hero who has defeated it, whom the
    /// boss could hide with the things in its hands. StruckOffset: the same for a defeated enemy that isn't
    /// larger than the hero, whose weapon would hide its face.
    /// </summary>
    const float SmallBossOffset = 4.7f, BossOnViewOffset = 6, WinnerOffset = 8, StruckOffset = 10;

    /// <summary>
    /// Distance by which a unit is drawn nearer to the camera while it uses a skill, so that the player finds it among
    /// others.
    /// </summary>
    public const float SkillOffset = 3.3f;

    /// <summary>
    /// Distance by which the player's heroes are drawn nearer to the camera during a battle, so that they aren't lost
    /// behind enemies who stand close in front of them.
    /// </summary>
    const float HeroOffset = 1.3f;

    /// <summary>
    /// WeaponOffset: distance by which weapons are nearer to the camera than the heroes who raise them. WeaponReach:
    /// largest distance to the side at which a raised weapon can cover another hero.
    /// </summary>
    const float WeaponOffset = 0.6f, WeaponReach = 2.5f;

    /// <summary>Sets how much nearer to the camera than its real position each unit is drawn.</summary>
    public static void Choose(List<VisibleUnit> units, BattleLabelLayout labels)
    {
        const float Smaller = 1.2f; // Height up to which an enemy hides no hero, relative to the hero's height.
        bool isShot = BattleContext.Camera.CloseUps.Shot != null; // The camera is nearer than these distances.
        bool isFight = CameraCloseUps.IsFightGoingOn;
        float winnerHeight = 0;
        foreach (var one in units)
            if (one.IsStriker) winnerHeight = one.VisualSize.Height;
        foreach (var one in units)
        {
            one.Figure.DepthBias = one switch
            {
                _ when isShot => 0,
                { IsStriker: true } => WinnerOffset,
                { IsWatched: true } when one.VisualSize.Height < winnerHeight * Smaller => StruckOffset,
                { IsOnView: true } or { IsFallingHero: true } => BossOnViewOffset,
                { IsBoss: true, VisualSize.Height: <= VisibleUnit.Tall } => SmallBossOffset,
                _ when labels.IsSpeaking(one.Figure.Object) => SmallBossOffset,
                { IsThing: false } when isFight && FxEffectUtil.IsUsingSkill(one.Figure.Object) => SkillOffset,
                _ when IsStandingHero(one) => HeroOffset,
                _ => 0,
            };
            // So near to the camera, the ground doesn't hide what is below it.
            one.Figure.Rests |= one.Falls || one.IsFallingHero;
        }
    }

    /// <summary>
    /// Whether the unit is a hero of the player who stands in a battle. If the hero lay, parts below the ground would
    /// be visible so near to the camera.
    /// </summary>
    static bool IsStandingHero(in VisibleUnit one) =>
        one is { IsOwn: true, IsSummoned: false } && BattleContext.Controller is { isOver: false }
        && one.Figure.Object.Get<StageAnimationHandler>() is { IsDown: false };

    /// <summary>
    /// Draws the last living enemy in front of the heroes who fight against it, after the last boss has fallen. Isn't
    /// called while the camera still shows the fall of the boss, because the enemy would cover the boss.
    /// </summary>
    public static void ShowLastEnemy(List<VisibleUnit> units)
    {
        int last = -1, alive = 0;
        for (int i = 0; i < units.Count; i++)
        {
            var one = units[i];
            if (one.IsOwn || one.IsThing || one.IsLastBody) continue;
            bool isDead = one.Figure.Object.Get<StageUnitStatus>()!.isDie();
            if (isDead && alive > 0) continue;
            last = i;
            if (!isDead && ++alive > 1) return;
        }
        if (last >= 0) units[last] = units[last] with { IsBoss = true, IsOnView = true };
    }

    /// <summary>
    /// Draws each of the gathered heroes in front of the one at its right side. They raise their weapons in their right
    /// hands, which are at the left side of the picture, and would otherwise cover the faces of those who stand there.
    /// </summary>
    public static void DrawFromRightToLeft(List<VisibleUnit> units, Vector3 ahead)
    {
        units.Sort(static (one, other) => other.Place.X.CompareTo(one.Place.X));
        float nearest = float.MaxValue, right = float.MaxValue;
        foreach (var one in units)
        {
            if (!one.IsOwn) continue;
            if (right - one.Place.X > WeaponReach) nearest = float.MaxValue;
            right = one.Place.X;
            float depth = Vector3.Dot(one.Place, ahead);
            nearest = MathF.Min(depth, nearest - WeaponOffset);
            one.Figure.DepthBias = depth - nearest;
        }
    }
}
