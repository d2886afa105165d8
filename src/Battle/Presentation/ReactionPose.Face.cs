using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

// Turns the figure to the side at which its unit looks, and its face to the player.
public sealed partial class ReactionPose
{
    /// <summary>
    /// TurnThreshold: sideways part of a unit's direction, from 0 to 1, above which its figure turns to that side.
    /// MaxTurnsPerSecond: largest number of such turns per second.
    /// </summary>
    const float TurnThreshold = 0.34f, MaxTurnsPerSecond = 4;

    /// <summary>
    /// Attention of a hero who runs to the others after a victory, see <see cref="Figure.Attention"/>.
    /// </summary>
    const float WhileGathering = 0.7f;

    float upright; // 1 for a unit that the fight must not bend, because the player looks at its face.

    /// <summary>Turns the figure to the left or the right, where the unit looks.</summary>
    void TurnToSide(Figure figure)
    {
        float aside = (figure.Heading ?? Transform.Forward).X;
        if (side == 0) figure.Side = side = aside < 0 ? -1 : 1;
        else if (MathF.Abs(aside) > TurnThreshold) figure.Side = side = MathF.Sign(aside);
        // In real time after the battle, because the hero of the last blow turns to the boss in slow motion.
        figure.Turn(BattleContext.IsOver || figure.Attention > 0 ? Clock.RealDelta : Clock.Delta);
    }

    /// <summary>Turns the face to the player if the camera shows the unit.</summary>
    void FacePlayer(Figure figure)
    {
        if (!BattleContext.IsOpen)
        {
            SetAttention(figure, 0, 0);
            return;
        }
        bool isStriker = BattleContext.Camera.CloseUps.Striker == Object;
        bool isOnView = isStriker || IsBossOnView();
        bool isFalling = BattleContext.Camera.CloseUps.IsWatchingFall
            && BattleContext.Controller?.Ending.LastBody == figure;
        // In the slow motion, the hero aims at the boss.
        bool isAiming = isStriker && BattleContext.IsOver && BattleContext.Clock.isDeath;
        // After a victory, heroes who run to their places away from the player turn the face back.
        bool isGathering = BattleContext.Controller is { IsDefeated: false, Ending.HaveGathered: true };
        float attention = isGathering ? WhileGathering : 0;
        SetAttention(figure, isOnView && !isAiming ? 1 : attention, isOnView || isFalling ? 1 : 0);
    }

    void SetAttention(Figure figure, float attention, float upright)
    {
        float step = MaxTurnsPerSecond * Clock.RealDelta;
        figure.Attention = Approach(figure.Attention, attention, step);
        this.upright = Approach(this.upright, upright, step);
    }

    /// <summary>Whether this is a boss that speaks or waits for the first chain attack.</summary>
    bool IsBossOnView() =>
        BattleContext.Field.chainAttackManager.OrNull()?.OfferedTarget == Object
        || Object.Get<HeroStateManager>() is { HasBossBar: true } && CameraCloseUps.IsBossSpeaking;
}
