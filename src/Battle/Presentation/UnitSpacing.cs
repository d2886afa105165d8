namespace Fablemarch.Battle;

/// <summary>
/// Draws overlapping units a little apart, and away from bosses and their words. Their real positions, which count in
/// the battle, aren't changed.
/// </summary>
/// <param name="visibleUnits">All units of the current frame.</param>
sealed partial class UnitSpacing(List<VisibleUnit> visibleUnits)
{
    /// <summary>
    /// Required distance between two units, as a share of the sum of their half widths: during the fight (ArmsLength),
    /// and where each has a fixed place (Elbows).
    /// </summary>
    const float ArmsLength = 1.35f, Elbows = 0.85f;

    /// <summary>Additional distance between units while a close-up shows the hero who has defeated a boss.</summary>
    const float BesideWinner = 0.5f;

    /// <summary>
    /// Largest offset at which a unit is drawn beside its real position to keep it apart from ordinary units. For
    /// bosses, see <see cref="FarthestFromBoss"/>.
    /// </summary>
    const float Farthest = 0.8f;

    /// <summary>Largest additional offset that keeps units apart which are drawn beside the same boss.</summary>
    const float BesideBoss = 2.2f;

    /// <summary>Share of the way to its place beside a boss that a unit takes in one frame at most.</summary>
    const float Step = 0.3f;

    /// <summary>
    /// Parting: speed at which units are drawn apart, per second and relative to the missing distance. Returning: the
    /// same for their return to the real position.
    /// </summary>
    const float Parting = 6, Returning = 2.5f;

    /// <summary>
    /// Speeds in units of length per second: the highest one at which units are drawn apart (Fastest), and the lowest
    /// one at which a standing fighter moves (Slowest).
    /// </summary>
    const float Fastest = 5, Slowest = 1;

    /// <summary>Share of a unit's height, from the ground, that others may hide.</summary>
    const float Legs = 0.25f;

    /// <summary>
    /// Distance between the real positions of two units that have passed each other from which they are drawn on their
    /// new sides.
    /// </summary>
    const float Passing = 0.3f;

    /// <summary>
    /// Largest half width that counts when heroes are drawn at the sides of a boss (BroadestBoss) or of a super monster
    /// (BroadestColossal). NarrowestColossal: the smallest one of a super monster, whose arms reach to the side.
    /// </summary>
    const float BroadestBoss = 2.5f, BroadestColossal = 4, NarrowestColossal = 3;

    /// <summary>
    /// Largest offset at which a unit is drawn beside its real position, so that it doesn't cover a boss.
    /// </summary>
    const float FarthestFromBoss = 4.5f;

    /// <summary>Distance that heroes keep from the middle of a super monster's head that lies on the ground.</summary>
    const float BesideHead = 1.2f;

    /// <summary>Distance that units keep from the body of the last boss, if they would stand in front of it.</summary>
    const float BesideBody = 0.2f;

    /// <summary>
    /// How much nearer the other side of a boss must be before a unit changes to it during the fight. Without this,
    /// units would change sides again and again.
    /// </summary>
    const float SideChange = 1;

    /// <summary>
    /// InFront: distance in front of a super monster up to which heroes are drawn at their real positions.
    /// FarthestBack: largest distance by which heroes further in front are drawn nearer to it.
    /// </summary>
    const float InFront = 2, FarthestBack = 4;

    /// <summary>
    /// LeavingFall: speed at which units are drawn aside so that a boss on view is visible, in units of length per real
    /// second. LeavingBoss: the same for other bosses, per second of battle time.
    /// </summary>
    const float LeavingFall = 7, LeavingBoss = 3;

    /// <summary>
    /// Speed at which a unit comes out from behind a boss that walks past, in units of length per second of battle
    /// time.
    /// </summary>
    const float LeavingHiding = 8;

    // Sideways offsets at which a unit would cover another one, or text would cover it.
    readonly List<(float Left, float Right)> covering = new(8);
    readonly List<Box> text = new(3); // Areas of the screen that the words of a boss cover during the fight.
    Transform eye = null!; // The camera through which the player sees the units.
    (Vector3 Low, Vector3 High) lying;
    float lyingHead; // Way along the x axis from a super monster to its head while that lies on the ground.
    Vector3? falling; // Place of the unit whose fall the camera shows.

