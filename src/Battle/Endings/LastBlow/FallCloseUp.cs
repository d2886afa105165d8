namespace Fablemarch.Battle;

/// <summary>
/// Shows how a boss or the last opponent falls, together with those who have defeated it. If the battle is over, the
/// camera stays until the heroes gather beside the body.
/// </summary>
sealed class FallCloseUp : CloseUp
{
    /// <summary>
    /// Shortest time in real seconds for which a fall is shown: of the boss whose death ends the battle (FinalFall), of
    /// a boss that dies during the battle (PassingFall), and of the last opponent in a match (MatchFall).
    /// </summary>
    const float FinalFall = 2.8f, PassingFall = 2, MatchFall = 1.2f;

    /// <summary>Longest time in real seconds for which a fall at the end of a battle is shown.</summary>
    const float LongestFall = 6;

    /// <summary>
    /// Real seconds for which a boss whose death ends the battle is still shown when it lies on the ground.
    /// </summary>
    const float Lain = 0.5f;

    /// <summary>
    /// Real seconds in which the camera reaches the falling unit. Afterwards it follows the unit slowly.
    /// </summary>
    const float ArrivalSeconds = 1;

    // The falling unit and those who have defeated it, as long as they are shown, and the places at which they stand.
    readonly List<SceneObject> cast;
    readonly List<Vector3> places;

    readonly GroupPicture picture;
    readonly float narrowest; // Least field of view, as a share of the narrowest one in a fight.
    float seconds, end; // Real seconds since the close-up has begun, and after which it ends.
    float lying; // When the last boss has come to lie.
    bool haveGathered; // Whether the heroes run to the sides of the last boss.

    /// <param name="striker">Hero of the last blow. Null if the blow isn't shown.</param>
    /// <param name="winners">Heroes who are shown until they go away.</param>
    public FallCloseUp(CameraCloseUps closeUps, SceneObject fallen, SceneObject? striker,
        IEnumerable<SceneObject> winners) : base(closeUps)
    {
        // Factor for the size of the striker, who jumps and raises the arms, but only for a moment.
        const float CheeringBriefly = 1.15f;
        Fallen = fallen;
        Striker = striker;
        cast = [fallen, .. winners];
        places = cast.ConvertAll(static unit => unit.Transform.Position);
        picture = new(closeUps) { Liveliness = CheeringBriefly };
        narrowest = FindNarrowest(fallen);
        end = BattleMode.Current.IsDuel ? MatchFall : PassingFall;
    }

    /// <summary>The boss or last opponent.</summary>
    public SceneObject Fallen { get; }

    /// <inheritdoc cref="CameraCloseUps.Shot"/>
    public ShotPicture? Shot { get; set; }

    /// <summary>
    /// Whether the picture of the shot is over, so that the hero already stands beside the fallen one.
    /// </summary>
    public bool IsAfterShot { get; private set; }

    /// <inheritdoc cref="CameraCloseUps.Striker"/>
    public SceneObject? Striker { get; private set; }

    /// <inheritdoc cref="CameraCloseUps.IsFallUnfinished"/>
    public bool IsUnfinished { get; private set; }

    /// <summary>Highest place for heads, see <see cref="CameraFraming"/>.</summary>
    public static float HighestHead =>
        CameraCloseUps.IsFreeOfDisplay ? CameraFraming.BelowLastDeath : CameraFraming.BelowDeath;

    /// <summary>Whether a dead unit still moves.</summary>
    static bool IsFalling(SceneObject unit) => unit is { Destroyed: false, ActiveInScene: true }
        && FindFallClip(unit) is { } fall && fall.Time < fall.Clip.StillFrom;

    /// <summary>Whether the last story scene follows or has begun.</summary>
    static bool IsStoryNext => BattleContext.Controller is { isOver: true, SectionStory: var story }
        && (story.IsOn || story.Has(StageEventScript.SECTION_KIND.END));

