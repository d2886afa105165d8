namespace Fablemarch.Battle;

/// <summary>Manages the heroes of both lineups in a league battle.</summary>
public sealed class LeagueHeroManager : StageHeroManager
{
    /// <summary>Heroes of the blue lineup by position, with null for empty positions.</summary>
    public List<SceneObject?> blueHeros { get; } = [];

    /// <inheritdoc cref="blueHeros"/>
    public List<SceneObject?> redHeros { get; } = [];

    public override void init()
    {
        base.init();
        blueHeros.Clear();
        redHeros.Clear();
    }

    public override void setHeros(SceneObject? unit, int heroNo)
    {
        if (heroNo < LineupManager.MEMBEM_MAX) base.setHeros(unit, heroNo);
        else heros.Add(unit);
        (heroNo < LineupManager.MEMBEM_MAX ? blueHeros : redHeros).Add(unit);
    }

    /// <summary>Whether units can use skills. False as soon as the battle is decided.</summary>
    public override bool isSkillOK() => !CheckRedDefeat() && !CheckBlueDefeat();

    public override bool CheckBlueDefeat() => HaveAllEnded(blueHeros);

    public bool CheckRedDefeat() => HaveAllEnded(redHeros);

    public override List<SceneObject> GetChainAttackersDefault()
    {
        var attackers = new List<SceneObject>();
        foreach (var kind in (ReadOnlySpan<Unit.CHAIN_KIND>)[Unit.CHAIN_KIND.FIRST, Unit.CHAIN_KIND.SECOND,
            Unit.CHAIN_KIND.FINISH])
            if (blueHeros.Find(hero => IsReady(hero, kind)) is { } first) attackers.Add(first);
        return attackers;

        static bool IsReady(SceneObject? hero, Unit.CHAIN_KIND kind) =>
            hero != null && UnitOf(hero).chain_kind == kind && !hero.Get<StageUnitStatus>()!.isDie();
    }

    /// <summary>
    /// Returns the heroes for a chain attack. For an opponent without a chosen chain attack, those of the first
    /// possible one.
    /// </summary>
    public override List<SceneObject?> GetChainAttackers(int[] ids, bool isBlue, LineupManager.ENEMY enemyKind)
    {
        if (!isBlue && enemyKind != LineupManager.ENEMY.MAX && ids[0] == 0)
            ids = LineupManager.FirstChain(LineupManager.Instance.GetCompletedEnemyLineup(enemyKind));
        var attackers = new List<SceneObject?>();
        foreach (int id in ids)
        {
            if (id == 0) attackers.Add(null);
            else
                attackers.AddRange(
                    (isBlue ? blueHeros : redHeros).Where(hero => hero != null && UnitOf(hero).id == id));
        }
        return attackers;
    }

    static bool HaveAllEnded(List<SceneObject?> heroes)
    {
        foreach (var hero in heroes) if (hero != null && !hero.Get<StageUnitStatus>()!.isEnd()) return false;
        return true;
    }

    static StageUnitScript UnitOf(SceneObject hero) => hero.Get<StageUnitStatus>()!.getUnit();
}
