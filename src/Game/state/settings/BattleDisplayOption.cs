namespace Fablemarch.Game;

/// <summary>Display options of a battle. This project stores them, and the battle project has the panel that changes them.</summary>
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
