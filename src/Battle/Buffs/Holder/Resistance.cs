using System.Diagnostics.CodeAnalysis;
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Battle;

/// <summary>Decides which buffs a unit can't get and which it resists.</summary>
sealed class Resistance(StageBuffHandler holder)
{
    readonly bool[] weathers = new bool[(int)StageDataScript.ENV.ALL];

    public bool CanHave([NotNullWhen(true)] BuffScript? script)
    {
        if (script is not { Kind: > NONE } || BattleContext.Controller is { IsBuffOff: true }) return false;
        if (holder.status.isEnd() || Unit.isObject(holder.unitScript.kind)) return false;
        if (!script.IsRaceBuffAddOK(holder.unitScript.race)) return false;
        if (script.Kind != BUFF_HERO_OUT) return true;
        // Off the field, a revival can't end. The hero already has health in its last frame.
        return holder.unitScript.kind == Unit.KIND.HERO && !holder.status.isDie() && !Has(BUFF_HERO_OUT)
            && holder.anihandler.NowActorState != ActorState.REVIVAL;
    }

    /// <summary>Whether the unit resists the buff. If it does, a text above the unit shows the reason.</summary>
    public bool Repel(BuffScript script)
    {
        if (script.Sort == Unit.BUFF_SORT.DEBUFF && RollImmunity()) return ShowBlocked(BUFF_BAD_BUFF_IMMUNE_RESIST);
        if (Roll(script)) return ShowBlocked(NONE);
        if (!script.IsDebuff()) return Has(BUFF_GOOD_BUFF_IMMUNE) && ShowBlocked(BUFF_GOOD_BUFF_IMMUNE);
        if (Has(BUFF_SUPER_DEF)) return ShowBlocked(BUFF_SUPER_DEF);
        return script.Sort == Unit.BUFF_SORT.DEBUFF && Has(BUFF_BAD_BUFF_IMMUNE) && ShowBlocked(BUFF_BAD_BUFF_IMMUNE);
    }

    public bool Roll(BuffScript script)
    {
        int roll = CommandDice.Percent();
        return Unit.IsResistanceBuff(holder.unitScript.resistance, script.Kind)
            || ResistOf(script.Kind) is var resist and not NONE && holder.getBuffValue(resist) > roll;
    }

    public bool RollImmunity() => holder.getBuffValue(BUFF_BAD_BUFF_IMMUNE_RESIST) > CommandDice.Percent();

    /// <summary>Sets whether a kind of weather has no effect on the unit.</summary>
    /// <param name="weather">A <see cref="StageDataScript.ENV"/>.</param>
    public void SetWeather(int weather, bool isImmune) => weathers[weather - 1] = isImmune;

    public bool IsImmuneToWeather(int weather) => weathers[weather - 1] || weathers[^1];

    /// <summary>Returns the kind of buff that protects against a debuff.</summary>
    static Unit.BUFF_KIND ResistOf(Unit.BUFF_KIND kind) => kind switch
    {
        BUFF_KNOCK_DOWN => BUFF_KNOCK_DOWN_RESIST,
        BUFF_STUN => BUFF_STUN_RESIST,
        BUFF_KNOCK_BACK => BUFF_KNOCK_BACK_RESIST,
        BUFF_FEAR => BUFF_FEAR_RESIST,
        BUFF_SLEEP => BUFF_SLEEP_RESIST,
        BUFF_SILENCE => BUFF_SILENCE_RESIST,
        BUFF_PROVOKE => BUFF_PROVOKE_RESIST,
        BUFF_DONT_MOVE => BUFF_DONT_MOVE_RESIST,
        BUFF_PULLING or BUFF_PULLING2 => BUFF_PULLING_RESIST,
        _ => NONE,
    };

    bool Has(Unit.BUFF_KIND kind) => holder.getBuffExist(kind);

    bool ShowBlocked(Unit.BUFF_KIND by)
    {
        holder.anihandler.CombatText.ShowBlocked(by);
        return true;
    }
}
