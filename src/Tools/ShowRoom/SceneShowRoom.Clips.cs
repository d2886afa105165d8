namespace Fablemarch.Tools;

// The clips of the unit on show. Skills hit the dummy by the rules of real battles.
public sealed partial class SceneShowRoom
{
    static readonly IReadOnlyList<string> usual = ["idle", "move", "come", "cheer", "damage", "down", "death"];

    Coroutine? playing;
    SceneObject? film;

    public required ScrollList Clips { get; set; }
    public required Toggle Loops { get; set; }
    public required Toggle Films { get; set; }

    /// <summary>Names of all animation clips of the figure, skills first.</summary>
    public IReadOnlyList<string> ClipNames
    {
        get
        {
            var names = Models.Model.Get<Figure>()!.Model!.ClipNames;
            return [.. names.OrderBy(GroupOf).ThenBy(name => name, StringComparer.Ordinal)];

            static int GroupOf(string name)
            {
                if (name.StartsWith("skill", StringComparison.Ordinal)) return 0;
                return usual.Contains(name) ? 1 : 2;
            }
        }
    }

    /// <summary>Plays a clip once, or again and again until another one is chosen.</summary>
    public void Play(string clip)
    {
        StopSkillCamera();
        playing = Start(PlayOn(clip));
    }

    public void StopSkillCamera()
    {
        playing?.Stop();
        playing = null;
        StopFilm();
    }

    void ShowClips() => Clips.Show(ClipNames, (row, clip) =>
    {
        row.Name = clip;
        string text = InterfaceLanguage.Get(Loop).Texts[$"unit_{clip}_name_{Models.Script.id}"];
        row.Part<Label>("Name").Text = text.StartsWith("unit_", StringComparison.Ordinal) ? clip : text;
        row.Part<Label>("About").Text =
            FormattableString.Invariant($"{clip}  {Models.Model.Get<Figure>()!.Model!.Clip(clip)!.Length:0.##}");
        row.Get<Button>()!.Tapped = () => Play(clip);
    });

    IEnumerator<Wait> PlayOn(string clip)
    {
        var model = Models.Model;
        var (player, place) = (model.Get<ClipPlayer>()!, model.Transform.Position);
        // A unit that has left the field by its own skill returns to fight.
        model.Get<StageAIHandler>()!.isPause = true;
        do
        {
            if (Films.On) Film(model);
            if (!Films.On && Strike(clip))
                while (model != null && model.Get<StageAnimationHandler>()!.CheckPlayingSkill())
                    yield return Wait.Frame;
            else if (player.Play(clip, StopMode.All) is { } state)
            {
                state.Wrap = Loops.On ? Wrap.Loop : Wrap.Once;
                state.Time = 0;
                yield return Wait.Seconds(state.Length);
            }
            if (model == null) yield break;
            model.Transform.Position = place;
            Models.Model.Transform.Euler = new(0, turned, 0);
            yield return Wait.Frame;
        }
        while (Loops.On);
        player.Play("idle", StopMode.All);
        StopSkillCamera();
    }

    /// <summary>
    /// Starts a clip as a skill with its effects on the target. Returns false if the clip isn't a skill, or can't be
    /// used.
    /// </summary>
    bool Strike(string clip)
    {
        if (!clip.StartsWith("skill", StringComparison.Ordinal)
            || !int.TryParse(clip.AsSpan("skill".Length), out int slot) || slot > SkillSlot.LastChoice)
        {
            return false;
        }
        if (slot >= SkillSlot.FirstChoice)
            Models.Model.Get<StageUnitStatus>()!.GetHeroData().AdditionalSkillIndex = slot - SkillSlot.FirstChoice;
        var target = Targets.GetTarget(!Models.IsBlue);
        StepUp(target, slot);
        return SkillTrial.Use(Models.Model, Math.Min(slot, SkillSlot.FirstChoice), target);
    }

    /// <summary>
    /// Moves the unit as near to its target as it would walk in a battle. For a large monster, the striking part is
    /// what must be near.
    /// </summary>
    void StepUp(SceneObject target, int slot)
    {
        const float RangeShare = 0.85f; // Share of the unit's range at which it attacks.
        var (model, skill) = (Models.Model, Models.Script.GetSkill(slot));
        model.Transform.Euler = new(0, 90, 0);
        var (part, turn) = model.Get<SuperMonsterController>() is { } monster
            ? (monster.GetSkillPart(slot), monster.GetSkillPartRotationY(slot))
            : (model, 0);
        float apart = VisualSize.Of(model).Girth + VisualSize.Of(target).Girth
            + Models.Script.GetAttackRange() * RangeShare;
        if (skill.GetSkillRangeDistance() is > 0 and var far) apart = MathF.Min(apart, far * RangeShare);
        var wanted = target.Transform.Position
            - Vector3.Transform(Vector3.UnitZ, Angles.Yaw(90 + turn)) * MathF.Min(2 * UnitOffset, apart);
        model.Transform.Position += (wanted - part.Transform.Position) with { Y = 0 };
    }

    /// <summary>Shows the unit alone with the camera of its chain attack.</summary>
    void Film(SceneObject model)
    {
        StopFilm();
        var figure = model.Get<Figure>()!;
        var shot = FilmShot.Of(Resources.Load<SceneObject>("battle/film/ending")!.Part("Takes"), model.Name,
            figure.Model!.Weapon);
        if (shot.Camera is not { } camera) return;
        (Targets.IsSeen, figure.ShowsFace) = (false, false);
        film = new SceneObject("Film");
        film.Transform.Position = model.Transform.Position;
        film.Transform.Euler = new(0, model.Transform.Euler.Y - shot.Turn, 0);
        film.Transform.LocalScale = new(ChainAttackFilm.StatureOf(figure));
        var eye = new SceneObject("Eye", film).Add<Camera>();
        (eye.FieldOfView, eye.Order) = (40, Camera.Order + 1);
        var player = film.Add<ClipPlayer>();
        player.Add(camera);
        player.Play(camera.Name)!.Wrap = Wrap.Hold;
    }

    void StopFilm()
    {
        if (film == null) return;
        film.Destroy();
        film = null;
        Targets.IsSeen = true;
        if (Models.Model != null) Models.Model.Get<Figure>()!.ShowsFace = true;
    }
}
