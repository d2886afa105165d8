namespace Fablemarch.Battle;

// Shows the hero who has defeated a boss, as long as the banner names the hero.
sealed partial class UnitSpacing
{
    /// <summary>
    /// Reach: largest distance to the side of a falling boss at which the hero who has defeated it is drawn.
    /// StepInFront: the same for the distance in front of it. Dash: speed of the movement there, in units of length per
    /// real second. DashToBlow: the same while the hero strikes.
    /// </summary>
    const float Reach = 2, StepInFront = 0.6f, Dash = 14, DashToBlow = 28;

    /// <summary>
    /// HighestLeap: greatest height to which the winner leaps for the blow. Landing: speed of the fall back to the
    /// ground, per real second.
    /// </summary>
    const float HighestLeap = 0.8f, Landing = 5;

    /// <summary>
    /// FarthestFromWinner: largest offset at which a unit is drawn beside its real position, so that it doesn't cover
    /// the winner, or the winner doesn't cover the boss. NoSideChange: value for the distance at which units change to
    /// the other side of the boss. It is so large that none does.
    /// </summary>
    const float FarthestFromWinner = 10, NoSideChange = 100;

    /// <summary>
    /// Distance in front of the boss and the winner from which a unit would be cut off at the lower edge of the
    /// picture.
    /// </summary>
    const float InForeground = 0.7f;

    readonly List<VisibleUnit> arranged = new(16); // The winner or speakers, and all who have a place beside them.
    bool isWinnerShown; // Whether units still stand where they were drawn around the winner of the battle.
    float front = float.MinValue; // Units with a smaller position along z stand in the foreground.

    /// <summary>
    /// Draws the winner beside the falling boss, and all other units so far apart that none covers another. Those in
    /// the foreground leave the picture. After the last blow of the battle, all others leave it, and stay there until
    /// the heroes gather. Returns false if no winner has been shown, or if the heroes have begun to gather.
    /// </summary>
    bool ShowWinner(Vector3 right, Vector3 up)
    {
        int winner = visibleUnits.FindIndex(static one => one.IsStriker && one.ReactionPose != null);
        bool haveGathered = BattleContext.Phase >= EndingPhase.Gathering;
        if (winner < 0 || falling is not { } boss || haveGathered)
            return isWinnerShown &= BattleContext.IsOver && !haveGathered;
        isWinnerShown = true;
        var shot = BattleContext.Camera.CloseUps.Shot;
        if (shot is { HasBegun: false }) return true; // All units keep their places until the cut.
        bool isShot = shot != null;
        bool isBeside = isShot || BattleContext.Camera.CloseUps.Fall is { IsAfterShot: true };
        arranged.Add(isBeside ? visibleUnits[winner] : BringToFallen(visibleUnits[winner], boss, right, up));
        front = MathF.Min(boss.Z, arranged[0].Place.Z) - InForeground;
        foreach (var one in visibleUnits)
        {
            if (one.ReactionPose == null || one.IsStriker || one.IsThing || one.Falls) continue;
            float now = one.ReactionPose.SideOffset, aside = FindClearSide(one, now, right, up, out float speed);
            one.ReactionPose.SideOffset = isShot ? aside : EffectMath.Approach(now, aside, speed);
            arranged.Add(one with { Place = one.Place + right * aside });
        }
        arranged.Clear();
        front = float.MinValue;
        return true;
    }

    /// <summary>
    /// Adds the sideways offsets at which an edge of the picture would cut a unit off that doesn't belong to the cast
    /// of a close-up. Units in the foreground, those whose head the upper edge would cut off, and bystanders of the
    /// last blow must leave the picture. So must enemies, because there is no room for them beside the heroes. A boss
    /// for whom a story offers a chain attack is shown alone. Returns whether there are any such offsets.
    /// </summary>
    bool AddOffsetsAtEdges(in VisibleUnit one)
    {
        const float WidthFactor = 1.8f; // Factor for a unit's half width, because it moves.
        const float Gap = 0.1f; // Distance between a unit and the edge of the picture.
        const float Plume = 1.25f; // Factor for a unit's height, because it may wear a feather.
        var closeUps = BattleContext.Camera.CloseUps;
        bool isFreeEnemy = !one.IsOwn && !BattleContext.IsOver && !closeUps.IsBossOffered;
        if (isFreeEnemy || !IsBesideCast(one)) return false;
        var (left, end) = closeUps.FindEdges(one.Place);
        float reach = VisualSize.FarthestReachOf(one.Figure.Object);
        float girth = MathF.Max(one.VisualSize.Girth * WidthFactor, reach) + Gap;
        left = (left.Low - girth, left.High + girth);
        end = (end.Low - girth, end.High + girth);
        // Those who have left the picture stay where they are until the boss lies there, also if the camera moves a
        // little.
        bool isAtLeft = one.Aside < (left.Low + left.High) / 2, isAtRight = one.Aside > (end.Low + end.High) / 2;
        bool isOutside = falling != null && (isAtLeft || isAtRight);
        if (isOutside) (left.Low, end.High) = (MathF.Min(left.Low, one.Aside), MathF.Max(end.High, one.Aside));
        bool isCut = left.Low < 0 && left.High > 0 || end.Low < 0 && end.High > 0;
        bool isTooTall = closeUps.HidesHead(one.Place + new Vector3(0, one.VisualSize.Height * Plume, 0));
        if (isOutside || isTooTall || MustLeave(one, isCut)) covering.Add((left.Low, end.High));
        else
        {
            covering.Add(left);
            covering.Add(end);
        }
        return true;
    }