    static Clock Clock => Loop.Current.Clock;

    /// <summary>Moves all units a step nearer to the offsets at which the player sees them best.</summary>
    /// <param name="lastBody">Box in which the body of the last boss lies or will lie. Not used without one.</param>
    public void Part((Vector3 Low, Vector3 High) lastBody, Transform camera)
    {
        (eye, lying) = (camera, lastBody);
        Vector3 right = eye.Right, up = eye.Up;
        text.Clear();
        // While a story offers a chain attack, the heroes leave the picture, also behind the text.
        if (CameraCloseUps.IsBossSpeaking && !BattleContext.Camera.CloseUps.IsBossOffered)
            BattleContext.Field.stageEvent!.talkevent!.AddAreas(text);
        UpdateFalling();
        UpdateLyingHead();
        bool isFight = BattleContext.Controller is { isOver: false, isScroll: false };
        bool isFall = falling != null || visibleUnits.Exists(static one => one.Falls);
        Land();
        if (ShowWinner(right, up)) return;
        if (BattleContext.Phase == EndingPhase.LastHero) LastFall.KeepVictor();
        bool isSpeech = BattleContext.Phase == EndingPhase.Speech;
        foreach (var one in visibleUnits)
        {
            if (one.ReactionPose == null || IsInLastFall(one.Figure.Object)) continue;
            float push = 0;
            if ((isFight || isFall) && !one.Falls && !one.IsThing)
                foreach (var other in visibleUnits)
                    if (other.Figure != one.Figure && !other.IsLeftOut) push += Push(one, other, right, up);
            float now = one.ReactionPose.SideOffset;
            float aside = FindClearSide(one, now, right, up, out float speed);
            if (isSpeech) arranged.Add(one with { Place = one.Place + right * aside });
            if (aside == 0) aside = Drift(one, push, isFight);
            else
            {
                // Otherwise all of them would stand in one place.
                if (push * aside > 0) aside += Math.Clamp(push * 2, -BesideBoss, BesideBoss);
                // The push depends on the offset. Taking the whole step at once would let the figures tremble.
                aside = EffectMath.Approach(now, float.Lerp(now, aside, Step), speed);
            }
            one.ReactionPose.SideOffset = aside;
            one.ReactionPose.DepthOffset =
                EffectMath.Approach(one.ReactionPose.DepthOffset, FindDepth(one), LeavingBoss * Clock.Delta);
        }
        arranged.Clear();
    }

    void UpdateFalling()
    {
        int watched = visibleUnits.FindIndex(static one => one.IsWatched);
        // Stays there until the close-up ends, also if the unit has burnt away.
        if (watched >= 0) falling = visibleUnits[watched].Place;
        else if (!BattleContext.Camera.CloseUps.IsWatchingFall) falling = null;
    }

    /// <summary>
    /// Follows the head of a super monster to the ground, and returns slowly, so that the heroes don't run to and fro
    /// if it soon falls again.
    /// </summary>
    void UpdateLyingHead()
    {
        const float Low = 0.6f; // Largest height of a lying head, as a share of the standing monster's height.
        const float Following = 6, Returning = 0.4f; // Metres per second.
        float goal = 0;
        if (FindColossal() is { } colossal)
        {
            var head = colossal.TopOfHead - colossal.Transform.Position;
            if (head.Y < VisualSize.Of(colossal.Object).Height * Low) goal = head.X;
        }
        float speed = MathF.Abs(goal) > MathF.Abs(lyingHead) ? Following : Returning;
        lyingHead = EffectMath.Approach(lyingHead, goal, speed * Clock.Delta);
    }

    /// <summary>
    /// Whether a unit is the last hero of a lost battle, or the winner, whom <see cref="LastFall"/> places there.
    /// </summary>
    static bool IsInLastFall(SceneObject unit) =>
        BattleContext.Controller is { Ending: { Phase: EndingPhase.LastHero } ending }
        && (unit == ending.LastHero || unit == ending.Victor);

