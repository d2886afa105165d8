/*
 * Answers who is left in each team, by walking the team lists afresh on every call. Boss questions
 * go through HasBoss and IsBoss for a given wave, and a living boss also settles the question
 * about remaining mobs. Entries whose unit is null count as gone.
 */
namespace Fablemarch.Game;

// Who is left.
public partial class StageUnitController
{
    /// <summary>1 while the boss of this wave lives, else 0.</summary>
    public int getBossCount() => HasBoss(Wave) ? 1 : 0;

    /// <summary>On the way to the next section it looks ahead.</summary>
    public bool isExistBoss() => HasBoss(Battle.Controller.OrNull() is { isScroll: true } ? Wave + 1 : Wave);

    [Named] public void setActiveBoss()
    {
        int wave = Wave;
        foreach (var one in redTeam) if (IsBoss(one, wave)) one.unit.Active = true;
    }

    /// <summary>1 while enemies of this section are left, else 0.</summary>
    public int getMobsExceptObjCount()
    {
        int wave = Wave;
        if (HasBoss(wave)) return 1;
        foreach (var one in redTeam)
            if (one.unit != null && !one.IsLineOut && one.IsInSection(wave) && one.IsMob() && !one.IsSummon && !one.IsEnd()) return 1;
        return 0;
    }

    /// <summary>
    /// An empty team counts as dead, and so does an empty red team below.
    /// </summary>
    public bool IsBlueTeamAllDeath()
    {
        foreach (var one in blueTeam) if (one.unit != null && !one.IsEnd()) return false;
        return true;
    }

    public bool IsRedTeamAllDeath()
    {
        // Defence looks only as far as the next wave: in wave 2 an enemy of wave 4 does not count
        // as left. Otherwise enemies of all waves do.
        int wave = BattleMode.Now.IsDefence ? Wave + 1 : int.MaxValue;
        foreach (var one in redTeam)
            if (one.waveNo <= wave && one.unit != null && !Unit.isObjectDestroyKind(one.Kind) && !one.IsLineOut && !one.IsEnd()) return false;
        return true;
    }

    public bool IsExistSupplyBox()
    {
        foreach (var one in redTeam) if (one.IsActive() && one.Script.drop_buff == StageUnitScript.SUPPLY_BOX_DROP_BUFF_ID) return true;
        return false;
    }

    bool HasBoss(int wave)
    {
        foreach (var one in redTeam) if (IsBoss(one, wave)) return true;
        return false;
    }

    /// <summary>
    /// The null check also lets setActiveBoss use the unit without asking again.
    /// </summary>
    static bool IsBoss(BattleUnit one, int wave) => one.Kind == Unit.KIND.BOSS && one.unit != null && one.IsInWave(wave) && !one.IsDie();
}
