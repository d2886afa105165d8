/*
 * Carries the stored battle settings over to the effect layers, the environment and the chain
 * attacks; Apply reads each value from SettingManager itself, so a changed setting must be stored
 * there before the call.
 */
using static Fablemarch.Battle.EffectLayerManager;

namespace Fablemarch.Battle;

/// <summary>Applies the player's display settings to the running battle.</summary>
static class BattleDisplayOptions
{
    /// <summary>
    /// Goes through the whole enum, so a new setting needs only a case in Apply to be included
    /// here.
    /// </summary>
    public static void ApplyAll()
    {
        foreach (var type in Enum.GetValues<SettingPanel.SETTING_TYPE>()) Apply(type);
    }

    /// <summary>
    /// Applies one setting. Settings that this method doesn't handle are read when the thing they concern is shown.
    /// </summary>
    public static void Apply(SettingPanel.SETTING_TYPE type)
    {
        // Comes from EffectLayerManager through the static using above.
        var layers = getInstance();
        bool on = SettingManager.Instance.GetBattleSettings(type);
        switch (type)
        {
            case SettingPanel.SETTING_TYPE.BLUE_HP_GAUGE: layers.toggleHPGaugeLayer(isBlue: true, on); break;
            case SettingPanel.SETTING_TYPE.RED_HP_GAUGE: layers.toggleHPGaugeLayer(isBlue: false, on); break;
            case SettingPanel.SETTING_TYPE.BLUE_SKILL: layers.toggleSkillLayer(isBlue: true, on); break;
            case SettingPanel.SETTING_TYPE.RED_SKILL: layers.toggleSkillLayer(isBlue: false, on); break;
            // Goes through BattleContext.Field without a check, so a battle must be open.
            case SettingPanel.SETTING_TYPE.ENVIROMENT_EFFECT:
                BattleContext.Field.enviromentmanager.TurnEnvironmentEffect(on);
                break;
            case SettingPanel.SETTING_TYPE.BUFF_DEBUFF_EFFECT: layers.toggleLayer(LAYER.buff_debuff_effect, on); break;
            case SettingPanel.SETTING_TYPE.ATTACK_SKILL_EFFECT: layers.toggleLayer(LAYER.attack_skill_effect, on);
                break;
            case SettingPanel.SETTING_TYPE.DEATH_EFFECT: layers.toggleLayer(LAYER.death_effect, on); break;
            // Hides or shows nothing, unlike the other cases: it sets a flag that chain attacks
            // use, and only for the blue side.
            case SettingPanel.SETTING_TYPE.CHAIN_AUTO_USE: BattleContext.Field.chainAttackManager.isBlueAutoUse = on;
                break;
        }
    }
}
