namespace Fablemarch.Game;

/// <summary>
/// Repeats a clip on a figure in the background: <c>&lt;AmbientAnimation clip="cheer" from="0.4"/&gt;</c>. With <see cref="Way"/>, the figure walks
/// there and back.
/// </summary>
public sealed class AmbientAnimation : Component
{
    Vector3 size;

    public string Clip { get; set; } = "idle";

    /// <summary>Seconds that the clip is ahead at the start, so that figures don't move in step.</summary>
    public float From { get; set; }

    public float Pace { get; set; } = 1;

    /// <summary>Way that the figure walks, relative to its place and in the directions of its parent.</summary>
    public Vector3 Way { get; set; }

    public float Speed { get; set; } = 1.6f;

    /// <summary>Seconds of rest at each end of the way.</summary>
    public float Pause { get; set; } = 3;

    /// <summary>Loss of colour from 0 to 1, for sleeping figures.</summary>
    public float Grey { get; set; }

    /// <summary>Growth with each breath, as a share of the size. For large figures, whose breath is visible from far away.</summary>
    public float Breath { get; set; }

    /// <summary>Applies changed settings or another size.</summary>
    public void BeginAnew()
    {
        OnFirstFrame();
        OnShow();
    }

    protected override void OnFirstFrame()
    {
        size = Transform.LocalScale;
        if (Object.Get<Figure>() is { } figure && figure.Material.Grey != Grey) figure.Material = figure.Material with { Grey = Grey };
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
            player.CrossFade("move", 0.15f);
            Transform.LocalEuler = new(0, MathF.Atan2(there ? Way.X : -Way.X, there ? Way.Z : -Way.Z) * 180 / MathF.PI, 0);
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
