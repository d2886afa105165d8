namespace Fablemarch.Game;

/// <summary>
/// The end of somebody's story, told as a pop-up book: it opens, each hero has a page of his own, on the last one all stand
/// together and their foe falls. What happens when stands in the clip "clips/film/ending", how each is filmed in <see cref="Take"/>.
/// </summary>
public sealed class Ending : Component
{
    /// <summary>How long the page of one hero is; where he is missing, so much is left out.</summary>
    const float PageTime = 3.5f;

    const float Frame = 1 / 30f, Usual = 1.27f; // Where the head of somebody of ordinary size sits.

    readonly List<Part> parts = [];
    SceneObject? foe, page;
    string words = "";

    /// <summary>Somebody with a part in it.</summary>
    /// <param name="Figure">Drawn as finely as for a portrait.</param>
    /// <param name="Line">What is written under his name.</param>
    /// <param name="Damage">What he has done to the foe.</param>
    public sealed record Part(Figure Figure, string Weapon, Unit.RACE Race, string Name, string Line, Sprite? Face, int Damage);

    /// <summary>How long the picture stays close to a face before the blow.</summary>
    public float CloseUp { get; set; } = 0.95f;

    /// <summary>The page of each race.</summary>
    public SceneObject[] Pages { get; set; } = [];

    /// <summary>The book itself, shut at first.</summary>
    public SceneObject? Book { get; set; }

    public Clip? BookCamera { get; set; }

    /// <summary>The last page, with a place for each hero and one for their foe.</summary>
    public SceneObject? Last { get; set; }

    public Clip? LastCamera { get; set; }

    public SceneObject? Takes { get; set; }

    /// <summary>Holds the camera, and grows with whom it films.</summary>
    public SceneObject? Rig { get; set; }

    public ClipPlayer? CameraAni { get; set; }

    public SceneObject? Turning { get; set; }

    public SceneObject? Slash { get; set; }

    public SceneObject? Burst { get; set; }

    public SceneObject? Scraps { get; set; }

    public EndingScreen? Screen { get; set; }

    /// <param name="heroes">One to three, in their order; the last one ends the story.</param>
    /// <param name="finalWords">What is written across the sky.</param>
    public void Play(IEnumerable<Part> heroes, SceneObject target, string finalWords)
    {
        parts.Clear();
        parts.AddRange(heroes);
        (foe, words) = (target, finalWords);
        foreach (var part in parts) part.Figure.Object.Active = false;
        target.Active = false;
        Object.Active = true;
        Object.Get<ClipPlayer>()!.Play("ending");
    }

    protected override void OnClipEvent(ClipEvent moment)
    {
        switch (moment.Name)
        {
            case "Open": Open(Book, BookCamera, 1); break;
            case "Turn": if (moment.Number <= parts.Count || moment.Number > 3) Turn(); break;
            case "Page": Tell(moment.Number); break;
            case "Last": Gather(); break;
            case "Fall": Start(Fall()); break;
            case "Words": Screen!.Write(words); break;
            case "Cards": Screen!.ShowCards(parts); break;
        }
    }

    void Turn()
    {
        Screen!.HideName();
        Again(Turning!);
    }

    void Tell(int number)
    {
        if (number > parts.Count)
        {
            Object.Get<ClipPlayer>()!["ending"]!.Time += PageTime;
            return;
        }
        var part = parts[number - 1];
        foreach (var other in parts) other.Figure.Object.Active = other == part;
        var take = TakeOf(part);
        var unit = part.Figure.Transform;
        (unit.Position, unit.Euler) = (default, new(0, take.Turn, 0));
        Open(Pages[Math.Clamp((int)part.Race, 1, Pages.Length) - 1], take.Camera, StatureOf(part.Figure));
        Start(Strike(part, take));
    }

