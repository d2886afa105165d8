using Direction = Fablemarch.Game.StageEventScript.SCREEN_DIRECTION;

namespace Fablemarch.Battle;

/// <summary>Controls the actors and the camera in the story scenes of a battle.</summary>
sealed partial class StoryDirector
{
    /// <summary>Position of a section's middle along the z axis, in metres.</summary>
    public const float SectionMiddle = 7.5f;

    // Seconds for which a scene shows its dark panel instead of the talk box, to draw attention to something.
    const float FocusTime = 1.5f;
    const float EntranceDelay = 0.5f; // Seconds before an actor enters.
    const float RisingSeconds = 0.4f; // Seconds in which an actor rises from the ground.

    /// <summary>Direction in degrees of actors who get up: towards the camera and the left.</summary>
    const float TowardsCameraAngle = 205;

    /// <summary>
    /// Direction in degrees of actors who enter before a fight: towards the heroes, with the face visible.
    /// </summary>
    const float TowardsHeroes = 225;

    /// <summary>Longest time in real seconds for which a scene waits for a chain attack.</summary>
    const float LongestChain = 20;

    readonly EventSceneHandler scene;
    readonly StoryWalks walks;
    readonly StorySpeakers speakers;
    readonly StoryCast cast = new();
    readonly List<SceneObject> actors = [];
    readonly HashSet<SceneObject> leaving = [];
    readonly StoryPlaces places;
    readonly TreeWatcher watcher;
    SceneObject? approached;
    SceneObject? expected; // Actor who will enter soon before the fight. The camera makes room already.
    Coroutine? zooming;
    bool isTouchedAway;

    public StoryDirector(EventSceneHandler scene)
    {
        this.scene = scene;
        walks = new(this, scene);
        speakers = new(scene);
        places = new(actors);
        watcher = new(this, scene);
    }

    public static float SectionStart => BattleContext.Controller!.GetWaveStartPosX();

    public bool IsZoomedIn { get; private set; }

    /// <summary>Whether any actors are visible, or the camera shows a close-up.</summary>
    public bool IsInSight => IsZoomedIn || actors.Exists(IsShown);

    /// <summary>Creates the actors of a scene in advance.</summary>
    public List<SceneObject> Prepare(IReadOnlyList<int> ids) => cast.Prepare(ids, scene.resourcemanager.Object.Parent);

    public void Clear() => cast.Clear();

    public void SetWatcher() => watcher.Place(Find(TreeWatcher.Unit));

    public void LookAtWatcher() => watcher.Show();

    /// <summary>Lets the unit in the tree hide, if it is still there.</summary>
    public void DismissWatcher() => watcher.Dismiss();

    /// <summary>Whether an actor has appeared in the present scene, and hasn't been removed.</summary>
    public bool Contains(SceneObject actor) => actors.Contains(actor);

    /// <summary>Adds the actors that the camera must show to the list.</summary>
    public void AddActors(List<SceneObject> list)
    {
        if (BattleContext.Controller is not { } controller) return;
        foreach (var actor in actors)
            if (actor != null && controller.IsInSectionRange(actor.Transform.Position)) list.Add(actor);
    }

    /// <summary>
    /// Adds the actors to the list who are on the stage before the first fight, or will soon enter it. Actors who have
    /// nearly left it are omitted.
    /// </summary>
    public void AddActorsOfOpening(List<SceneObject> list)
    {
        const float Width = 23, WidthForLeaving = 18; // Metres from the start of the section.
        foreach (var actor in actors)
        {
            if (actor != expected && !IsShown(actor)) continue;
            float width = IsLeaving(actor) ? WidthForLeaving : Width;
            if (actor.Transform.Position.X - SectionStart < width) list.Add(actor);
        }
    }

    /// <summary>Whether an actor walks away, or only walks past the heroes.</summary>
    public bool IsLeaving(SceneObject actor) => leaving.Contains(actor);

    /// <summary>Adds the positions of the actors that the camera must show to the list.</summary>
    public void AddPlaces(List<Vector3> list)
    {
        using var seen = scene.Loop.RentList<SceneObject>();
        AddActors(seen);
        foreach (var actor in seen) list.Add(actor.Transform.Position);
    }

    public void Show(SceneObject actor)
    {
        Add(actor);
        Reveal(actor);
    }

    /// <summary>Notes that an actor walks away and will be removed then.</summary>
    public void LetGo(SceneObject actor) => leaving.Add(actor);