    public IEnumerator<Wait> Play()
    {
        using var hold = Rig.Hold();
        try
        {
            for (; seconds < end; seconds += Clock.RealDelta)
            {
                Prolong();
                UpdateStriker();
                UpdateGathering();
                if (haveGathered && !IsFalling(Fallen)) yield break;
                LeaveOutOthers();
                PlaceLastBoss();
                hold.FollowsFight = CameraCloseUps.IsFightGoingOn;
                CloseUps.ShowAlone(!hold.FollowsFight);
                if (BattleContext.IsOver && BattleContext.Clock.isDeath || Shot is { HasHit: true }) Shot?.PutBeside();
                if (!hold.FollowsFight && cast.Count > 0) MoveCamera();
                ShowShot();
                yield return Wait.Frame;
            }
        }
        finally
        {
            if (!haveGathered) CloseUps.DrawBack();
            CloseUps.ShowAlone(false);
            Shot?.End();
            CloseUps.Fall = null;
        }
    }

    /// <summary>
    /// Returns the least field of view. It is smaller for small units, measured before they collapse.
    /// </summary>
    static float FindNarrowest(SceneObject fallen)
    {
        // Height of a boss from which its fall is shown with the whole field of view, and least share for smaller ones.
        const float LargeBoss = 3.4f, SmallBoss = 0.6f;
        const float FieldOfView = 0.55f;
        return FieldOfView * Math.Clamp(VisualSize.Of(fallen).Height / LargeBoss, SmallBoss, 1);
    }

    /// <summary>Sets when the close-up ends, as far as it is known in this frame.</summary>
    void Prolong()
    {
        // Longest times in real seconds: if the last story scene follows, and for a boss that has fallen while it
        // speaks, and whose monsters still fight.
        const float UntilStory = 10, LastWords = 4.5f;
        if (BattleContext.IsOver && !BattleMode.Current.IsDuel)
            end = MathF.Max(end, IsFalling(Fallen) ? Math.Clamp(seconds + Lain, FinalFall, LongestFall) : FinalFall);
        if (CameraCloseUps.IsBossSpeaking) Stay(LastWords);
        if (IsStoryNext) Stay(UntilStory); // The story ends the close-up when the boss gets up.
        else if (BattleEnding.IsBehindChainResults) Stay(LongestFall);

        // The close-up lasts at least until the next frame.
        void Stay(float longest) => end = MathF.Max(end, MathF.Min(seconds + Clock.RealDelta * 2, longest));
    }

    /// <summary>Shows the shot that decides the battle as long as the slow motion lasts, then draws back.</summary>
    void ShowShot()
    {
        if (Shot == null || !BattleContext.IsOver) return;
        if (BattleContext.Clock.isDeath) Shot.Show();
        else if (Shot is { HasHit: true, HasLeft: false } && !haveGathered)
        {
            IsAfterShot = true;
            Shot.Leave(CloseUps.Goal);
        }
        else
        {
            Shot.End();
            Shot = null;
        }
    }

    /// <summary>Forgets the striker when the player has seen how the unit has fallen, and by whom.</summary>
    void UpdateStriker()
    {
        // Real seconds for which the striker is shown wherever it goes, while the banner names it.
        const float StrikerSeconds = 1.8f;
        bool isBoss = BattleContext.Controller?.Ending.Boss == Fallen;
        if (BattleContext.IsOver && isBoss && IsFalling(Fallen)) lying = seconds;
        IsUnfinished = seconds < MathF.Max(Striker == null ? 0 : StrikerSeconds, lying + Lain);
        if (!IsUnfinished) Striker = null;
    }

    void UpdateGathering()
    {
        bool hadGathered = haveGathered;
        haveGathered = BattleContext.Phase >= EndingPhase.Gathering;
        if (haveGathered && !hadGathered) CloseUps.DrawBack();
    }

