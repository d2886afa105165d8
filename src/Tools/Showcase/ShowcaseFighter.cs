namespace Fablemarch.Tools;

/// <summary>
/// Simple fighter for the showcase, a demo battle without the real rules. It walks to the nearest enemy, strikes, falls
/// and gets up again.
/// </summary>
public sealed class ShowcaseFighter : Component
{
    const float AttackDistance = 2.1f; // Distance in metres from which a fighter attacks.
    // Seconds in which the first skill is ready again. Each further one needs 3 seconds more.
    const float RechargeSeconds = 7;

    // Number of copies of each hit effect. A skill strikes several times, and each blow needs its own.
    const int EffectsPerKind = 3;

    readonly List<Effect> sparks = [];
    readonly IEnumerable<Wait> fighting, falling;
    readonly PooledCoroutine<string> playing;
    readonly PooledCoroutine<ShowcaseFighter> throwing;
    float flash;
    string wanted = "";
    ShowcaseFighter? foe;

    public ShowcaseFighter()
    {
        fighting = Fight();
        falling = Fall();
        playing = new(Play);
        throwing = new(Throw, EffectsPerKind);
    }

    public bool Left { get; set; }

    public string Title { get; set; } = "";

    public float Power { get; set; } = 0.16f;

    public float Health { get; private set; } = 1;

    /// <summary>How far each of the fighter's two skills is charged, from 0 to 1.</summary>
    public float[] Charge { get; } = [0.4f, 0.1f];

    public bool Standing => Health > 0;

    /// <summary>
    /// Called each time the fighter is wounded, with the fighter, the lost share of its health, and whether the wound
    /// was a heavy one.
    /// </summary>
    [NotCopied]
    public Action<ShowcaseFighter, float, bool>? Hurt { get; set; }

    public Vector3 Crown => Figure.At("head", new(0, 0.95f, 0));

    Figure Figure => Object.Get<Figure>()!;

    ClipPlayer Clips => Object.Get<ClipPlayer>()!;

    Agent Agent => Object.Get<Agent>()!;

    /// <summary>Uses a charged skill for the next blow. Returns false if it isn't charged.</summary>
    public bool Use(int skill)
    {
        if (Charge[skill] < 1 || !Standing) return false;
        (Charge[skill], wanted) = (0, Loop.StringCache.Get($"skill{skill + 1}"));
        Spark<AuraEffect>(Transform.Position).Size = 1.1f;
        return true;
    }

    protected override void OnCreate()
    {
        foreach (string clip in (ReadOnlySpan<string>)["move", "idle", "skill0", "skill1", "skill2", "death", "cheer"])
            _ = Clips[clip];
        for (int armour = 0; armour < 2; armour++) Loop.Sounds.LengthOf(HitSound(armour));
        for (int i = 0; i < EffectsPerKind; i++)
            sparks.AddRange([CreateEffect<SlashEffect>(), CreateEffect<BurstEffect>(), CreateEffect<BoltEffect>()]);
        sparks.Add(CreateEffect<AuraEffect>());
    }

    protected override void OnShow() => Start(fighting.GetEnumerator());

    protected override void OnFrame()
    {
        for (int i = 0; i < Charge.Length; i++)
            Charge[i] = MathF.Min(1, Charge[i] + Clock.Delta / (RechargeSeconds + 3 * i));
        flash = MathF.Max(0, flash - Clock.Delta * 5);
        Figure.Material = Figure.Material with { Flash = Color.White.Fade(flash) };
    }

    protected override void OnClipEvent(ClipEvent moment)
    {
        if (foe == null || !Standing) return;
        if (moment.Name == "DamageEvent") Strike(foe);
        else if (moment.Name == "ThrowEvent") Start(throwing.With(foe));
    }

    IEnumerable<Wait> Fight()
    {
        yield return Wait.For(playing.With("come"));
        while (true)
        {
            foe = Nearest();
            if (foe == null) yield return Wait.For(playing.With("cheer"));
            else if (Vector3.Distance(Transform.Position, foe.Transform.Position) > AttackDistance)
            {
                Clips.CrossFade("move", 0.12f);
                Agent.GoTo(foe.Transform.Position);
                yield return Wait.Seconds(0.2f);
            }
            else
            {
                Agent.Stop();
                // Turned a little towards the spectator, so that faces are visible.
                Transform.Face(foe.Transform.Position - Transform.Position - new Vector3(0, 0, 0.6f));
                string clip = wanted != "" ? wanted : "skill0";
                wanted = "";
                yield return Wait.For(playing.With(clip));
                Clips.CrossFade("idle", 0.15f);
                yield return Wait.Seconds(Loop.VisualDice.Between(0.1f, 0.5f));
            }
        }
    }

