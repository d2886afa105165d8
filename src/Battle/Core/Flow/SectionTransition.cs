namespace Fablemarch.Battle;

/// <summary>
/// Moves the heroes to the next section (part of a stage with one fight): they gather, walk there, and each starts to
/// fight on arrival.
/// </summary>
sealed class SectionTransition(StagePlayController course)
{
    /// <summary>Speed of the camera on the way to the next section, in sections per second.</summary>
    const float ScrollSpeed = 0.375f;

    readonly List<StagePlayController.SectionMoveHero> movers = [];
    readonly List<SceneObject> units = [];
    int onTheirWay;
    bool hasFirstArrived, isCameraMoving;
    float startLine; // Position along the x axis at which the heroes enter the next section.

    public bool IsUnderWay { get; private set; }

    /// <summary>Whether the heroes are still gathering before they walk to the next section.</summary>
    public bool IsWaiting { get; private set; }

    /// <summary>Whether all heroes have arrived in the new section. They don't attack before that.</summary>
    public bool HaveAllArrived { get; set; } = true;

    /// <summary>Whether the camera stands still between the end of a section and the start of the next one.</summary>
    public bool IsCameraStill { get; private set; }

    public bool IsToBoss { get; private set; }

    /// <summary>
    /// Seconds until the first hero arrives in the next section, where the enemies enter then. The largest number if
    /// no hero walks there.
    /// </summary>
    public float SecondsToArrival
    {
        get
        {
            float least = float.MaxValue;
            if (!course.isScroll || hasFirstArrived) return least;
            foreach (var mover in movers)
            {
                if (mover.IsDie()) continue;
                least = MathF.Min(least, (startLine - mover.hero.Transform.Position.X) / mover.speed);
            }
            return MathF.Max(0, least);
        }
    }

    /// <summary>
    /// Whether the battle is lost. Checked on the way too, because heroes can still die of poison or explosions.
    /// </summary>
    bool IsLost => course.isOver || course.IsDefeated;

    public IEnumerator<Wait> Play()
    {
        if (IsUnderWay) yield break;
        IsUnderWay = true;
        var map = BattleContext.Field.worldMapSettingManager;
        if (map != null) map.TurnOnAfterSection(course.wave + StagePlayController.Stage.SS - 1);
        BattleContext.Units.GroupControl.ClearSection();

        BattleContext.Field.interactionManager?.CallBack();
        foreach (var hero in course.hmanager.heros) if (hero != null) hero.Get<StageAIHandler>()!.Movement.Stop();
        while (IsWaiting = !Gather())
        {
            yield return Wait.Frame;
            if (!IsLost) continue;
            GiveUp();
            yield break;
        }

        course.CountSection();
        IsCameraStill = true;
        yield return Wait.For(course.SectionStory.Tell(StageEventScript.SECTION_KIND.END));
        if (IsLost)
        {
            GiveUp();
            yield break;
        }

        StartWalk();
        float next = course.GetWaveStartPosX() + course.waveLength;
        course.Start(Scroll());
        BattleContext.Field.enviromentmanager.SetEnvironmentEffectPosition(next, StagePlayController.SectionDepth);
        startLine = next + 1;
        foreach (var mover in movers) course.Start(Walk(mover));
        while (!hasFirstArrived && movers.Count > 0)
        {
            yield return Wait.Frame;
            if (!IsLost) continue;
            GiveUp();
            yield break;
        }

        BattleContext.Clock.SetTimeScale();
        course.EnterSection();
        End();
        while (onTheirWay > 0) yield return Wait.Frame;
        HaveAllArrived = true;
        if (map != null) map.TurnOffBeforeSection(course.wave + StagePlayController.Stage.SS - 1);

        // On the way, nobody has checked whether the battle is over. Without enemies in the new section, nobody would
        // do it later.
        course.CheckGameEnd(immediatelyDefeat: false, isBlue: true);
        course.CheckGameEnd(immediatelyDefeat: false, isBlue: false);
    }

    public void End()
    {
        BattleContext.Camera.stopMotionBlur();
        IsUnderWay = IsCameraStill = false;
    }

    /// <summary>
    /// Lets the camera follow the units: in the first section after the delay in seconds, in later ones as soon as the
    /// camera has arrived.
    /// </summary>
    public IEnumerator<Wait> Follow(float delay)
    {
        if (course.wave == 0) yield return Wait.Seconds(delay);
        else while (isCameraMoving) yield return Wait.Frame;
        BattleContext.Camera.SetCameraType();
        BattleContext.Camera.playGameCamera();
    }

    /// <summary>Starts the AI of each hero on arrival, until all heroes have arrived.</summary>
    public IEnumerator<Wait> StartHeroes()
    {
        while (true)
        {
            foreach (var mover in movers)
            {
                if (!mover.isArriveBeforeStart) continue;
                mover.isArriveBeforeStart = mover.aihandler.isPause = false;
                mover.aihandler.startAI();
            }
            if (onTheirWay <= 0) break;
            yield return Wait.Frame;
        }
        BattleContext.Units.GroupControl.ResumeHeroes();
        BattleContext.Units.GroupControl.StartHeroes();
    }

