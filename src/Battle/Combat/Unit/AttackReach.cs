namespace Fablemarch.Battle;

/// <summary>Computes the range and width of a unit's attacks, measured from body to body.</summary>
sealed class AttackReach(StageAnimationHandler unit)
{
    /// <summary>
    /// Width of the area that a skill hits, with buffs: the width of a line, the angle of a fan or the radius of a
    /// circle.
    /// </summary>
    public float Width(HeroSkill skill) => skill.Value1 + skill.Type switch
    {
        HeroSkill.TYPE.LINE => GetBuffValue(Unit.BUFF_KIND.BUFF_SKILL_TYPE1_RANGE),
        HeroSkill.TYPE.FAN => GetBuffValue(Unit.BUFF_KIND.BUFF_SKILL_TYPE2_RANGE),
        HeroSkill.TYPE.CIRCLE => GetBuffValue(Unit.BUFF_KIND.BUFF_SKILL_TYPE3_RANGE),
        _ => 0,
    };

    /// <summary>Width of the area that the skill in a slot hits. Buffs change it for charged skills only.</summary>
    public float Width(int slot) =>
        slot >= SkillSlot.Fixed ? Width(unit.script.GetSkill(slot)) : unit.script.GetSkill(slot).Value1;

    /// <summary>Length of the line or fan that a skill hits, with buffs.</summary>
    public float Length(HeroSkill skill) => skill.Value2 + skill.Type switch
    {
        HeroSkill.TYPE.LINE => GetBuffValue(Unit.BUFF_KIND.BUFF_SKILL_TYPE1_DISTANCE),
        HeroSkill.TYPE.FAN => GetBuffValue(Unit.BUFF_KIND.BUFF_SKILL_TYPE2_DISTANCE),
        _ => 0,
    };

    /// <summary>Length of the area that the skill in a slot hits. Buffs change it for charged skills only.</summary>
    public float Length(int slot) =>
        slot >= SkillSlot.Fixed ? Length(unit.script.GetSkill(slot)) : unit.script.GetSkill(slot).Value2;

    public float Of(HeroSkill? skill, int slot)
    {
        if (skill == null) (skill, slot) = (unit.script.GetSkill(0), 0);
        return skill.Type == HeroSkill.TYPE.CIRCLE ? Width(slot) : Length(slot);
    }

    /// <summary>Vector from the front of this unit to the nearest point of the other's body.</summary>
    public Vector3 To(SceneObject defender, Collider? body)
    {
        var front = Front(unit.Transform.Position, defender.Transform.Position, unit.Size.Depth);
        return Nearest(body, body != null ? front : defender.Transform.Position) - front;
    }

    public void Show(SceneObject from, int slot)
    {
        if (!from.Loop.View.HasWindow) return;
        var skill = unit.script.GetSkill(slot);
        BattleContext.Field.skillrangemanager.SetRange(from, unit.GetEulerY(), skill.Type, Width(slot), Length(slot),
            isHelp: !skill.IsEnemyTarget());
    }

    /// <summary>
    /// Direction on the ground from one position to another, as a vector of length 1. Zero if both positions are the
    /// same.
    /// </summary>
    public static Vector3 Direction(Vector3 from, Vector3 to)
    {
        var way = (to - from).OnGround();
        return way == Vector2.Zero ? Vector3.Zero : Vector2.Normalize(way).AtHeight(0);
    }

    /// <summary>Point at the front of the attacker from which its range is measured.</summary>
    public static Vector3 Front(Vector3 attacker, Vector3 defender, float size)
    {
        var from = attacker.OnGround().AtHeight(0);
        return from + Direction(from, defender) * size * 0.5f;
    }

    /// <summary>
    /// Point of a body, on the ground, that is nearest to the given point. Returns the given point if there is no body.
    /// </summary>
    public static Vector3 Nearest(Collider? body, Vector3 point) =>
        (body != null ? body.Footprint.Closest(point.OnGround()) : point.OnGround()).AtHeight(0);

    float GetBuffValue(Unit.BUFF_KIND kind) => unit.buffHandler.getBuffValue(kind);
}
