namespace Fablemarch.Battle;

/// <summary>How far and how wide a fighter strikes, from body to body.</summary>
sealed class AttackReach(StageAnimationHandler unit)
{
    /// <summary>The width, angle or radius of a skill, as far as buffs stretch it.</summary>
    public float Width(HeroSkill skill) => skill.Value1 + skill.Type switch
    {
        HeroSkill.TYPE.LINE => Stretch(Unit.BUFF_KIND.BUFF_SKILL_TYPE1_RANGE),
        HeroSkill.TYPE.FAN => Stretch(Unit.BUFF_KIND.BUFF_SKILL_TYPE2_RANGE),
        HeroSkill.TYPE.CIRCLE => Stretch(Unit.BUFF_KIND.BUFF_SKILL_TYPE3_RANGE),
        _ => 0,
    };

    /// <summary>Buffs stretch charged skills alone.</summary>
    public float Width(int slot) => slot >= SkillSlot.Fixed ? Width(unit.script.GetSkill(slot)) : unit.script.GetSkill(slot).Value1;

    /// <summary>How far a skill goes, as far as buffs stretch it.</summary>
    public float Length(HeroSkill skill) => skill.Value2 + skill.Type switch
    {
        HeroSkill.TYPE.LINE => Stretch(Unit.BUFF_KIND.BUFF_SKILL_TYPE1_DISTANCE),
        HeroSkill.TYPE.FAN => Stretch(Unit.BUFF_KIND.BUFF_SKILL_TYPE2_DISTANCE),
        _ => 0,
    };

    /// <inheritdoc cref="Width(int)"/>
    public float Length(int slot) => slot >= SkillSlot.Fixed ? Length(unit.script.GetSkill(slot)) : unit.script.GetSkill(slot).Value2;

    public float Of(HeroSkill? skill, int slot)
    {
        if (skill == null) (skill, slot) = (unit.script.GetSkill(0), 0);
        return skill.Type == HeroSkill.TYPE.CIRCLE ? Width(slot) : Length(slot);
    }

    /// <summary>From the front of this fighter to the nearest point of the other's body.</summary>
    public Vector3 To(SceneObject defender, Collider? body)
    {
        var front = Front(unit.Transform.Position, defender.Transform.Position, unit.Size.Depth);
        return Nearest(body, body != null ? front : defender.Transform.Position) - front;
    }

    public void Show(SceneObject from, int slot)
    {
        if (!from.Loop.View.HasWindow) return;
        BattleContext.Field.skillrangemanager.SetRange(from, unit.GetEulerY(), unit.script.GetSkill(slot).Type, Width(slot), Length(slot));
    }

    /// <summary>The direction from one place to another on the ground, of length 1; none when they are the same.</summary>
    public static Vector3 Direction(Vector3 from, Vector3 to)
    {
        var way = (to - from).OnGround();
        return way == Vector2.Zero ? Vector3.Zero : Vector2.Normalize(way).AtHeight(0);
    }

    /// <summary>The point on the attacker's front from which its reach counts.</summary>
    public static Vector3 Front(Vector3 attacker, Vector3 defender, float size)
    {
        var from = attacker.OnGround().AtHeight(0);
        return from + Direction(from, defender) * size * 0.5f;
    }

    /// <summary>The point of a body that is nearest to another.</summary>
    public static Vector3 Nearest(Collider? body, Vector3 point) => (body != null ? body.Footprint.Closest(point.OnGround()) : point.OnGround()).AtHeight(0);

    float Stretch(Unit.BUFF_KIND kind) => unit.buffHandler.getBuffValue(kind);
}
