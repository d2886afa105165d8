namespace Fablemarch.Game;

/// <summary>Somebody in a place does something over and over: <c>&lt;Act clip="cheer"/&gt;</c> beside his figure. With a way he walks it there and back.</summary>
public sealed class Act : Component
{
    public string Clip { get; set; } = "idle";

    /// <summary>From where he stands, in the place's own directions.</summary>
    public Vector3 Way { get; set; }

    public float Speed { get; set; } = 1.6f;

    /// <summary>How long he rests at either end.</summary>
    public float Pause { get; set; } = 3;

    /// <summary>He begins so many seconds into it.</summary>
    public float From { get; set; }

    protected override void OnShow()
    {
        var player = Object.GetOrAdd<ClipPlayer>();
        if ((player.Play(Clip) ?? player.Play("idle")) is { } state) state.Time = From;
        if (Way != default) Start(Walk(player));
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
