namespace Fablemarch.Battle;

public sealed partial class MobAppearDirection
{
    /// <summary>
    /// Entrance in which a monster appears and walks into the section. Bosses stand still until their introduction has
    /// ended.
    /// </summary>
    IEnumerator<Wait> Move(SceneObject monster, StageAIHandler mind, StageAnimationHandler actor, AppearValue value,
        bool isPreLoading)
    {
        mind.Spawn.BeginWalk();
        var controller = BattleContext.Controller!;
        var camera = BattleContext.Camera;
        var place = monster.Transform;
        var entrance = place.Position;
        var kind = monster.Get<StageUnitStatus>()!.getUnit().kind;
        monster.Get<Body>()?.Velocity = default;
        monster.Get<ShadowScript>()?.TurnOnShadow();
        if (kind == Unit.KIND.SUPERMONSTER) monster.Get<SuperMonsterController>()?.SetDeathParts();

        if (kind == Unit.KIND.BOSS)
        {
            while (camera.cameraNotUpdate) yield return Wait.Frame;
            if (!IsThere(monster)) yield break;
            controller.StartHeroInBattleEvent();
            actor.playIdle();
            yield break;
        }

        bool isShown = !isPreLoading && actor.Clips.Come != null;
        if (isShown) camera.AddSpecialCameraInPoints(entrance);
        try
        {
            if (isShown)
            {
                yield return Wait.Seconds(actor.EntranceAnimations.Appear(0));
                if (!IsThere(monster)) yield break;
                if (kind == Unit.KIND.SUPERMONSTER) WakeOthers(BattleContext.Units);
                if (HasArrived())
                {
                    actor.playIdle();
                    yield break;
                }
            }

            float speed = actor.getMovingDistance();
            bool isFar = value.dist != 0;
            for (float left = value.dist; speed > 0 && (isFar ? left > 0 : !HasArrived());)
            {
                float step = speed * Clock.Delta;
                if (isFar) step = MathF.Min(step, left);
                left -= step;
                actor.CrowdControl.Walk(value.speed);
                place.LocalPosition += place.Forward * step;
                if (isFar && HasArrived()) mind.Spawn.Announce();
                yield return Wait.Frame;
                if (!IsThere(monster)) yield break;
            }
        }
        finally
        {
            if (isShown) camera.RemoveSpecialCameraInPoints(entrance);
        }

        bool HasArrived() => controller.IsInSectionRange(place.LocalPosition);
    }

    /// <summary>Lets the units that belong to neither team start to act.</summary>
    static void WakeOthers(StageUnitController teams)
    {
        foreach (var other in teams.others)
            if (other != null) other.Get<StageAIHandler>()!.isAIStart = true;
    }
}
