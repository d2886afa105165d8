namespace Fablemarch.Battle;

/// <summary>Controls the size of a unit, which buffs can change.</summary>
sealed class UnitSize
{
    const float MinFactor = 0.3f; // Least factor by which buffs change the unit's size.
    const float MaxFactor = 2.5f; // Largest factor by which buffs change the unit's size.

    /// <summary>
    /// Least share of its usual size at which a unit is drawn, so that the player still sees what it does. Its body in
    /// the fight can be smaller.
    /// </summary>
    const float LeastDrawn = 0.7f;

    readonly StageAnimationHandler unit;
    readonly PooledCoroutine<float> growing;
    Coroutine? growth;
    float enlarged = 1; // Factor by which the figure is drawn larger than its body.

    public UnitSize(StageAnimationHandler unit) => (this.unit, growing) = (unit, new(Grow));

    public Collider? Collider { get; private set; }
    public float Width { get; private set; }
    public float Depth { get; private set; }

    public void LoadCollider()
    {
        Collider = unit.Object.Get<Collider>();
        Measure();
    }

    public void Measure()
    {
        if (Collider != null) (Width, Depth) = (Collider.Bounds.X, Collider.Bounds.Y);
    }

    public void EnableCollider(bool isOn)
    {
        if (Collider == null) return;
        Collider.Enabled = isOn;
        if (isOn) Measure();
    }

    /// <summary>Hides the unit until the first pose of its entrance clip is set.</summary>
    public IEnumerator<Wait> HideForNow()
    {
        var size = unit.Transform.LocalScale;
        unit.Transform.LocalScale = Vector3.Zero;
        try
        {
            yield return Wait.Frame;
            unit.aihandler.Movement.Stop();
        }
        finally
        {
            if (growth is not { Ended: false }) unit.Transform.LocalScale = size;
        }
    }

    /// <summary>Starts the animation in which the unit grows or shrinks to the size that its buffs give it.</summary>
    public void Change()
    {
        float factor = unit.buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_BODY_CHANGE)
            ? MathF.Min(MaxFactor,
                MathF.Max(unit.buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_BODY_CHANGE) + 1, MinFactor))
            : 1;
        float size = factor * unit.script.GetSize();
        growth?.Stop();
        if (unit.Object.ActiveInScene) growth = unit.Start(growing.With(size));
        else Resize(size);
    }

    /// <summary>
    /// Changes the size step by step. After the battle this doesn't wait for the slow motion of a boss's fall, so that
    /// the winner is shown in full size.
    /// </summary>
    IEnumerable<Wait> Grow(CoroutineArguments<float> size)
    {
        float start = unit.Transform.LocalScale.X;
        for (float share = 0; share < 1;)
        {
            share += BattleContext.IsOver ? 6 * unit.Clock.RealDelta : 2 * unit.Clock.Delta;
            Resize(float.Lerp(start, size.Value, MathF.Min(share, 1)));
            yield return Wait.Frame;
        }
    }

    void Resize(float size)
    {
        unit.Transform.LocalScale = new(size);
        if (unit.Object.Get<Figure>() is { } figure)
        {
            float factor = MathF.Max(1, LeastDrawn * unit.script.GetSize() / size);
            figure.Size *= factor / enlarged;
            enlarged = factor;
        }
        Measure();
        unit.aihandler.Movement.Resize();
    }
}
