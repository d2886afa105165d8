namespace Fablemarch.Battle;

/// <summary>
/// Object that heroes are sent to. It shows how much of its content is left: during the first second of its clip "used" it becomes empty, and in the
/// rest it gives its content away.
/// </summary>
public sealed class Pickup : Component
{
    const string Used = "used", Stock = "stock";
    const int OverAllOthers = 3;
    const float Empty = 1, Pace = 1.5f;

    ClipState? used;
    StageUnitStatus? status;
    float shown;

    /// <summary>Share of the content that is left, from 1 to 0.</summary>
    public float Left { get; set; } = 1;

    protected override void OnFirstFrame()
    {
        used = Object.Get<ClipPlayer>()?[Used];
        if (used == null) return;
        (used.Layer, used.MixFrom, used.Wrap, used.Speed) = (OverAllOthers, Stock, Wrap.Hold, 0);
        status = Object.Get<StageUnitStatus>();
        if (status == null) return;
        status.UpdateCurrentHPEvent += Weigh;
        Weigh();
    }

    /// <summary>Runs after all clips, because another clip that starts can turn this one off.</summary>
    protected override void OnLate()
    {
        if (used == null) return;
        float goal = Left > 0 ? 1 - Left : used.Length;
        if (used.On && shown == goal) return;
        shown = MathF.Min(goal, shown + Clock.Delta * (shown < Empty ? Pace : 1));
        (used.On, used.Time) = (true, shown);
    }

    void Weigh() => Left = (float)status!.GetCurrentHP() / status.GetBaseHP();
}