    /// <summary>Leaves out units that have disappeared, and winners who have gone away.</summary>
    void LeaveOutOthers()
    {
        for (int i = cast.Count - 1; i >= 0; i--)
        {
            if (Striker != null && cast[i] == Striker) places[i] = Striker.Transform.Position;
            if (IsThere(cast[i], places[i])) continue;
            cast.RemoveAt(i);
            places.RemoveAt(i);
        }
    }

    bool IsThere(SceneObject unit, Vector3 place)
    {
        const float LongestWay = 1.5f; // Distance that a winner may move.
        if (unit is not { Destroyed: false, ActiveInScene: true }) return false;
        return unit == Fallen || Vector3.Distance(unit.Transform.Position, place) <= LongestWay;
    }

    /// <summary>
    /// Turns the face of the last boss to the spectator, and makes room for the heroes beside it. Earlier bosses may
    /// revive, and must look where they did. If the boss has fallen before the last enemy, brings its body beside them
    /// while the camera flies there.
    /// </summary>
    void PlaceLastBoss()
    {
        const float FlightSeconds = 0.8f; // Real seconds in which the camera nearly reaches the last enemy.
        var body = BattleContext.Controller?.Ending.LastBody;
        if (body != null && body.Object == Fallen)
        {
            // The player doesn't see how a super monster moves, because its picture begins with a cut.
            float step = Shot is { IsOfColossal: true, HasHit: false } ? 1 : Rig.Glide(0.15f);
            Fallen.Transform.Rotation = Quaternion.Slerp(Fallen.Transform.Rotation, FindDirection(Fallen), step);
            if (BattleContext.IsOver) MakeRoom(body, step);
        }
        else if (body != null && BattleContext.Phase == EndingPhase.Fall && seconds < FlightSeconds)
        {
            MakeRoom(body, Rig.Glide(0.15f));
            BringBeside(body);
        }
        // Otherwise the hero would be drawn beside the unit's real place, and cover it.
        if (BattleContext.IsOver && cast.Contains(Fallen) && Fallen.Get<ReactionPose>() is { SideOffset: not 0 })
            VictoryCheer.StandWhereDrawn(Fallen);
    }

    /// <summary>
    /// Returns the direction to which the last boss turns while it falls, so that its face is visible.
    /// </summary>
    public static Quaternion FindDirection(SceneObject boss)
    {
        // Directions in degrees: towards the camera and a hero at the left (ToLeft) or right side (ToRight), from whom
        // the boss falls away, or almost straight towards the camera if it sits or falls on its side (OnSide). A hat
        // would hide the face if the head were nearer to the camera than the feet.
        const float ToLeft = 230, ToRight = 130, OnSide = 190;
        string clip = boss.Get<StageAnimationHandler>()?.Clips.Death?.Name ?? "";
        bool isWinnerAtRight = BattleContext.Camera.CloseUps.IsWinnerAtRight;
        return Angles.Yaw(clip switch
        {
            "death" or "death_down" => ToLeft,
            "death_side_down" => OnSide, // In this clip, the head is always at the left.
            "death_back" or "death_back_right" => isWinnerAtRight ? ToRight : ToLeft,
            _ => isWinnerAtRight ? OnSide : -OnSide,
        });
    }

