/*
 * Raises damage numbers, healing numbers and buff words over this unit. Both number methods choose
 * a template by team or kind of blow, let Raise fetch it from the pool and hang it under the
 * team's parent, and only then fill in the value. Buff words take another path: a buff kind is
 * turned into a text and a type, and the longer SetBuffText starts the routine that the text
 * manager supplies.
 */
namespace Fablemarch.Game;

// What rises over a unit: numbers and words.
public partial class StageAnimationHandler
{
    public SceneObject? ShowDamageFont(Blow blow)
    {
        if (!SettingManager.Instance.GetBattleSettings(SettingPanel.SETTING_TYPE.DAMAGE_EFFECT)) return null;
        var stock = Battle.Field;
        // The first match wins: a critical chain blow on a lying unit gets the chain number, and
        // the critical templates count only when neither chain nor down applies. The team is that
        // of the unit struck, not of the striker.
        var template = blow.IsChain ? stock.ChainAttackFxNumber
            : blow.IsDown ? stock.KnockDownFxNumber
            : aihandler.IsBlueTeam() ? (blow.IsCritical ? stock.HeroFxNumberCritical : stock.HeroFxNumber)
            : blow.IsCritical ? stock.MobFxNumberCritical : stock.MobFxNumber;
        var number = Raise(template);
        if (number != null) number.Get<DamageFontHandler>()?.Show(blow.Damage, Object, blow.IsChain);
        return number;
    }

    public SceneObject? ShowRegenFont(int value)
    {
        var number = Raise(aihandler.IsBlueTeam() ? Battle.Field.HeroFxNumberStrength : Battle.Field.MobFxNumberStrength);
        if (number != null) number.Get<StrengthFontHandler>()?.Show(value, Object);
        return number;
    }

    /// <summary>Says over the unit what a buff of this kind has just blocked.</summary>
    public void SetBuffText(int buffKind)
    {
        // The resist kinds and NONE share one word. A kind not listed skips the lookup in Lang and
        // passes on an empty text, still with its buffKind.
        var (key, type) = (Unit.BUFF_KIND)buffKind switch
        {
            Unit.BUFF_KIND.BUFF_SUPER_DEF => ("SUPER_DEFENCE", BuffTextManager.TEXT_TYPE.BUFF),
            Unit.BUFF_KIND.BUFF_GOOD_BUFF_IMMUNE => ("Reject", BuffTextManager.TEXT_TYPE.BUFF),
            Unit.BUFF_KIND.BUFF_BAD_BUFF_IMMUNE => ("BAD_BUFF_IMMUNE", BuffTextManager.TEXT_TYPE.BUFF),
            Unit.BUFF_KIND.NONE or Unit.BUFF_KIND.BUFF_KNOCK_DOWN_RESIST or Unit.BUFF_KIND.BUFF_STUN_RESIST or Unit.BUFF_KIND.BUFF_KNOCK_BACK_RESIST
                or Unit.BUFF_KIND.BUFF_FEAR_RESIST or Unit.BUFF_KIND.BUFF_SLEEP_RESIST or Unit.BUFF_KIND.BUFF_SILENCE_RESIST or Unit.BUFF_KIND.BUFF_PROVOKE_RESIST
                or Unit.BUFF_KIND.BUFF_DONT_MOVE_RESIST or Unit.BUFF_KIND.BUFF_BAD_BUFF_IMMUNE_RESIST or Unit.BUFF_KIND.BUFF_PULLING_RESIST
                => ("Resistance", BuffTextManager.TEXT_TYPE.RESISTANCE),
            _ => ("", BuffTextManager.TEXT_TYPE.BUFF),
        };
        SetBuffText((int)type, key == "" ? "" : Lang.MSG(key), false, true, buffKind);
    }

    /// <param name="type">A <see cref="BuffTextManager.TEXT_TYPE"/>.</param>
    public void SetBuffText(int type, string text, bool isBigSize, bool isNeedCheckKind, int buffKind)
    {
        // Nothing is started for a unit that is inactive in the scene, or once the text manager is
        // missing or destroyed.
        if (Object.ActiveInScene && Battle.Field.bufftextmanager is { Destroyed: false } words)
            Start(words.CheckBuffText(Object, status, buffHandler, (BuffTextManager.TEXT_TYPE)type, text, isBigSize, isNeedCheckKind, buffKind));
    }

    /// <summary>
    /// Can return null, so callers check before they fill the number in.
    /// </summary>
    SceneObject? Raise(SceneObject? template)
    {
        var number = ObjectPool.Instance.doInstantiate(template);
        if (number != null) number.SetParent(Battle.Field.getEffect2dDamageParent(aihandler.IsBlueTeam()), keepPlace: false);
        return number;
    }
}
