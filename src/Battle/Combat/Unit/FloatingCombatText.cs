/*
 * Turns damage, healing and status words of one unit into pooled numbers and text coroutines in
 * the battle field. Damage takes one of two paths: chain hits are summed per frame in one number,
 * while other hits are first offered to the latest number and get a new one only if it declines.
 * Both paths end in the same writing step. The public methods check for a window before they
 * create anything, and the number methods return null when nothing is shown.
 */
namespace Fablemarch.Battle;

/// <summary>
/// Shows numbers and words that rise above a unit, such as its damage. PERF: creates nothing if the battle has no
/// window.
/// </summary>
sealed class FloatingCombatText(StageAnimationHandler unit)
{
    (SceneObject? Number, int Damage, int Frame) ending;
    DamageFontHandler? latest; // May show the damage of another unit meanwhile.

    bool IsSeen => unit.Loop.View.HasWindow;

    bool IsBlue => unit.aihandler.IsBlueTeam();

    /// <summary>
    /// Unlike healing, damage numbers also depend on a player setting.
    /// </summary>
    public SceneObject? ShowDamage(DamageCommand command, HitStrength strength)
    {
        if (!IsSeen || !SettingManager.Instance.GetBattleSettings(SettingPanel.SETTING_TYPE.DAMAGE_EFFECT)) return null;
        if (command.IsChain) return Ending(command.Damage);
        // A decisive hit is shown as a heavy one if no colossal label is found for the unit while
        // the layout reports a new star for it.
        if (strength == HitStrength.Decisive && BattleLabelLayout.FindColossal(unit.Object) == null
            && BattleContext.Field.Object.Get<BattleLabelLayout>()?.HasNewStar(unit.Object) == true)
        {
            strength = HitStrength.Heavy;
        }
        int damage = command.Damage;
        // If the earlier number collects the hit, it is reused and returned. Otherwise, the amount
        // it gives up moves into the new number: with 50 given up, a hit of 30 is written as 80.
        if (latest.OrNull() is { } earlier)
        {
            if (earlier.Collect(unit.Object, damage, strength)) return earlier.Object;
            damage += earlier.GiveWay(unit.Object);
        }
        var stock = BattleContext.Field;
        // The order matters: a knock-down wins over side and critical hit. The side is that of the
        // unit that was hit.
        var template = (IsBlue, command.IsCritical) switch
        {
            _ when command.IsDown => stock.KnockDownFxNumber,
            (true, true) => stock.HeroFxNumberCritical,
            (true, false) => stock.HeroFxNumber,
            (false, true) => stock.MobFxNumberCritical,
            (false, false) => stock.MobFxNumber,
        };
        var number = Write(CreateNumber(template), damage, strength);
        latest = number.OrNull()?.Get<DamageFontHandler>();
        return number;
    }

    /// <summary>
    /// Shows the damage of a chain attack. Hits within one frame are added up and shown as one number.
    /// </summary>
    SceneObject? Ending(int damage)
    {
        // Hits of 120 and 80 in one frame rewrite the same number from 120 to 200; a hit of 80 in
        // a later frame starts a new one at 80. Without a number to continue, the sum starts again
        // too.
        bool goesOn = ending.Frame == unit.Clock.Frame && ending.Number != null;
        ending = (goesOn ? ending.Number : CreateNumber(BattleContext.Field.ChainAttackFxNumber),
            goesOn ? ending.Damage + damage : damage, unit.Clock.Frame);
        return Write(ending.Number, ending.Damage, HitStrength.Decisive, isChain: true);
    }

    SceneObject? Write(SceneObject? number, int damage, HitStrength strength, bool isChain = false)
    {
        if (number != null && number.Get<DamageFontHandler>() is { } digits)
        {
            digits.Strength = strength;
            digits.Show(damage, unit.Object, isChain);
        }
        return number;
    }

    public SceneObject? ShowHealing(int value)
    {
        if (!IsSeen) return null;
        var number =
            CreateNumber(IsBlue ? BattleContext.Field.HeroFxNumberStrength : BattleContext.Field.MobFxNumberStrength);
        if (number != null) number.Get<StrengthFontHandler>()?.Show(value, unit.Object);
        return number;
    }

    /// <summary>Shows that a buff of this kind has blocked an attack or another buff.</summary>
    public void ShowBlocked(Unit.BUFF_KIND kind)
    {
        // Kinds that aren't listed yield an empty text, which is still passed on together with the
        // kind.
        var (key, type) = kind switch
        {
            Unit.BUFF_KIND.BUFF_SUPER_DEF => ("SUPER_DEFENCE", BuffTextManager.TEXT_TYPE.BUFF),
            Unit.BUFF_KIND.BUFF_GOOD_BUFF_IMMUNE => ("Reject", BuffTextManager.TEXT_TYPE.BUFF),
            Unit.BUFF_KIND.BUFF_BAD_BUFF_IMMUNE => ("BAD_BUFF_IMMUNE", BuffTextManager.TEXT_TYPE.BUFF),
            Unit.BUFF_KIND.NONE or Unit.BUFF_KIND.BUFF_KNOCK_DOWN_RESIST or Unit.BUFF_KIND.BUFF_STUN_RESIST
                or Unit.BUFF_KIND.BUFF_KNOCK_BACK_RESIST or Unit.BUFF_KIND.BUFF_FEAR_RESIST
                or Unit.BUFF_KIND.BUFF_SLEEP_RESIST or Unit.BUFF_KIND.BUFF_SILENCE_RESIST
                or Unit.BUFF_KIND.BUFF_PROVOKE_RESIST or Unit.BUFF_KIND.BUFF_DONT_MOVE_RESIST
                or Unit.BUFF_KIND.BUFF_BAD_BUFF_IMMUNE_RESIST or Unit.BUFF_KIND.BUFF_PULLING_RESIST
                => ("Resistance", BuffTextManager.TEXT_TYPE.RESISTANCE),
            _ => ("", BuffTextManager.TEXT_TYPE.BUFF),
        };
        ShowText(type, key == "" ? "" : Lang.MSG(key), isNeedCheckKind: true, kind: (int)kind);
    }

    /// <summary>Shows a text in the colour of debuffs.</summary>
    public void ShowWarning(string key, bool isBig = false) =>
        ShowText(BuffTextManager.TEXT_TYPE.DEBUFF, Lang.MSG(key), isBig);

    public void ShowText(BuffTextManager.TEXT_TYPE type, string text, bool isBig = false, bool isNeedCheckKind = false,
        int kind = 0)
    {
        // The text runs as a coroutine started on the unit, so an inactive unit is skipped.
        if (!IsSeen || !unit.Object.ActiveInScene) return;
        if (BattleContext.Field.bufftextmanager is not { Destroyed: false } words) return;
        unit.Start(words.CheckBuffText(unit.Object, unit.status, unit.buffHandler, type, text, isBig, isNeedCheckKind,
            kind));
    }

    /// <summary>
    /// Doesn't check for a window itself, so callers must do so first.
    /// </summary>
    SceneObject? CreateNumber(SceneObject? template)
    {
        var number = ObjectPool.Instance.doInstantiate(template);
        if (number != null) number.SetParent(BattleContext.Field.getEffect2dDamageParent(IsBlue), keepPlace: false);
        return number;
    }
}
