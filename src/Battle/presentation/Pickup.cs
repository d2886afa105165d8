namespace Fablemarch.Battle;

/// <summary>A thing that holds something for whoever fetches it: one sees how much of it is left. In the first second of its clip "used"
/// it goes from whole to empty; in the rest it gives what it held.</summary>
public sealed class Pickup : Component
{
    const string Used = "used", Stock = "stock";
    const int OverAllOthers = 3;
    const float Empty = 1, Pace = 1.5f;

    ClipState? used;
    StageUnitStatus? status;
    float shown;

    /// <summary>From 1 to 0.</summary>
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

    /// <summary>After all clips: one that begins may have switched it off.</summary>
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
