/*
 * Chooses where summoned units appear and which way they face, and holds this unit still when they
 * land on its own place. playSummon asks getSummonPos and getSummonRot again for each unit and
 * passes along the growing list of those already placed, so that random places keep clear of them.
 * The position type steers both answers.
 */
namespace Fablemarch.Game;

public partial class StageAnimationHandler
{
    const int SummonRings = 4;

    /// <param name="posType">A <see cref="Unit.BUFF_POSITION"/>.</param>
    /// <param name="giver">Whose side the summoned join.</param>
    public List<SceneObject> playSummon(int id, int count, int posType, SceneObject? giver)
    {
        var placed = new List<SceneObject>();
        for (int i = 0; i < count; i++)
        {
            var place = getSummonPos(posType, giver, placed);
            // A summon that comes back null is left out, so the list can be shorter than count.
            if (Battle.Field.placementmanager.InitSummonObject(id, place, getSummonRot(posType, giver), Object, giver.OrNull() ?? Object) is { } summon) placed.Add(summon);
        }
        return placed;
    }

    /// <summary>
    /// With TARGET this does more than answer: each call pins this unit again, so a playSummon of 3
    /// raises isCantMove by 3.
    /// </summary>
    public Vector3 getSummonPos(int posType, SceneObject? giver, List<SceneObject> placed)
    {
        var target = aihandler.target.OrNull();
        var kind = (Unit.BUFF_POSITION)posType;
        // Without a target the search goes around the giver, or this unit if there is none;
        // target! below relies on this.
        if (kind == Unit.BUFF_POSITION.TARGET_RANDOM && target == null) kind = Unit.BUFF_POSITION.ATTACKER_RANDOM;
        if (kind == Unit.BUFF_POSITION.TARGET)
        {
            summonDontMove();
            updateDebuff();
        }
        var place = kind switch
        {
            Unit.BUFF_POSITION.TARGET_RANDOM => getSummonRandomPos(placed, target!.Transform.LocalPosition),
            Unit.BUFF_POSITION.ATTACKER_RANDOM => getSummonRandomPos(placed, (giver.OrNull() ?? Object).Transform.LocalPosition),
            _ => Transform.LocalPosition,
        };
        return place.OnGround().AtHeight(0);
    }

    /// <summary>A free place near the centre, apart from those placed before; else the centre.</summary>
    public Vector3 getSummonRandomPos(List<SceneObject> placed, Vector3 centre)
    {
        var controller = Battle.Controller!;
        var turns = new List<float>();
        // The inner ring is used up before a wider one is tried. Take has to remove the turn it
        // returns, or the inner loop would not end.
        for (int ring = 1; ring <= SummonRings; ring++)
        {
            turns.Clear();
            for (int part = 1; part <= Rings; part++) turns.Add(90 / part); // Whole degrees.
            while (turns.Count > 0)
            {
                var place = centre + Turned(Take(turns, Mathfx.Range(0, turns.Count - 1))) * ring;
                // Squared distance: a summon 0.5 away gives 0.25 and rules the place out.
                if (controller.IsEmptyPosition(place, colliderZSize) && placed.TrueForAll(one => Vector3.DistanceSquared(one.Transform.LocalPosition, place) >= 1)) return place;
            }
        }
        return centre;
    }

    public Quaternion getSummonRot(int posType, SceneObject? giver)
    {
        var from = (giver.OrNull() ?? Object).Transform;
        return (Unit.BUFF_POSITION)posType switch
        {
            Unit.BUFF_POSITION.TARGET_RANDOM when aihandler.target is { Destroyed: false } target => Angles.Facing(target.Transform.Position - from.Position),
            Unit.BUFF_POSITION.TARGET_RANDOM or Unit.BUFF_POSITION.ATTACKER_RANDOM => from.Rotation,
            _ => Quaternion.Identity,
        };
    }

    /// <summary>Pinned by what stands on it, until that goes.</summary>
    public void summonDontMove()
    {
        aihandler.stopMoveToTargetPhycis();
        SetVelocityZero();
        debuffMove = true;
        isCantMove++;
    }
}