    /// <summary>
    /// Moves a boss that falls or lies at an edge of the section a step inwards, so that the heroes can gather at both
    /// of its sides. The heroes, the last enemy and the camera move with it.
    /// </summary>
    /// <param name="share">Share of the missing distance.</param>
    void MakeRoom(Figure boss, float share)
    {
        var body = Rig.Loop.Scenes.Get<OcclusionFader>()?.LyingBoss;
        if (body == null && share == 1) body = VictoryPlaces.MeasureLying(boss);
        if (body == null) return;
        var step = VictoryPlaces.FindMissingRoom(body.Value) * share;
        using var units = Rig.Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, units);
        foreach (var unit in units.Union([Fallen, boss.Object])) unit.Transform.Position += step;
        for (int i = 0; i < places.Count; i++) places[i] += step;
    }

    /// <summary>Moves the body of the last boss a step nearer to the last enemy and its hero.</summary>
    void BringBeside(Figure boss)
    {
        const float Gap = 1.5f; // Distance to the side between the body and the nearest of both.
        if (Rig.Loop.Scenes.Get<OcclusionFader>()?.LyingBoss is not var (low, high)) return;
        float middle = (low.X + high.X) / 2, side = MathF.Sign(Fallen.Transform.Position.X - middle);
        float nearest = CloseUps.Cast.Where(one => one != boss.Object).Append(Fallen)
            .Min(one => (CameraManager.PlaceOf(one).X - middle) * side);
        float missing = Gap - nearest + (high.X - low.X) / 2;
        boss.Transform.Position -= new Vector3(side * missing * Rig.Glide(0.15f), 0, 0);
    }

    void MoveCamera()
    {
        picture.Units.Clear();
        picture.Units.AddRange(cast);
        picture.Centre.Clear();
        if (picture.Units.Remove(Fallen)) picture.Centre.Add(Fallen.Get<Figure>()!);
        // In the pose of the blow.
        if (Striker != null && BattleContext.Clock.isDeath) picture.Centre.Add(Striker.Get<Figure>()!);
        AddHeroes(picture.Units, IsAlsoShown);
        picture.HighestHead = HighestHead;
        picture.LowestFeet = CameraCloseUps.IsFreeOfDisplay ? CameraFraming.AboveFloor : CameraFraming.AboveHeroes;
        picture.Narrowest = CameraCloseUps.IsFreeOfDisplay ? FinalCloseUp.Narrowest : narrowest;
        picture.Approach(FindStep(), catchesUp: Shot == null && (!haveGathered || !CloseUps.IsDrawingBack));
    }

    /// <summary>Whether the close-up also shows a hero who hasn't defeated the unit.</summary>
    bool IsAlsoShown(SceneObject hero)
    {
        if (haveGathered) return true;
        bool hasArrived = seconds >= ArrivalSeconds;
        // At the end, all units in the picture stay in it.
        return BattleContext.IsOver && hasArrived ? CloseUps.IsInPicture(hero) : IsFallingHero(hero);
    }

    /// <summary>
    /// Returns the share of the distance that the camera moves, see <see cref="CameraManager.Glide"/>.
    /// </summary>
    float FindStep()
    {
        // For the last blow of a battle, the camera arrives while the slow motion has only begun. The bystanders are
        // then outside the picture.
        const float ArrivalStep = 0.14f, LastBlowStep = 0.3f;
        const float StartSeconds = 0.35f; // Time in which the camera gathers speed during a battle.
        if (Shot != null) return 0;
        if (haveGathered) return CloseUps.StepBack;
        if (BattleContext.IsDecided && BattleContext.Clock.isDeath && Striker != null && seconds < ArrivalSeconds)
            return LastBlowStep;
        if (seconds >= ArrivalSeconds) return GroupPicture.Drift;
        return ArrivalStep * Ease.Soft.At(MathF.Min(1, seconds / StartSeconds));
    }

    /// <summary>
    /// Returns the hero nearest to the boss. Null if all heroes are too far away to be shown with the boss.
    /// </summary>
    /// <param name="farthest">Largest distance to the body of the boss.</param>
    public static SceneObject? FindNearestHero(SceneObject boss, float farthest = 7.5f)
    {
        var heroes = new List<SceneObject>();
        BattleContext.Units.GetBlueTeamPassiveTarget(false, heroes); // The living ones.
        farthest += VisualSize.Of(boss).Girth;
        heroes.RemoveAll(hero =>
            hero is not { Destroyed: false, ActiveInScene: true } || hero == boss || FindDistance(hero) >= farthest);
        return heroes.MinBy(FindDistance);

        float FindDistance(SceneObject hero) => Vector3.Distance(hero.Transform.Position, boss.Transform.Position);
    }
}
