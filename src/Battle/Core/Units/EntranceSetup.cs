/*
 * Moves a monster from its placed position to where its entrance starts, and tells its
 * StageAIHandler which kind of entrance to play. The caller must have set position and rotation
 * before, because the offsets are added to the position and mostly follow the unit's own axes.
 */
namespace Fablemarch.Battle;

/// <summary>Prepares the entrance of a monster: its way of entering and its start position.</summary>
static class EntranceSetup
{
    const float ClimbHeight = 30; // Height in metres at which a monster waits before it climbs down a vine.

    public static void Prepare(SceneObject unit, PlacementUnitData data)
    {
        var mind = unit.Get<StageAIHandler>()!;
        var place = unit.Transform;
        var script = unit.Get<StageUnitStatus>()!.getUnit();
        // Without an Agent, FALL, PARABOLIC and VINE match no case, and the unit stays where it
        // was placed.
        bool walks = unit.Get<Agent>() != null;
        switch ((MobAppearDirection.DIRECTION_KIND)data.DK)
        {
            case MobAppearDirection.DIRECTION_KIND.FALL when walks:
                place.LocalPosition += place.Up * data.DD;
                mind.Movement.Stop();
                mind.SetJump();
                break;
            case MobAppearDirection.DIRECTION_KIND.PARABOLIC when walks:
                // DD is both the step back and the first value of the arc, so change the two
                // together.
                place.LocalPosition -= place.Forward * data.DD;
                mind.Movement.Stop();
                mind.Spawn.SetArc(data.DD, data.DH, data.DT);
                break;
            case MobAppearDirection.DIRECTION_KIND.FENCE:
                BattleContext.Units.AddFence(unit, data.FN);
                mind.SetFenceGroup();
                break;
            case MobAppearDirection.DIRECTION_KIND.VINE when walks:
                mind.SetSpecialMove();
                // Other scripts get the special move but start at their placed height.
                if (script.GetSpecialMoveDirection() == MobAppearDirection.DIRECTION_KIND.VINE)
                {
                    if (BattleContext.Units.GetSpecialMoveTool(unit) is { } vine) vine.Active = false;
                    place.LocalPosition += new Vector3(0, ClimbHeight, 0);
                }
                mind.Movement.Stop();
                break;
            case MobAppearDirection.DIRECTION_KIND.MOB_ITEM:
                mind.SetMobItem();
                break;
            // The condition covers both NONE and MOVE. Bosses and units with a "come" clip keep
            // their place; a unit without ClipPlayer steps back.
            case MobAppearDirection.DIRECTION_KIND.NONE
                or MobAppearDirection.DIRECTION_KIND.MOVE when Unit.isMovableKind(script.kind):
                if (script.kind != Unit.KIND.BOSS && unit.Get<ClipPlayer>()?.Has("come") != true)
                    place.LocalPosition -= place.Forward * data.DD;
                mind.Movement.Stop();
                break;
        }
    }
}
