using System.Globalization;

namespace Fablemarch.Battle;

/// <summary>
/// Computes the statistics and points of the player's lineup in a battle, in the same way as the server.
/// </summary>
sealed class LineupScore(StagePlayController course)
{
    /// <summary>
    /// Number of heroes who have health left. After a battle lost on time, these lie on the ground nevertheless, and
    /// the log on the server counts them as fallen.
    /// </summary>
    public int Survivors => Lineup.Count(status => status.getUnit().kind == Unit.KIND.HERO && !status.isEnd());

    public int Kills => Lineup.Sum(status => status.dmgStat.killCount);

    public float Given => Lineup.Sum(status => (int)(status.dmgStat.commonGiveDamage + status.dmgStat.skillGiveDamage));

    public float Taken => Lineup.Sum(status => (int)(status.dmgStat.commonGetDamage + status.dmgStat.skillGetDamage));

    /// <summary>Formula of the battle's points, as a text with its numbers filled in.</summary>
    public string Formula => string.Create(CultureInfo.InvariantCulture,
        $"({(float)BattleContext.Clock.GetRemainTime():G7}*{BattlePoints.SecondLeft}+{(float)Survivors:G7}*{BattlePoints.Survivor}+{(float)Kills:G7}*{BattlePoints.Kill}+{Given:G7}+{Taken:G7})*{course.getRankPoint():G7}");

    /// <summary>Health and statistics components of the units in the blue lineup.</summary>
    IEnumerable<StageUnitStatus> Lineup =>
        from hero in course.hmanager.heros.Take(LineupManager.MEMBEM_MAX) where hero != null
            select hero.Get<StageUnitStatus>()!;
}
