namespace Fablemarch.Battle;

/// <summary>
/// Short cut scene of a chain attack in the style of a pop-up book: one page for each hero, and a last one on which the
/// target falls.
/// </summary>
public sealed partial class ChainAttackFilm : Component
{
    /// <summary>Seconds for the page of one hero. The film is shorter by this time for each missing hero.</summary>
    const float PageTime = 3.5f;

    /// <summary>Length of the film in seconds with three heroes.</summary>
    const float FilmSeconds = 14.4f;

    /// <summary>Seconds from the fall of the target to the end of the film.</summary>
    internal const float LastFall = 2.4f;

    // Real seconds between two movements of a shaking picture. A flash lasts twice as long.
    const float FrameSeconds = 1 / 30f;
    const float GlintTime = 0.3f; // Real seconds before the hit at which the hero's eyes gleam.
    const float BeforeBlowSeconds = 0.3f; // Real seconds of the attack clips that are shown before the last hit.
    const float PortraitAngle = 162; // Direction in degrees in which a hero stands during the close-up.

    const float NormalNeckHeight = 1.27f; // Height of the neck of a unit of normal size, in metres.
    const float NormalHeight = 2.2f; // Height of the top of the hat of a unit of normal size, in metres.

    readonly List<Part> parts = [];
    SceneObject? foe, page;
    string words = "";
    double stoppedAt, stoppedSeconds;

    /// <summary>Data of one hero in the film: figure, weapon, texts and damage.</summary>
    /// <param name="Figure">Figure with the details of a portrait.</param>
    /// <param name="Line">Text under the name.</param>
    /// <param name="Deed">Effect of the skill, as a text.</param>
    /// <param name="Damage">Damage to the target.</param>
    public sealed record Part(Figure Figure, string Weapon, Unit.RACE Race, string Name, string Line, Sprite? Face,
        string Deed, int Damage);

    /// <summary>Seconds for which the hero's face is shown before the hit.</summary>
    public float CloseUp { get; set; } = 1.15f;

    /// <summary>Objects of the book's pages, one for each race of heroes.</summary>
    public SceneObject[] Pages { get; set; } = [];

    /// <summary>Object of the book, which is closed at the start of the film.</summary>
    public SceneObject? Book { get; set; }

    public Clip? BookCamera { get; set; }

    /// <summary>Object of the last page, with positions for the heroes and their target.</summary>
    public SceneObject? Last { get; set; }

    public Clip? LastCamera { get; set; }

    public SceneObject? Takes { get; set; }

    /// <summary>Parent object of the film's camera. Its scale follows the size of the filmed unit.</summary>
    public SceneObject? Rig { get; set; }

    public ClipPlayer? CameraAni { get; set; }

    public SceneObject? Turning { get; set; }

    public SceneObject? Glint { get; set; }

    /// <summary>Effect at the target when it is hit.</summary>
    public SceneObject? Burst { get; set; }

    /// <summary>Effect of flying paper scraps where the target falls to the ground.</summary>
    public SceneObject? Scraps { get; set; }

    public ChainAttackCaptions? Screen { get; set; }