    IEnumerable<Wait> Play(CoroutineArguments<string> clip)
    {
        if (Clips.CrossFade(clip.Value, 0.1f) is not { } state) yield break;
        state.Time = 0;
        yield return Wait.Seconds(state.Length);
    }

    IEnumerable<Wait> Throw(CoroutineArguments<ShowcaseFighter> arguments)
    {
        var target = arguments.Value;
        var bolt = Spark<BoltEffect>(Figure.At("chest"));
        (bolt.Goal, bolt.Length) = (target.Figure.At("chest"), 0.35f);
        yield return Wait.Seconds(0.35f);
        if (target != null) Strike(target);
    }

    void Strike(ShowcaseFighter target)
    {
        bool heavy = Loop.VisualDice.Next() < 0.2f;
        var slash = Spark<SlashEffect>(Figure.At("chest"));
        slash.Transform.Rotation = Transform.Rotation;
        (slash.Tilt, slash.Length) = (Loop.VisualDice.Between(-70, 30), 0.35f);
        Spark<BurstEffect>(target.Figure.At("chest")).Size = heavy ? 1.2f : 0.8f;
        Loop.Sounds.Play(HitSound(target.Id % 2), 0.4f);
        target.TakeHit(Power * Loop.VisualDice.Between(0.7f, 1.2f) * (heavy ? 1.8f : 1), heavy);
    }

    void TakeHit(float wound, bool heavy)
    {
        if (!Standing) return;
        (Health, flash) = (MathF.Max(0, Health - wound), 0.8f);
        Hurt?.Invoke(this, wound, heavy);
        if (!Standing)
        {
            StopAll();
            Start(falling.GetEnumerator());
        }
    }

    IEnumerable<Wait> Fall()
    {
        Agent.Stop();
        yield return Wait.For(playing.With("death"));
        for (float burnt = 0; burnt < 1; burnt += Clock.Delta)
        {
            Figure.Material = Figure.Material with { Burn = burnt };
            yield return Wait.Frame;
        }
        Figure.Material = Figure.Material with { Burn = 1 };
        yield return Wait.Seconds(1.5f);
        Agent.Warp(new(12 + (Left ? -1 : 1) * Loop.VisualDice.Between(6, 9), 0, Loop.VisualDice.Between(3, 12)));
        (Figure.Material, Health) = (default, 1);
        Start(fighting.GetEnumerator());
    }

    ShowcaseFighter? Nearest()
    {
        ShowcaseFighter? best = null;
        float least = float.MaxValue;
        foreach (var figure in Loop.View.Figures)
        {
            if (figure.Object.Get<ShowcaseFighter>() is not { Standing: true } other || other.Left == Left) continue;
            var way = other.Transform.Position - Transform.Position;
            // Distances in depth count more, so that fighters keep to their lanes and don't end up in one crowd.
            float away = MathF.Abs(way.X) + 3 * MathF.Abs(way.Z);
            if (away < least) (best, least) = (other, away);
        }
        return best;
    }

    string HitSound(int armour) => Loop.StringCache.Get($"sounds/effects/hit_{3 + Id % 3}_{1 + armour}");

    /// <summary>Plays an effect of a type at a position. Reuses the effect object that was used longest ago.</summary>
    T Spark<T>(Vector3 at) where T : Effect
    {
        int place = 0;
        while (sparks[place] is not T) place++;
        var spark = sparks[place];
        sparks.RemoveAt(place);
        sparks.Add(spark);
        spark.Object.Active = false;
        spark.Transform.Position = at;
        spark.Object.Active = true;
        return (T)spark;
    }

    static T CreateEffect<T>() where T : Effect, new()
    {
        var spark = new SceneObject(typeof(T).Name) { Active = false }.Add<T>();
        spark.Stays = true;
        return spark;
    }
}
