namespace Fablemarch.Battle;

/// <summary>
/// Figure of an interaction object, which heroes destroy to get a buff for their team. Its clip "used" shows how its
/// content decreases together with the object's health.
/// </summary>
public sealed class Pickup : Component
{
    const string UsedClip = "used", StockBone = "stock";
    const int TopLayer = 3; // Layer of the clip "used". It is above the layers of all other clips.
    // Second of the clip "used" at which the object is empty. Afterwards, the clip shows how it is destroyed.
    const float EmptyAt = 1;
    const float EmptyingSpeed = 1.5f; // Speed of the clip (1: normal) until the object is empty.

    ClipState? used;
    StageUnitStatus? status;
    float shown;

    /// <summary>Visible share of the object's content, from 1 (full) to 0 (empty).</summary>
    public float Left { get; set; } = 1;

    protected override void OnFirstFrame()
    {
        used = Object.Get<ClipPlayer>()?[UsedClip];
        if (used == null) return;
        used.Layer = TopLayer;
        used.MixFrom = StockBone;
        used.Wrap = Wrap.Hold;
        used.Speed = 0;
        status = Object.Get<StageUnitStatus>();
        if (status == null) return;
        status.UpdateCurrentHPEvent += UpdateHealthLeft;
        UpdateHealthLeft();
    }

    /// <summary>
    /// Updates the visible content. Runs after all animation clips, because a starting clip can end the clip "used".
    /// </summary>
    protected override void OnLate()
    {
        if (used == null) return;
        float goal = Left > 0 ? 1 - Left : used.Length;
        if (used.On && shown == goal) return;
        shown = MathF.Min(goal, shown + Clock.Delta * (shown < EmptyAt ? EmptyingSpeed : 1));
        (used.On, used.Time) = (true, shown);
    }

    void UpdateHealthLeft() => Left = (float)status!.GetCurrentHP() / status.GetBaseHP();
}
