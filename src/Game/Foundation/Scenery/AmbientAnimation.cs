namespace Fablemarch.Game;

/// <summary>
/// Repeats an animation clip on a background figure: <c>&lt;AmbientAnimation clip="cheer" from="0.4"/&gt;</c>. With
/// <see cref="Way"/>, the figure also walks to and fro.
/// </summary>
public sealed class AmbientAnimation : Component
{
    Vector3 size;

    public string Clip { get; set; } = "idle";

    /// <summary>
    /// Start time within the clip, in seconds. Different values prevent that several figures move in step.
    /// </summary>
    public float From { get; set; }

    public float Pace { get; set; } = 1;

    /// <summary>
    /// Distance and direction that the figure walks from its position and back, relative to its parent object.
    /// </summary>
    public Vector3 Way { get; set; }

    /// <summary>Metres a second at which the figure walks.</summary>
    public float Speed { get; set; } = 1.2f;

    /// <summary>Seconds that the figure rests at each end of its walk.</summary>
    public float Pause { get; set; } = 3;

    /// <summary>Loss of colour from 0 (none) to 1 (grey), for sleeping figures.</summary>
    public float Grey { get; set; }

    /// <summary>Growth of the figure with each breath, as a share of its size. It is meant for large figures.</summary>
    public float Breath { get; set; }

    /// <summary>Restarts the animation, so that changed settings or another size take effect.</summary>
    public void BeginAnew()
    {
        OnFirstFrame();
        OnShow();
    }

    protected override void OnFirstFrame()
    {
        size = Transform.LocalScale;
        if (Object.Get<Figure>() is { } figure && figure.Material.Grey != Grey)
            figure.Material = figure.Material with { Grey = Grey };
    }

    protected override void OnShow()
    {
        var player = Object.GetOrAdd<ClipPlayer>();
        if ((player.Play(Clip) ?? player.Play("idle")) is { } state) (state.Time, state.Speed) = (From, Pace);
        if (Way != default) Start(Walk(player));
    }

    protected override void OnFrame()
    {
        if (Breath == 0) return;
        float swell = Breath * MathF.Sin((float)Clock.Now * 1.3f + From);
        Transform.LocalScale = size * new Vector3(1 + swell * 0.4f, 1 + swell, 1 + swell * 0.4f);
    }

    IEnumerator<Wait> Walk(ClipPlayer player)
    {
        var (home, facing) = (Transform.LocalPosition, Transform.LocalEuler);
        float whole = Way.Length() / Speed, passed = From;
        for (bool there = true; ; there = !there)
        {
            // One second of the clip covers one metre.
            if (player.CrossFade("walk", 0.3f) is { } steps) steps.Speed = Speed / Transform.LocalScale.X;
            else player.CrossFade("move", 0.15f);
            Transform.LocalEuler =
                new(0, MathF.Atan2(there ? Way.X : -Way.X, there ? Way.Z : -Way.Z) * 180 / MathF.PI, 0);
            for (; passed < whole; passed += Clock.Delta)
            {
                Transform.LocalPosition = home + Way * (there ? passed / whole : 1 - passed / whole);
                yield return Wait.Frame;
            }
            passed = 0;
            Transform.LocalEuler = facing;
            player.CrossFade(Clip, 0.2f);
            yield return Wait.Seconds(Pause);
        }
    }
}