    public void Remove(SceneObject actor)
    {
        actors.Remove(actor);
        leaving.Remove(actor);
        actor.Active = false;
    }

    /// <summary>Shows who speaks after the battle.</summary>
    public void Speak(StageEventScript row)
    {
        bool isWatcher = row.direction_kind == StageEventScript.DIRECTION_KIND.MSG_AND_SCREEN;
        if (BattleContext.IsOver && !isWatcher) watcher.Dismiss();
        speakers.Show(row, actors);
    }

    /// <summary>
    /// Returns the picture for the text of a speaker. There is none for an actor whom the camera shows.
    /// </summary>
    public string FindPicture(string speaker) =>
        speakers.Find(speaker, actors) == null ? speaker : TalkEvent.SpeakerWithoutPicture;

    /// <summary>
    /// Prepares for the next table row of the scene. If it contains a text, the player's skipping of actions ends.
    /// </summary>
    public void Begin(bool isWord) => isTouchedAway &= !isWord;

    /// <summary>Returns the coroutine for the actions of a table row. Null if the row has none.</summary>
    public IEnumerator<Wait>? StepsOf(StageEventScript row) => row.screen_direction switch
    {
        Direction.PLAY_CHAIN_ATTACK => PlayChain(static chain => chain.PlayEventChainAttack()),
        Direction.PLAY_CHAIN_ATTACK_FOR_LOW_HP_TARGET => PlayOfferedChain(),
        Direction.ZOOM_OUT => ZoomOut(),
        Direction.FOCUSING => Focus(),
        _ => StepsOf(row, StageEventScript.setEventHeroList(row.screen_direction_value)),
    };

    /// <summary>Returns the movements for a row of the scene.</summary>
    IEnumerator<Wait>? StepsOf(StageEventScript row, List<int> ids)
    {
        if (ids is not [> 0, ..]) return null;
        if (StoryColumn.For(row.screen_direction) is { } march)
            return walks.WalkAcross(row, cast.Find(ids) ?? Prepare(ids), march);
        return Find(ids[0]).OrNull() is { } actor ? StepsOf(row, actor, ids[0]) : null;
    }

    /// <summary>Returns the movements for a row of the scene.</summary>
    IEnumerator<Wait>? StepsOf(StageEventScript row, SceneObject actor, int id)
    {
        bool isDefence = row.sort == StageEventScript.SORT.DEFENCE;
        return row.screen_direction switch
        {
            Direction.ENTER => isDefence ? EnterDefence(actor, id) : StepOnStage(actor),
            Direction.ENTER_AT_BOSS_POS => GetUp(actor),
            Direction.ENTER_AT_PREV => walks.WalkIn(actor, row),
            Direction.ENTER_AT_NEXT => walks.GoOn(actor, row),
            Direction.OUT_DESTORY => Leave(actor, isDefence),
            Direction.ZOOM_IN => actor == approached ? null : ZoomIn(actor),
            Direction.SKILL_PLAY => PlaySkill(actor, $"skill{row.screen_direction_value2}"),
            _ => null,
        };
    }

    /// <summary>Lets an actor enter after a short pause, so that the player first sees who is already there.</summary>
    IEnumerator<Wait> StepOnStage(SceneObject actor)
    {
        var place = places.FindFree(new(SectionStart + 13, 0, SectionMiddle), actor, SectionMiddle);
        Add(actor);
        actor.Transform.LocalPosition = place;
        expected = actor;
        yield return Wait.For(Pause(EntranceDelay));
        expected = null;
        yield return Wait.For(Enter(actor, place, TowardsHeroes));
    }

    /// <summary>Whether the player has skipped the current actions with a tap. Applies until the next text.</summary>
    public bool IsTouchedAway() => isTouchedAway |= scene.IsActing && TalkEvent.IsTouched(scene.Loop);

    public IEnumerator<Wait> Pause(float seconds)
    {
        for (float passed = 0; passed < seconds && !IsTouchedAway(); passed += scene.Clock.Delta)
            yield return Wait.Frame;
    }

