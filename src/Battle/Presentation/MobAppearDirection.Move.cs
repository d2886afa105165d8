/*
 * Coroutines that bring a boss or monster on stage, advancing once per yielded wait. Both start
 * with BeginWalk, which puts the unit into its walking state with no leftover velocity. One then
 * holds a boss until the camera updates again and starts the heroes' battle event; the other plays
 * an optional entrance clip under a special camera point, then walks the monster forward frame by
 * frame. After waiting, each checks that the unit is still there before touching it.
 */
namespace Fablemarch.Battle;

public sealed partial class MobAppearDirection
{
    /// <summary>Lets a boss stand still until its introduction has ended.</summary>
    static IEnumerator<Wait> AwaitIntroduction(SceneObject boss, StageAIHandler mind, StageAnimationHandler actor)
    {
        BeginWalk(boss, mind);
        while (BattleContext.Camera.cameraNotUpdate) yield return Wait.Frame;
        if (!IsThere(boss)) yield break;
        BattleContext.Controller!.StartHeroInBattleEvent();
        actor.playIdle();
    }

    /// <summary>Entrance in which a monster appears and walks into the section.</summary>
    IEnumerator<Wait> Move(SceneObject monster, StageAIHandler mind, StageAnimationHandler actor, AppearValue value,
        bool isPreLoading)
    {
        var controller = BattleContext.Controller!;
        var camera = BattleContext.Camera;
        var place = monster.Transform;
        // Copied before the walk, so that the finally block removes the same camera point that was
        // added.
        var entrance = place.Position;
        BeginWalk(monster, mind);
        bool isGiant = monster.Get<StageUnitStatus>()!.getUnit().kind == Unit.KIND.SUPERMONSTER;
        if (isGiant) monster.Get<SuperMonsterController>()?.SetDeathParts();

        bool isShown = !isPreLoading && actor.Clips.Come != null;
        if (isShown) camera.AddSpecialCameraInPoints(entrance);
        try
        {
            if (isShown)
            {
                yield return Wait.Seconds(actor.EntranceAnimations.Appear(0));
                if (!IsThere(monster)) yield break;
                if (isGiant) WakeOthers(BattleContext.Units);
                // A monster already inside the section skips the walk, even if a distance is set.
                if (HasArrived())
                {
                    actor.playIdle();
                    yield break;
                }
            }

            float speed = actor.getMovingDistance(), left = value.dist;
            bool hasDistance = left != 0; // Otherwise the monster walks until it is in the section.
            // With a speed of 0 the loop is skipped, as it could never end.
            while (speed > 0 && (hasDistance ? left > 0 : !HasArrived()))
            {
                float step = speed * Clock.Delta;
                // Shortens the last step to end exactly at the distance: with 0.05 left, a step of
                // 0.2 becomes 0.05.
                if (hasDistance) step = MathF.Min(step, left);
                left -= step;
                actor.CrowdControl.Walk(value.speed);
                place.LocalPosition += place.Forward * step;
                if (hasDistance && HasArrived()) mind.Spawn.Announce();
                yield return Wait.Frame;
                if (!IsThere(monster)) yield break;
            }
        }
        finally
        {
            // Also runs when the monster vanishes midway and the coroutine breaks off.
            if (isShown) camera.RemoveSpecialCameraInPoints(entrance);
        }

        bool HasArrived() => controller.IsInSectionRange(place.LocalPosition);
    }

    static void BeginWalk(SceneObject monster, StageAIHandler mind)
    {
        mind.Spawn.BeginWalk();
        monster.Get<Body>()?.Velocity = default;
        monster.Get<ShadowScript>()?.TurnOnShadow();
    }

    /// <summary>Lets the units that belong to neither team start to act.</summary>
    static void WakeOthers(StageUnitController teams)
    {
        foreach (var other in teams.others)
            if (other != null) other.Get<StageAIHandler>()!.isAIStart = true;
    }
}