    /// <summary>He gathers himself close to the eye, strikes in full sight, and stands still as the picture of it.</summary>
    IEnumerator<Wait> Strike(Part part, Take take)
    {
        var player = part.Figure.Object.Get<ClipPlayer>()!;
        var stripes = page!.GetBelow<StripesEffect>();
        player.Stop();
        if (player.Play(take.Clip) is not { } clip) yield break;
        (clip.Wrap, clip.Time, clip.Speed) = (Wrap.Hold, 0, take.Ready / CloseUp);
        Screen!.ShowName(part);
        yield return Wait.Seconds(CloseUp);
        clip.Speed = 1;
        float blow = clip.Clip.TimeOf("DamageEvent") ?? clip.Clip.TimeOf("ThrowEvent") ?? take.Hold;
        yield return Wait.Seconds(MathF.Max(0, blow - take.Ready));

        // The blow itself: ink on paper, then paper on ink.
        clip.Speed = 0;
        if (stripes != null) stripes.Held = new(255, 248, 231);
        part.Figure.Material = new() { Flash = new(53, 37, 28) };
        yield return Wait.Seconds(2 * Frame);
        if (stripes != null) stripes.Held = new(53, 37, 28);
        part.Figure.Material = new() { Flash = new(255, 248, 231) };
        yield return Wait.Seconds(2 * Frame);
        if (stripes != null) stripes.Held = default;
        part.Figure.Material = default;

        float size = StatureOf(part.Figure);
        if (take.Tilt is { } tilt) Show<SlashEffect>(Slash!, part.Figure.At("chest"), size).Tilt = tilt;
        clip.Speed = 1;
        yield return Wait.Seconds(MathF.Max(0, take.Hold - blow));
        clip.Speed = 0.03f;
    }

    void Gather()
    {
        Open(Last, LastCamera, 1);
        for (int i = 0; i < parts.Count; i++)
        {
            var place = Last!.Find($"Actor{(parts.Count == 1 ? 2 : i + 1)}")!.Transform;
            var unit = parts[i].Figure;
            (unit.Transform.Position, unit.Transform.Rotation) = (place.Position, place.Rotation);
            unit.Object.Active = true;
            var player = unit.Object.Get<ClipPlayer>()!;
            player.Stop();
            player.Play("idle");
        }
        if (foe == null) return;
        var stand = Last!.Find("TargetActor")!.Transform;
        (foe.Transform.Position, foe.Transform.Rotation) = (stand.Position, stand.Rotation);
        foe.Active = true;
    }

    /// <summary>All strike at once, and the foe tips over like a figure cut out of paper.</summary>
    IEnumerator<Wait> Fall()
    {
        foreach (var part in parts)
        {
            var take = TakeOf(part);
            if (part.Figure.Object.Get<ClipPlayer>()!.Play(take.Clip) is { } clip) (clip.Wrap, clip.Time, clip.Speed) = (Wrap.Hold, take.Ready, 1);
        }
        yield return Wait.Seconds(0.15f);
        if (foe == null) yield break;
        var figure = foe.Get<Figure>()!;
        float high = figure.Model!.Height * figure.Size;
        Show<BurstEffect>(Burst!, foe.Transform.Position + new Vector3(-0.3f, high * 0.45f, -0.6f), MathF.Max(1, high * 0.5f)).Size = MathF.Max(1.2f, high * 0.5f);
        foe.Get<ClipPlayer>()!.Play("damage");
        var stands = foe.Transform.Rotation;
        const float Time = 0.5f;
        for (float t = 0; t < 1; t = MathF.Min(1, t + Clock.Delta / Time))
        {
            foe.Transform.Rotation = stands * Angles.ToRotation(new(-88 * t * t * t, 0, 0));
            yield return Wait.Frame;
        }
        foe.Transform.Rotation = stands * Angles.ToRotation(new(-88, 0, 0));
        Again(Scraps!);
        yield return Wait.Seconds(0.4f);
        foreach (var part in parts) part.Figure.Object.Get<ClipPlayer>()!.CrossFade("cheer", 0.15f)?.Wrap = Wrap.Loop;
    }

    Take TakeOf(Part part) => (Takes!.Find(part.Weapon) ?? Takes.Children[0]).Get<Take>()!;

    /// <summary>Another set, seen anew.</summary>
    void Open(SceneObject? set, Clip? camera, float stature)
    {
        if (page != null) page.Active = false;
        page = set;
        if (set != null) set.Active = true;
        Rig!.Transform.LocalScale = new(stature);
        if (camera == null) return;
        CameraAni!.Stop();
        if (!CameraAni.Has(camera.Name)) CameraAni.Add(camera);
        var state = CameraAni.Play(camera.Name)!;
        (state.Wrap, state.Time) = (Wrap.Hold, 0);
    }

    static T Show<T>(SceneObject effect, Vector3 at, float size) where T : Effect
    {
        effect.Transform.Position = at;
        effect.Transform.LocalScale = new(size);
        Again(effect);
        return effect.Get<T>()!;
    }

    static void Again(SceneObject effect)
    {
        effect.Active = false;
        effect.Active = true;
    }

    static float StatureOf(Figure figure) => figure.Model is { } model && model.HasBone("head") ? figure.At("head").Y / Usual : 1;
}
