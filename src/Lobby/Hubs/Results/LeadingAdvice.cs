using static Fablemarch.Battle.GameMaster;

namespace Fablemarch.Lobby;

/// <summary>
/// Advice to lead the heroes: to send them to objects on the field, and to start the chain attack. It comes before all
/// other advice, because leading a lost battle again wins it more often than better heroes or equipment do.
/// </summary>
static class LeadingAdvice
{
    /// <summary>Battle of the most recent advice, and the key of its text.</summary>
    static (SceneType Kind, int Stage, int Page, string Key)? given;

    /// <summary>
    /// Returns a text about what the player could have done in the lost battle. Returns null if he did all of it, or if
    /// he got this advice for the same battle before: he may prefer to watch, and then needs other advice.
    /// </summary>
    public static string? Next(SceneType kind)
    {
        if (FindMissed() is not { } key) return null;
        var (before, master) = (given, GameMaster.Instance);
        given = (kind, master.SelectedStageID, master.SelectedStageNow, key);
        return given == before ? null : Lang.MSG(key);
    }

    /// <summary>
    /// Returns the key of the text about what the player didn't use in the current battle. Null if he used everything.
    /// A chain attack counts even if it wasn't offered, as long as a boss still stands who could have fallen down.
    /// </summary>
    static string? FindMissed()
    {
        if (!BattleContext.IsOpen) return null;
        bool hasObject = BattleContext.Field.interactionManager is { IsMissed: true },
            hasChainAttack = BattleContext.Field.chainAttackManager is { Destroyed: false, IsUnused: true }
                && IsBossStanding();
        return (hasObject, hasChainAttack) switch
        {
            (true, true) => "DAZO_ADVICE_TO_LEAD",
            (true, false) => "DAZO_ADVICE_TO_SEND",
            (false, true) => "DAZO_ADVICE_TO_END",
            _ => null,
        };
    }

    /// <summary>
    /// Whether an enemy is left on whom a chain attack can start. False in battles between players, where the text
    /// about it would be wrong.
    /// </summary>
    static bool IsBossStanding()
    {
        if (BattleMode.Current.IsDuel) return false;
        var enemies = new List<SceneObject>();
        BattleContext.Units.GetRedTeam(true, enemies);
        return enemies.Exists(static enemy => Unit.isChainAttackTarget(enemy.Get<StageUnitStatus>()!.getUnit().kind));
    }

    internal static void ResetStatics() => given = null;
}