    IEnumerator<Wait> Enter(SceneObject actor, Vector3 place, float turn)
    {
        Add(actor);
        (actor.Transform.LocalPosition, actor.Transform.LocalEuler) = (place, new(0, turn, 0));
        BattleContext.Heroes.PlayHeroAppear(actor);
        StoryWalks.Rest(actor);
        // The actor unfolds from the ground, as the bodies of bosses fold up.
        const float Flattest = -0.97f;
        var figure = actor.Get<Figure>()!;
        try
        {
            for (float t = 0; t < RisingSeconds && !IsTouchedAway(); t += scene.Clock.Delta)
            {
                float share = Ease.Soft.At(t / RisingSeconds);
                figure.PoseOffset = new() { Stretch = float.Lerp(Flattest, 0, share) };
                yield return Wait.Frame;
            }
        }
        finally
        {
            figure.PoseOffset = default;
        }
    }

    IEnumerator<Wait> EnterDefence(SceneObject actor, int id)
    {
        (actor.Transform.LocalPosition, actor.Transform.LocalEuler) = (Vector3.Zero, new(0, 180, 0));
        BattleContext.Heroes.PlayHeroAppear(actor);
        actor.Get<SoundHandler>()!.Come(new HeroData(id, 0, 0));
        return walks.PlayClip(actor, "come");
    }

    IEnumerator<Wait> PlaySkill(SceneObject actor, string clip)
    {
        if (!actor.Active) Reveal(actor);
        return walks.PlayClip(actor, clip);
    }

    static IEnumerator<Wait> Leave(SceneObject actor, bool isDefence)
    {
        if (isDefence)
        {
            BattleContext.Heroes.PlayHeroExit(actor);
            yield return Wait.Seconds(BattleContext.Heroes.HeroAppearExitTerm);
        }
        if (actor != null) actor.Active = false;
        yield return Wait.Frame;
    }

    public IEnumerator<Wait> ZoomIn(SceneObject actor) =>
        Zoom(true, BattleContext.Camera.updateMainCameraZoomIn(actor));

    public IEnumerator<Wait> ZoomOut() => Zoom(false, BattleContext.Camera.updateMainCameraZoomOut());

    /// <summary>
    /// Gives the camera back to the fight. After the battle it stays where it is, because it shows the winners next.
    /// </summary>
    public void EndZoom()
    {
        if (!BattleContext.IsOver) scene.Start(ZoomOut());
        else
        {
            zooming?.Stop();
            IsZoomedIn = false;
            BattleContext.Camera.Talk.StopListening();
        }
    }

    /// <summary>
    /// Moves the camera to an actor or back, and waits for the movement. If the player skips the scene, the waiting
    /// ends, but the camera still completes its movement.
    /// </summary>
    IEnumerator<Wait> Zoom(bool isIn, IEnumerator<Wait> way)
    {
        zooming?.Stop();
        IsZoomedIn = isIn;
        var flight = scene.Start(way);
        zooming = flight;
        while (!flight.Ended && !IsTouchedAway()) yield return Wait.Frame;
    }

    IEnumerator<Wait> Focus()
    {
        scene.talkevent!.OpenAlphaPanel();
        yield return Wait.For(Pause(FocusTime));
        scene.talkevent.CloseAlphaPanel();
    }

    IEnumerator<Wait> PlayOfferedChain()
    {
        scene.talkevent!.MakeRoom();
        yield return Wait.For(BattleContext.Field.chainAttackManager.OfferEventChainAttackForLowHPTarget());
        scene.ClearTalk();
        yield return Wait.For(PlayChain(static chain => chain.PlayEventChainAttackForLowHPTarget()));
    }

    IEnumerator<Wait> PlayChain(Action<ChainAttackManager> begin)
    {
        var chain = BattleContext.Field.chainAttackManager;
        begin(chain);
        double latest = scene.Clock.RealNow + LongestChain;
        // The pause before the next chain attack is of no interest after the battle.
        while (chain.isPlayingChainAttack && !(BattleContext.IsOver && !chain.IsShown) && scene.Clock.RealNow < latest)
            yield return Wait.Frame;
    }

    /// <summary>Finds an actor, or creates him.</summary>
    SceneObject? Find(int id) => cast.Find(id) ?? Prepare([id]).FirstOrDefault();

    public void Add(SceneObject actor)
    {
        if (!actors.Contains(actor)) actors.Add(actor);
    }

    static void Reveal(SceneObject actor)
    {
        actor.Active = true;
        actor.Get<ShadowScript>()?.TurnOnShadow();
    }

    public static bool IsShown(SceneObject actor) => actor is { Destroyed: false, ActiveInScene: true };
}
