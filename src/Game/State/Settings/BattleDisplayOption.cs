namespace Fablemarch.Game;

/// <summary>
/// Base class of the panel for a battle's display options. The battle project implements it; this project stores the
/// options.
/// </summary>
public abstract class BattleDisplayOption : Screen
{
    public enum SETTING_TYPE
    {
        BLUE_HP_GAUGE,
        RED_HP_GAUGE,
        BLUE_SKILL,
        RED_SKILL,
        ENVIROMENT_EFFECT,
        SKILL_CAMERA_EFFECT,
        BUFF_DEBUFF_EFFECT,
        ATTACK_SKILL_EFFECT,
        DEATH_EFFECT,
        CHAIN_EFFECT,
        CHAIN_AUTO_USE,
        EFFECT_EFFECT,
        DAMAGE_EFFECT,
    }
}
