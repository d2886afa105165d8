namespace Fablemarch.Battle;

// Shows the hero who has defeated a boss, as long as the banner names the hero.
sealed partial class UnitSpacing
{
    /// <summary>
    /// Reach: largest distance to the side of a falling boss, and in front of it, at which the hero who has defeated it is drawn. Dash: speed
    /// of the movement there, in units of length per real second.
    /// </summary>
    const float Reach = 2, Dash = 14;

    /// <summary>
    /// FarthestFromWinner: largest offset at which a unit is drawn beside its real position, so that it doesn't cover the winner. Never: value for the
    /// distance at which units change to the other side of the boss. It is so large that none does.
    /// </summary>
    const float FarthestFromWinner = 6, Never = 100;

    /// <summary>Distance in front of the boss and the winner from which a unit would be cut off at the lower edge of the picture.</summary>
    const float InForeground = 0.7f;

    readonly List<VisibleUnit> arranged = new(16); // The winner, and all who have a place beside the winner and the boss.

    /// <summary>
    /// Draws the winner beside the falling boss, and all other units so far apart that none covers another. Those in the foreground leave the picture.
    /// Returns false if no winner is named, or if the heroes have begun to gather.
    /// </summary>
    bool ShowWinner(Vector3 right, Vector3 up)
    {
        int winner = visibleUnits.FindIndex(static one => one.IsStriker && one.ReactionPose != null);
        if (winner < 0 || BattleContext.Controller is { Destroyed: false, Ending.HaveGathered: true }) return false;
        var boss = visibleUnits.Find(static one => one.Falls).Place;
        arranged.Add(BringToBoss(visibleUnits[winner], boss, right, up));
        float front = MathF.Min(boss.Z, arranged[0].Place.Z) - InForeground;
        foreach (var one in visibleUnits)
        {
            if (one.ReactionPose == null || one.IsStriker || one.IsThing || one.Falls) continue;
            float now = one.ReactionPose.SideOffset;
            if (one.Place.Z < front)
            {
                one.ReactionPose.SideOffset = now + Math.Clamp(FindWayOut(one, now, right) - now, -Dash * Clock.RealDelta, Dash * Clock.RealDelta);
                continue;
            }
            float aside = FindClearSide(one, now, right, up, out _, Never), step = LeavingFall * Clock.RealDelta;
            one.ReactionPose.SideOffset = now + Math.Clamp(aside - now, -step, step);
            arranged.Add(one with { Place = one.Place + right * aside });
        }
        arranged.Clear();
        return true;
    }

    /// <summary>Returns the sideways offset at which a unit stands beyond the nearer side of the picture.</summary>
    static float FindWayOut(in VisibleUnit one, float now, Vector3 right)
    {
        float feet = BattleContext.Camera.getUICameraPos(one.Place).X, scale = BattleContext.Camera.getUICameraPos(one.Place + right).X - feet;
        float girth = one.VisualSize.Girth, toLeft = -feet / scale - girth, toRight = (Interface.Get(Loop.Current).Size.X - feet) / scale + girth;
        return now - toLeft < toRight - now ? toLeft : toRight;
    }

    /// <summary>Moves the winner to the boss, and returns the winner at the place of arrival.</summary>
    VisibleUnit BringToBoss(in VisibleUnit striker, Vector3 boss, Vector3 right, Vector3 up)
    {
        var (pose, place) = (striker.ReactionPose!, striker.Figure.Transform.Position);
        var near = Vector3.Clamp(place, boss - new Vector3(Reach, 0, Reach), boss + new Vector3(Reach, 0, 0)) with { Y = place.Y };
        float aside = FindClearSide(striker with { Place = near }, pose.SideOffset - (near.X - place.X), right, up, out _, Never);
        var (now, goal) = (new Vector2(pose.SideOffset, pose.DepthOffset), new Vector2(near.X + aside - place.X, near.Z - place.Z));
        float way = Vector2.Distance(now, goal), step = Dash * Clock.RealDelta;
        now = way <= step ? goal : now + (goal - now) * (step / way);
        (pose.SideOffset, pose.DepthOffset) = (now.X, now.Y);
        return striker with { Place = near + right * aside };
    }
}