    /// <summary>
    /// Returns the next sideways offset of a unit that covers no other important one. Others push it aside, or it
    /// returns to its real position. A fighter who stands moves only if there is enough reason, because it would
    /// seem to slide.
    /// </summary>
    static float Drift(in VisibleUnit one, float push, bool isFight)
    {
        const float LongestStep = 0.05f; // Seconds of movement in one frame.
        float now = one.Aside, most = MathF.Max(Farthest, MathF.Abs(now));
        float speed = Math.Clamp(push * Parting - now * Returning, -Fastest, Fastest);
        bool isWalking = one.Figure.Object.Get<StageAnimationHandler>() is { NowActorState: ActorState.MOVE };
        if (isFight && !isWalking && MathF.Abs(speed) < Slowest) return now;
        float next = Math.Clamp(now + speed * MathF.Min(Clock.Delta, LongestStep), -most, most);
        return isFight && LeavesTarget(one, next) ? now : next;
    }

    /// <summary>
    /// Whether a fighter would be drawn farther from its target than before, and too far to strike it.
    /// </summary>
    /// <param name="aside">Next sideways offset of the fighter.</param>
    static bool LeavesTarget(in VisibleUnit one, float aside)
    {
        const float Melee = 3; // Largest real distance of a fighter who strikes without a missile.
        // Distance at which a blow still seems to hit, and the same in addition to the real distance.
        const float Near = 2.2f, Farther = 0.6f;
        if (one.Figure.Object.Get<StageAIHandler>()?.Targeting.Target is not { Destroyed: false } target) return false;
        var way = (target.Transform.Position - one.Figure.Transform.Position).OnGround();
        float distance = way.Length();
        if (distance > Melee) return false;
        // The way between the places at which both are drawn, without the offset of the fighter.
        way.X = LastBlow.FindDrawnPlace(target).X - LastBlow.FindDrawnPlace(one.Figure.Object).X + one.Aside;
        float drawn = (way - new Vector2(aside, 0)).Length();
        return drawn > MathF.Max(distance + Farther, Near) && drawn > (way - new Vector2(one.Aside, 0)).Length();
    }

    /// <summary>Returns the distance by which a hero is drawn farther back, nearer to a super monster.</summary>
    float FindDepth(in VisibleUnit one)
    {
        if (!one.IsOwn || FindColossal() is not { } colossal) return 0;
        float missing = colossal.Transform.Position.Z - InFront - one.Figure.Transform.Position.Z;
        return Math.Clamp(missing, 0, FarthestBack);
    }

    Figure? FindColossal()
    {
        foreach (var one in visibleUnits)
            if (one.IsColossal) return one.Figure;
        return null;
    }

    /// <summary>
    /// Returns the sideways offset that separates a unit from another one that hides it from the player, or that it
    /// hides.
    /// </summary>
    float Push(in VisibleUnit one, in VisibleUnit other, Vector3 right, Vector3 up)
    {
        float scale = FindScale(one, other, other.Place);
        float tall = one.VisualSize.Height, otherTall = other.VisualSize.Height * scale;
        if (tall <= 0 || otherTall <= 0) return 0; // Units that have yet to unfold take no room.
        var way = -FindSeenWay(one, other, other.Place);
        float room = (one.Girth + other.Girth * scale) * ArmsLength;
        float real = Vector3.Dot(way, right), beside = real + one.Aside - other.Aside * scale;
        if (MathF.Abs(beside) >= room) return 0;
        float above = Vector3.Dot(way, up);
        // Share of the height of the unit behind that the one in front covers.
        float covered = above > 0 ? (otherTall - above) / tall : (tall + above) / otherTall;
        if (covered <= Legs) return 0;
        float weight = MathF.Min(1, (covered - Legs) / (1 - Legs));
        // After they have passed each other, they change sides, because they couldn't keep apart on the old ones.
        if (MathF.Abs(real) > Passing && real * beside < 0)
            return MathF.Sign(real) * (room + MathF.Abs(beside)) * weight;
        int side = one.Figure.Id < other.Figure.Id ? -1 : 1;
        if (beside != 0) side = MathF.Sign(beside);
        return side * (room - MathF.Abs(beside)) * weight;
    }
}
