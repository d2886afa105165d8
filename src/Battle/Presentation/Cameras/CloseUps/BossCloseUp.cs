namespace Fablemarch.Battle;

/// <summary>
/// Shows a boss that uses its skill for low health, falls and is revived, or can be hit by the chain attack that a
/// story offers. Falling heroes stay in the picture.
/// </summary>
sealed class BossCloseUp : CloseUp
{
    readonly PooledCoroutine<SceneObject> steps;
    readonly List<SceneObject> heroes = new(8); // Heroes who are shown with the boss.

    public BossCloseUp(CameraCloseUps closeUps) : base(closeUps) => steps = new(Play);

    public IEnumerator<Wait> Play(SceneObject boss) => steps.With(boss);

    IEnumerable<Wait> Play(CoroutineArguments<SceneObject> boss)
    {
        // Shortest time in real seconds. A boss that is revived is shown for this time after it has got up.
        const float Shortest = 0.7f;
        using var hold = Rig.Hold();
        float end = Shortest;
        for (float t = 0; boss.Value != null && (t < end || CloseUps.IsBossOffered); t += Clock.RealDelta)
        {
            if (boss.Value.Get<StageAnimationHandler>()?.GetNowState() == ActorState.REVIVAL) end = t + Shortest;
            hold.FollowsFight = CameraCloseUps.IsFightGoingOn;
            if (!hold.FollowsFight) MoveCamera(boss.Value);
            yield return Wait.Frame;
        }
    }

    void MoveCamera(SceneObject boss)
    {
        // Factor for the field of view of a usual close-up, and least one as a share of the narrowest in a fight.
        const float Wider = 1.15f, Narrowest = 0.7f;
        heroes.Clear();
        AddHeroes(heroes, IsFallingHero);
        var (start, fieldOfView) = CloseUps.FindView(boss);
        fieldOfView = MathF.Max(fieldOfView * Wider, Rig.minHeroCameraFov * Narrowest);
        var beside = LeaveRoomForText(new(start with { Y = Rig.defaultCameraPos.Y }, fieldOfView), boss);
        var view = new CameraView(Frame(boss, fieldOfView).Nearest(beside), fieldOfView);
        CloseUps.SetCast(heroes, view);
        CloseUps.AddToCast(boss);
        Rig.MoveView(view, Rig.Glide(0.2f));
        Rig.CatchUp(Frame(boss, Rig.mainCamera.FieldOfView));
    }

    /// <summary>
    /// Returns the position of the camera for a view in which the boss isn't in the middle of the picture, but beside
    /// the text of a story.
    /// </summary>
    Vector3 LeaveRoomForText(CameraView view, SceneObject boss)
    {
        if (BattleContext.Field.stageEvent is not { SpeaksDuringFight: true, talkevent: { } text })
            return view.Position;
        float halfWidth = Rig.FindHalfWidth(view, boss.Transform.Position - Rig.Transform.Position);
        return view.Position - Rig.ViewRight * (text.FindMiddleOfFreePart() * halfWidth);
    }

    /// <summary>
    /// Calculates the camera positions that show the boss from its feet to the top of its head, also while it jumps,
    /// and the falling heroes.
    /// </summary>
    CameraFraming Frame(SceneObject boss, float fieldOfView)
    {
        var framing = Rig.CreateFraming(fieldOfView);
        framing.Add(GetTopOfHead(boss) - Rig.Transform.Position, default);
        Rig.ShowGroundInFront(ref framing, boss);
        foreach (var hero in heroes) Rig.Show(ref framing, hero);
        return framing;
    }
}