    /// <summary>Whether a close-up shows others than this unit, and keeps them completely in the picture.</summary>
    static bool IsBesideCast(in VisibleUnit one)
    {
        var closeUps = BattleContext.Camera.CloseUps;
        return closeUps.HasCast && !closeUps.Cast.Contains(one.Figure.Object);
    }

    /// <summary>Whether there is no room in a close-up for a unit that doesn't belong to its cast.</summary>
    /// <param name="isCut">Whether an edge of the picture would cut the unit off.</param>
    bool MustLeave(in VisibleUnit one, bool isCut)
    {
        if (one.Place.Z < front || BattleContext.Camera.CloseUps.IsBossOffered) return true;
        bool isLastBlow = arranged.Count > 0 && BattleContext.Phase == EndingPhase.Fall;
        if (isLastBlow) return true;
        // The heroes keep their order in the row.
        bool isTalk = BattleContext.IsOver && BattleContext.Camera.Talk.IsListening;
        return isCut && (!one.IsOwn || isTalk);
    }

    /// <summary>
    /// Adds the sideways offsets at which a hero would cover those whom the camera shows in the last story scene, or
    /// other heroes beside them. Returns false if the camera shows the hero with them, or if there is no such scene.
    /// </summary>
    bool AddOffsetsAtSpeakers(in VisibleUnit one, Vector3 right)
    {
        if (BattleContext.Phase != EndingPhase.Speech || !IsBesideCast(one)) return false;
        foreach (var actor in BattleContext.Camera.CloseUps.Cast)
            if (actor != null) Add(actor.Transform.Position, VisualSize.Of(actor).Girth, one);
        foreach (var other in arranged) Add(other.Place, other.VisualSize.Girth, one);
        return true;

        void Add(Vector3 place, float girth, in VisibleUnit one)
        {
            float aside = Vector3.Dot(place - one.Place, right), room = (one.VisualSize.Girth + girth) * Elbows;
            covering.Add((aside - room, aside + room));
        }
    }

    /// <summary>
    /// Lets the winner come down to the ground if the heroes gather or the close-up ends while the winner still leaps.
    /// </summary>
    void Land()
    {
        bool haveGathered = BattleContext.Phase >= EndingPhase.Gathering;
        foreach (var one in visibleUnits)
            if (one.ReactionPose.OrNull() is { Leap: > 0 } pose && (haveGathered || !one.IsStriker))
                pose.Leap = MathF.Max(0, pose.Leap - Landing * Clock.RealDelta);
    }

    /// <summary>Moves the winner to the fallen boss, and returns the winner at the place of arrival.</summary>
    VisibleUnit BringToFallen(in VisibleUnit striker, Vector3 fallen, Vector3 right, Vector3 up)
    {
        var pose = striker.ReactionPose!;
        var place = striker.Figure.Transform.Position + pose.Lag;
        // May be on the other side of the boss than the real position.
        var drawn = place + new Vector3(pose.SideOffset, 0, pose.DepthOffset);
        Vector3 least = fallen - new Vector3(Reach, 0, StepInFront), most = fallen + new Vector3(Reach, 0, 0);
        var near = Vector3.Clamp(drawn, least, most) with { Y = place.Y };
        float aside = FindClearSide(striker with { Place = near }, drawn.X - near.X, right, up, out _);
        var now = new Vector2(pose.SideOffset, pose.DepthOffset);
        var goal = new Vector2(near.X + aside - place.X - FindLeap(striker.Figure), near.Z - place.Z);
        float leap = 0, speed = Dash;
        if (LastBlow.IsStriking(striker.Figure.Object)
            && BattleContext.Camera.CloseUps.Fallen?.Get<Figure>() is { } boss)
        {
            var missing = LastBlow.FindMissingWay(striker.Figure, boss);
            goal.X = pose.SideOffset + missing.X;
            leap = Math.Clamp(pose.Leap + missing.Y, 0, HighestLeap);
            speed = DashToBlow;
        }
        pose.Leap += Math.Clamp(leap - pose.Leap, -Landing * Clock.RealDelta, Dash * Clock.RealDelta);
        float way = Vector2.Distance(now, goal), step = speed * Clock.RealDelta;
        now = way <= step ? goal : now + (goal - now) * (step / way);
        (pose.SideOffset, pose.DepthOffset) = (now.X, now.Y);
        // Otherwise the hero would return later.
        if (now == goal && BattleContext.IsOver) VictoryCheer.StandWhereDrawn(striker.Figure.Object);
        return striker with { Place = near + right * aside };
    }

    /// <summary>
    /// Returns how far the body is to the right of the unit's place, because a hero may leap at the enemy, or lean over
    /// it, during the blow.
    /// </summary>
    static float FindLeap(Figure figure)
    {
        const float Sway = 0.3f; // Smaller movements don't count.
        float leap = figure.Model?.HasBone("chest") == true
            ? figure.At("chest").X - figure.Transform.Position.X - figure.PoseOffset.Shift.X
            : 0;
        return leap - Math.Clamp(leap, -Sway, Sway);
    }
}
