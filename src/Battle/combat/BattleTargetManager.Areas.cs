namespace Fablemarch.Game;

public sealed partial class BattleTargetManager
{
    /// <param name="value1">The width of a line, the opening of a fan in degrees, the radius of a circle.</param>
    /// <param name="value2">How far a line or a fan reaches.</param>
    public void getRangeList(SceneObject unit, ReadOnlySpan<SceneObject> candidates, Vector3 direction, HeroSkill.TYPE type, float value1, float value2,
        List<SceneObject> targets)
    {
        targets.Clear();
        foreach (var candidate in candidates)
            if (IsInRange(unit, candidate, direction, type, value1, value2)) targets.Add(candidate);
    }

    public bool isLine(SceneObject unit, SceneObject? candidate, Vector3 direction, float distance, float width) =>
        candidate != null && Meets(unit, candidate, direction, width / 2, distance - width / 2);

    public bool isFanRange(SceneObject unit, SceneObject? candidate, Vector3 direction, float distance, float angle) =>
        isCircleRange(unit, candidate, distance)
            && MathF.Abs(AngleBetween(direction, unit.Get<StageAnimationHandler>()!.GetDirectionVector(candidate!))) <= angle / 2;

    public bool isCircleRange(SceneObject unit, SceneObject? candidate, float distance)
    {
        const float Width = 0.5f;
        return candidate != null && Meets(unit, candidate, candidate.Transform.Position - unit.Transform.Position, Width, distance - Width);
    }

    /// <summary>Degrees to the right of where one looks, from 0 to 360.</summary>
    [Named] public float ContAngle(Vector3 forward, Vector3 targetDirection)
    {
        float angle = AngleBetween(forward, targetDirection);
        if (Vector3.Cross(forward, targetDirection).Y >= 0) return angle;
        angle = 360 - angle;
        return angle > 359.9999f ? angle - 360 : angle;
    }

    bool IsInRange(SceneObject unit, SceneObject? candidate, Vector3 direction, HeroSkill.TYPE type, float value1, float value2) => type switch
    {
        HeroSkill.TYPE.LINE => isLine(unit, candidate, direction, value2, value1),
        HeroSkill.TYPE.FAN => isFanRange(unit, candidate, direction, value2, value1),
        HeroSkill.TYPE.CIRCLE => isCircleRange(unit, candidate, value1),
        _ => false,
    };

    /// <summary>Whether a ball that rolls so far from the unit meets that one body, whoever else is in its way.</summary>
    static bool Meets(SceneObject unit, SceneObject candidate, Vector3 direction, float radius, float length)
    {
        if (candidate.Get<Collider>() is not { Running: true } body) return false;
        var way = direction.OnGround();
        if (way != Vector2.Zero) way = Vector2.Normalize(way);
        return body.Footprint.Sweep(unit.Transform.Position.OnGround(), way, length, radius) != null;
    }

    static float AngleBetween(Vector3 a, Vector3 b)
    {
        float lengths = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        return lengths == 0 ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * (180 / MathF.PI);
    }
}