    /// <summary>Stops the heroes that are ready to leave the section. Returns true if all of them are ready.</summary>
    bool Gather()
    {
        bool ready = true;
        foreach (var hero in course.hmanager.heros) ready &= Gather(hero);
        return ready & Gather(course.Escort);

        static bool Gather(SceneObject? hero)
        {
            if (hero == null) return true;
            var actor = hero.Get<StageAnimationHandler>()!;
            bool isReady = actor.IsSectionMoveable();
            if (isReady) actor.playIdle();
            else if (!actor.isDebuffMove()) actor.Skills.EndLoop(); // Ends a looping skill after its current round.
            return isReady;
        }
    }

    void StartWalk()
    {
        IsToBoss = course.LeaveSection();
        LineUp();
        BattleContext.Clock.SetDefaultTimeScaleForBattle();
        course.pauseBuffTimer();
        BattleContext.Units.GroupControl.PauseHeroes();
        HaveAllArrived = hasFirstArrived = false;
        onTheirWay = 0;
        BattleContext.Camera.playMotionBlur();
        BattleContext.Camera.playWaveCamera();
    }

    /// <summary>Ends the battle because a hero can't reach the next section.</summary>
    void GiveUp()
    {
        if (course.isOver) return;
        HaveAllArrived = true;
        End();
        course.DefeatBlueTeam();
    }

    /// <summary>
    /// Sends each hero to its formation position in the next section, and summoned units to the middle of the
    /// formation.
    /// </summary>
    void LineUp()
    {
        movers.Clear();
        int place = 0;
        float length = course.waveLength;
        var places = course.heroVecs;
        BattleContext.Units.GetMoveUnits(units);
        for (int i = 0; i < places.Length; i++) places[i].X += length;
        foreach (var unit in units)
            if (!unit.Get<StageAIHandler>()!.isBlueSummon && place < places.Length) Send(unit, places[place++].X);
        if (course.Escort != null)
        {
            var placement = BattleContext.Field.placementmanager;
            placement.linkVec += new Vector3(length, 0, 0);
            Send(course.Escort, placement.linkVec.X);
        }
        foreach (var unit in units)
            if (unit.Get<StageAIHandler>()!.isBlueSummon) Send(unit, course.GetWaveStartPosX() + length * 1.5f);

        void Send(SceneObject unit, float x)
        {
            var mover = new StagePlayController.SectionMoveHero();
            mover.SetData(unit, new(x, 0, unit.Transform.Position.Z));
            movers.Add(mover);
        }
    }

    /// <summary>Turns the unit and lets it walk to the start line of the section, from where its AI moves it.</summary>
    IEnumerator<Wait> Walk(StagePlayController.SectionMoveHero mover)
    {
        onTheirWay++;
        var place = mover.hero.Transform;
        var start = place.Position;
        float angle = place.Euler.Y;
        Step();
        for (float t = 0; t < 1 && !mover.IsDie();)
        {
            yield return Wait.Frame;
            t += course.Clock.Delta * 5;
            angle += course.Clock.Delta * mover.rotate * 90 * 10;
            if (MathF.Abs(angle - 90) < 10) angle = 90;
            Step();
            Face(angle);
        }

        float rate = mover.speed / (mover.heroPos.X - start.X);
        for (float t = 0; t < 1 && !mover.IsDie() && place.Position.X < startLine;)
        {
            Face(90);
            Step();
            t += course.Clock.Delta * rate;
            place.Position = Vector3.Lerp(start, mover.heroPos, MathF.Min(t, 1));
            yield return Wait.Frame;
        }

        hasFirstArrived = true;
        onTheirWay--;
        mover.isArriveBeforeStart = true;
        if (mover.hero != null)
            mover.aihandler.Start(mover.aihandler.Movement.WalkIn(mover.speed, mover.heroPos.X - startLine));

        void Step()
        {
            if (!mover.IsDie()) mover.anihandler.playDoMove(mover.anihandler.getMovingSpeed(mover.speed));
        }

        void Face(float degrees)
        {
            if (!mover.IsDie()) place.Euler = new(0, degrees, 0);
        }
    }

    /// <summary>Moves the camera to the next section, then starts the entrance of the boss.</summary>
    IEnumerator<Wait> Scroll()
    {
        var camera = BattleContext.Camera;
        var wall = BattleContext.Field.worldWall.Transform;
        var (start, wallPlace) = (camera.Transform.Position, wall.LocalPosition);
        var end = start + new Vector3(course.waveLength, 0, 0);
        isCameraMoving = true;
        for (float t = 0; t < 1 && isCameraMoving;)
        {
            yield return Wait.FrameEnd;
            t += course.Clock.Delta * ScrollSpeed;
            camera.ScrollTo(Vector3.Lerp(start, end, MathF.Min(t, 1)));
            wall.Position = wallPlace + end; // Position of the wall after the transition.
        }
        isCameraMoving = false;
        camera.ScrollTo(end);
        wall.LocalPosition = wallPlace;
        while (!course.isWaveStart) yield return Wait.Frame;
        course.StartBossAI();
    }
}
