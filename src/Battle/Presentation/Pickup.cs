namespace Fablemarch.Battle;

/// <summary>
/// Figure of an object on the field, such as a box or an interaction object, which heroes destroy to get a buff for
/// their team. The clip "used" of interaction objects shows how their content decreases together with their health.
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
    float shown, cutOffSeconds;

    /// <summary>Visible share of the object's content, from 1 (full) to 0 (empty).</summary>
    public float Left { get; set; } = 1;

    /// <summary>
    /// Whether an edge of the picture or the hero cards have hidden a part of the object for a while. The object then
    /// fades out, because its remains would distract from the fight. An object to which heroes were sent stays.
    /// </summary>
    public bool IsCutOff { get; private set; }

    /// <summary>Opacity of the icon above the object and of the effects around it, from 0 to 1.</summary>
    public float SignOpacity { get; private set; } = 1;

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
        if (Loop.View.HasWindow && BattleContext.IsOpen) CheckEdges(); // PERF: without a window, nothing is drawn.
        if (used == null) return;
        float goal = Left > 0 ? 1 - Left : used.Length;
        if (used.On && shown == goal) return;
        shown = MathF.Min(goal, shown + Clock.Delta * (shown < EmptyAt ? EmptyingSpeed : 1));
        (used.On, used.Time) = (true, shown);
    }

    /// <summary>
    /// Updates <see cref="IsCutOff"/>. Objects stay while they come into the picture or leave it, and return only when
    /// they are almost completely visible.
    /// </summary>
    void CheckEdges()
    {
        const float Patience = 0.4f; // Seconds.
        const float FadeSpeed = 3; // Largest change of the sign's opacity per real second.
        const float Enough = 0.85f, EnoughToReturn = 0.95f; // Visible shares of the object.
        float visible = FindVisibleShare();
        bool isCutOff = visible > 0 && visible < (IsCutOff ? EnoughToReturn : Enough)
            && Object.Get<InteractionHandler>() is not { interactionAttackerAIHandlers.Count: > 0 };
        cutOffSeconds = isCutOff ? cutOffSeconds + Clock.RealDelta : 0;
        IsCutOff = cutOffSeconds > Patience;
        SignOpacity = EffectMath.Approach(SignOpacity, IsCutOff ? 0 : 1, FadeSpeed * Clock.RealDelta);
    }

    /// <summary>Returns the share of the object that is inside the picture and above the hero cards.</summary>
    float FindVisibleShare()
    {
        const float Cards = 0.2f; // Height of the hero cards, as a share of the screen.
        var camera = BattleContext.Camera;
        var screen = Interface.Get(Loop).Size;
        var place = Transform.Position;
        var size = VisualSize.Of(Object);
        var aside = new Vector3(size.Girth, 0, 0);
        float lowest = BattleContext.Display?.IsDisplayShown == true ? screen.Y * Cards : 0;
        return Share(camera.ToScreen(place - aside).X, camera.ToScreen(place + aside).X, 0, screen.X)
            * Share(camera.ToScreen(place).Y, camera.OverHead(Object).Y, lowest, screen.Y);

        static float Share(float low, float high, float first, float last) =>
            MathF.Max(0, MathF.Min(high, last) - MathF.Max(low, first)) / MathF.Max(1, high - low);
    }

    void UpdateHealthLeft() => Left = (float)status!.GetCurrentHP() / status.GetBaseHP();
}