    /// <summary>Whether the film stands still. Only set this while game time stands still, too.</summary>
    public bool IsStopped
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (value) stoppedAt = Clock.RealNow;
            else stoppedSeconds += Clock.RealNow - stoppedAt;
            CinemaPlay.SetRealTime(Object, !value);
        }
    }

    /// <summary>Real time in seconds, without the time for which the film was stopped.</summary>
    double Now => (IsStopped ? stoppedAt : Clock.RealNow) - stoppedSeconds;

    /// <summary>Length of the film in seconds.</summary>
    public static float LengthFor(int heroes) => FilmSeconds - (3 - heroes) * PageTime;

    /// <summary>Creates a hero's page of the film.</summary>
    /// <param name="figure">Figure of the hero, or of its double.</param>
    public static Part PartOf(HeroData hero, Figure figure, int damage)
    {
        var unit = hero.UNIT_SCRIPT;
        return new(figure, figure.Model!.Weapon, unit.race, unit.name, hero.GetPassiveSkill().SkillName,
            HeroFace.GET_FACE_SPRITE(hero.GetFace()), ChainAttackResultUI.SkillText(hero.GetChainSkill()), damage);
    }

    /// <summary>Starts the film.</summary>
    /// <param name="heroes">One to three heroes in their order. The last one is the finisher.</param>
    /// <param name="finalWords">Words that are written across the sky.</param>
    public void Play(IEnumerable<Part> heroes, SceneObject target, string finalWords)
    {
        parts.Clear();
        parts.AddRange(heroes);
        (foe, words) = (target, finalWords);
        foreach (var part in parts) part.Figure.Object.Active = false;
        target.Active = false;
        Object.Active = true;
        var player = Object.Get<ClipPlayer>()!;
        player.Stop();
        player.Play("ending");
    }

    /// <summary>Ends the film, hides the book and removes the film's references to the figures.</summary>
    public void Stop()
    {
        if (page != null) page.Active = false;
        (page, foe) = (null, null);
        parts.Clear();
        Screen!.Clear();
        Object.Active = false;
    }

    protected override void OnClipEvent(ClipEvent moment)
    {
        switch (moment.Name)
        {
            case "Open": Open(Book, BookCamera, 1); break;
            case "Turn": Turn(moment.Number); break;
            case "Page": HandleClipEvent(moment); break;
            case "Last": ShowLastPage(); break;
            case "Fall": Start(Fall()); break;
            case "Words": Screen!.Write(words); break;
            case "Cards": Screen!.ShowCards(parts); break;
        }
    }

    /// <summary>Waits for some real seconds, in which the time while the film is stopped doesn't count.</summary>
    Wait Pass(float seconds)
    {
        const double Rounding = 1e-6; // Seconds by which sums of frame times may be too short.
        double end = Now + seconds;
        return Wait.Until(() => Now + Rounding >= end);
    }

    /// <summary>Starts the effect of a turning page, in the colour of the next hero's page.</summary>
    void Turn(int next)
    {
        if (next <= parts.Count)
            Turning!.Get<PageTurnEffect>()!.Print =
                PageOf(parts[next - 1]).GetBelow<StripesEffect>(hiddenToo: true)!.Color;
        RestartEffect(Turning!);
        Loop.Sounds.Play("sounds/effects/page_turn");
    }

    void HandleClipEvent(ClipEvent moment)
    {
        if (moment.Number > parts.Count)
        {
            // Skips the page, to just before the next event.
            Object.Get<ClipPlayer>()!["ending"]!.Time = moment.Time + PageTime - 0.01f;
            return;
        }
        var part = parts[moment.Number - 1];
        foreach (var other in parts) other.Figure.Object.Active = other == part;
        var shot = GetShot(part);
        Screen!.HidePlate();
        var unit = part.Figure.Transform;
        (unit.Position, unit.Euler) = (default, new(0, PortraitAngle, 0));
        Open(PageOf(part), shot.Camera, StatureOf(part.Figure));
        Start(Strike(part, shot));
    }

    /// <summary>Coroutine that shows one hero: a close-up of the face, the hit, and a still picture.</summary>
    IEnumerator<Wait> Strike(Part part, FilmShot shot)
    {
        var (player, stripes) = (part.Figure.Object.Get<ClipPlayer>()!, page!.GetBelow<StripesEffect>()!);
        player.Stop();
        player.Play("show");
        (part.Figure.Posing, stripes.Speed) = (true, 0.8f);
        yield return Pass(CloseUp - GlintTime);
        Glint!.Transform.Position = part.Figure.At("eyes", new(-0.1f, 0.02f, 0.3f));
        Glint.Get<GlintEffect>()!.Size = 0.14f * Rig!.Transform.LocalScale.X;
        RestartEffect(Glint);
        yield return Pass(GlintTime);

        // A large hero steps far towards the camera for the hit, however low its head is.
        Rig.Transform.LocalScale = new(MathF.Max(Rig.Transform.LocalScale.X, part.Figure.Size));
        part.Figure.Transform.Euler = new(0, shot.Turn, 0);
        if (player.Play(shot.Clip) is not { } clip) yield break;
        float blow = shot.BlowIn(clip.Clip);
        clip.Wrap = Wrap.Hold;
        clip.Time = MathF.Max(0, blow - shot.Lead);
        clip.Speed = 1;
        stripes.Speed = 4;
        yield return Pass(blow - clip.Time);

        clip.Speed = 0;
        yield return Wait.For(Ink(part.Figure, stripes));
        Flash(shot, part.Figure, stripes.Light);
        Start(Shake(0.12f * Rig!.Transform.LocalScale.X));
        if (shot.Follow > 0)
        {
            clip.Speed = 1;
            yield return Pass(shot.Follow);
        }
        (clip.Speed, stripes.Speed) = (0, 1.5f);
        yield return Pass(0.45f);
        stripes.Speed = 0.25f;
        Screen!.ShowPlate(part);
    }

    /// <summary>
    /// Coroutine that shows the hit for a few frames as a dark figure on a light page, then in reversed colours.
    /// </summary>
    IEnumerator<Wait> Ink(Figure figure, StripesEffect stripes)
    {
        var (ink, paper) = (new Color(53, 37, 28), new Color(255, 248, 231));
        (stripes.Held, figure.Material) = (paper, new() { Flash = ink });
        yield return Pass(2 * FrameSeconds);
        (stripes.Held, figure.Material) = (ink, new() { Flash = paper });
        yield return Pass(2 * FrameSeconds);
        (stripes.Held, figure.Material) = (default, default);
    }

    static void Flash(FilmShot shot, Figure figure, Color light)
    {
        if (shot.Spark.OrNull() is not { } spark) return;
        spark.Transform.Position = figure.At("chest");
        spark.Transform.Rotation = figure.Transform.Rotation;
        switch (spark.Get<Effect>())
        {
            case SlashEffect slash: slash.Color = light; break;
            case BoltEffect bolt:
                bolt.Color = light;
                spark.Transform.Position = figure.At("heldR", new(0, 0.5f, 0));
                bolt.Goal = figure.At("chest") + new Vector3(7, 0.3f, 0.5f);
                break;
        }
        RestartEffect(spark);
    }

    IEnumerator<Wait> Shake(float force)
    {
        for (int i = 0; i < 7; i++)
        {
            var way = new Vector3(i % 2 * 2 - 1, HashNoise.ValueAt(i) * 2 - 1, 0);
            Rig!.Transform.LocalPosition = way * (force * (1 - i / 7f));
            yield return Pass(FrameSeconds);
        }
        Rig!.Transform.LocalPosition = default;
    }

    /// <summary>Returns the page for the race of a hero.</summary>
    SceneObject PageOf(Part part) => Pages[Math.Clamp((int)part.Race, 1, Pages.Length) - 1];

    FilmShot GetShot(Part part) => FilmShot.Of(Takes!, part.Figure.Object.Name, part.Weapon);

    /// <summary>Shows another page and starts its camera movement.</summary>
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

    static void RestartEffect(SceneObject effect)
    {
        effect.Active = false;
        effect.Active = true;
    }

    public static float StatureOf(Figure figure)
    {
        if (figure.Model is not { } model || !model.HasBone("head")) return 1;
        return MathF.Max(figure.At("head").Y / NormalNeckHeight, model.Body.Y * figure.Size / NormalHeight);
    }
}
