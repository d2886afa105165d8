namespace Fablemarch.Battle;

/// <summary>The two skill gauges of a unit. Each shows how far a charged skill is ready for use.</summary>
sealed class SkillGauges(StageAnimationHandler unit)
{
    const int MinPoints = 2; // Least number of points that a charged skill needs.

    public Gauge Fixed { get; } = new();
    public Gauge Chosen { get; } = new();

    /// <summary>Computes how many points each gauge needs until its skill is ready.</summary>
    public void Measure()
    {
        int more = unit.buffHandler != null ? (int)unit.buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_COUNT) : 0;
        if (unit.herodata is { } hero)
        {
            Fixed.Most = Math.Max(MinPoints, more + hero.GetFixedSkill().BattlePoint);
            Chosen.Most = Math.Max(MinPoints, more + hero.GetSelectedSkill().BattlePoint);
        }
        Fill(Fixed.IsHeld, Chosen.IsHeld);
        unit.battleActor.OrNull()?.ChangeMaxBattlePoint(Fixed.Most, Chosen.Most);
    }

    public void Add(int points)
    {
        Fixed.Points += points;
        Chosen.Points += points;
        Show();
    }

    public void Add(bool isFix, int points)
    {
        var gauge = Of(isFix);
        gauge.Points = Math.Clamp(gauge.Points + points, 0, gauge.Most);
        Show();
    }

    public void Fill(bool isFix)
    {
        var gauge = Of(isFix);
        gauge.Points = gauge.Most;
        Show();
    }

    /// <summary>
    /// Fills the gauge of the fixed skill, that of the skill chosen by the player, or both. The gauge of a skill that
    /// is playing stays as it is.
    /// </summary>
    public void Fill(bool fixedOne, bool chosenOne)
    {
        if (fixedOne && !unit.IsFixSkillState()) Fixed.Points = Fixed.Most;
        if (chosenOne && !unit.IsSelectSkillState()) Chosen.Points = Chosen.Most;
        Show();
    }

    public void Empty()
    {
        Fixed.Points = Chosen.Points = 0;
        Show();
    }

    public void Empty(bool isFix)
    {
        Of(isFix).Points = 0;
        Show();
    }

    /// <summary>Fills both gauges and keeps each full until its skill has been used once.</summary>
    public void HoldFull()
    {
        Fixed.IsHeld = Chosen.IsHeld = true;
        Fill(true, true);
    }

    public void Release()
    {
        Release(true);
        Release(false);
    }

    public void Release(bool isFix)
    {
        var gauge = Of(isFix);
        if (!gauge.IsHeld) return;
        gauge.IsHeld = false;
        Empty(isFix);
    }

    public void Show() => unit.battleActor.OrNull()?.ChangeBattlePoint(Fixed.Points, Chosen.Points);

    /// <summary>Returns one of the two gauges.</summary>
    Gauge Of(bool isFix) => isFix ? Fixed : Chosen;

    public sealed class Gauge
    {
        public int Points { get; set; }
        public int Most { get; set; }
        public bool IsFull => Points >= Most;

        /// <summary>Whether the gauge is kept full until its skill has been used once.</summary>
        public bool IsHeld { get; set; }
    }
}
