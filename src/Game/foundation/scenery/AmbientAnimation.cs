namespace Fablemarch.Game;

/// <summary>Somebody in a place does something over and over: <c>&lt;AmbientAnimation clip="cheer" from="0.4"/&gt;</c>
/// beside his figure. With a way he walks it there and back.</summary>
public sealed class AmbientAnimation : Component
{
    Vector3 size;

    public string Clip { get; set; } = "idle";

    /// <summary>He begins so many seconds into it, so that nobody breathes in step.</summary>
    public float From { get; set; }

    public float Pace { get; set; } = 1;

    /// <summary>From where he stands, in the place's own directions.</summary>
    public Vector3 Way { get; set; }

    public float Speed { get; set; } = 1.6f;

    /// <summary>How long he rests at either end.</summary>
    public float Pause { get; set; } = 3;

    /// <summary>From 0 to 1: how far his colours are gone, as in one who is asleep.</summary>
    public float Grey { get; set; }

    /// <summary>How much he grows with each breath; for the great ones, whose sleep is seen from afar.</summary>
    public float Breath { get; set; }

    /// <summary>For whoever has given him something else to do, or another size.</summary>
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
