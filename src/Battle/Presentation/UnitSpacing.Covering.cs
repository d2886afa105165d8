namespace Fablemarch.Battle;

// Finds sideways offsets at which units cover neither each other nor words of a boss.
sealed partial class UnitSpacing
{
    /// <summary>
    /// Returns the sideways offset at which a unit covers neither a boss, nor a falling unit, nor one that is already
    /// <see cref="arranged"/>. 0 if it covers none at its real position, or after the heroes have begun to gather,
    /// because they then run around the boss. Also keeps units clear of the edges of a close-up, see
    /// <see cref="AddOffsetsAtEdges"/>.
    /// </summary>
    /// <param name="now">Present offset of the unit.</param>
    /// <param name="speed">Largest change of the offset in this frame.</param>
    float FindClearSide(in VisibleUnit one, float now, Vector3 right, Vector3 up, out float speed)
    {
        speed = 0;
        if (one.IsThing || one.IsBoss || one.Falls) return 0;
        // After a defeat, the close-up must show the fall.
        if (one.IsFallingHero && BattleContext.Controller?.IsDefeated != true) return 0;
        covering.Clear();
        if (BattleContext.Phase < EndingPhase.Gathering)
            speed = AddOffsetsAtUnits(one, right, up);
        else if (!AddOffsetsAtSpeakers(one, right)) return 0;
        float farthest = arranged.Count > 0 || one.IsStriker ? FarthestFromWinner : FarthestFromBoss;
        if (AddOffsetsAtEdges(one)) (farthest, speed) = (float.MaxValue, Dash * Clock.RealDelta);
        float toLeft = FindFreeOffset(isLeft: true), toRight = FindFreeOffset(isLeft: false);
        bool isLeftBetter = -toLeft + PreferRight(one, now, right) < toRight;
        return Math.Clamp(isLeftBetter ? toLeft : toRight, -farthest, farthest);
    }

    /// <summary>
    /// Returns how much longer the way to the right may be, so that units seldom change sides. Below 0 if the left is
    /// preferred.
    /// </summary>
    float PreferRight(in VisibleUnit one, float now, Vector3 right)
    {
        // While the camera shows the fall of a boss, units stay on their side of it.
        if (falling is { } boss) return Vector3.Dot(one.Place - boss, right) + now < 0 ? -NoSideChange : NoSideChange;
        return MathF.Abs(now) > Farthest / 2 ? MathF.Sign(now) * SideChange : 0;
    }

    /// <summary>Returns the nearest offset on one side at which the unit covers nothing.</summary>
    float FindFreeOffset(bool isLeft)
    {
        float offset = 0;
        for (int i = 0; i < covering.Count; i++)
        {
            // With a limit that is not a number, the opposite condition would never let the search end.
            if (offset > covering[i].Left && offset < covering[i].Right)
            {
                offset = isLeft ? covering[i].Left : covering[i].Right;
                i = -1; // Checks all areas again, because the new offset may lie in another one.
            }
        }
        return offset;
    }

    /// <summary>
    /// Adds the sideways offsets at which a unit would cover a boss, a falling unit or one that is already
    /// <see cref="arranged"/>, or at which the words of a boss would cover the unit. Returns the largest change of the
    /// offset in this frame.
    /// </summary>
    float AddOffsetsAtUnits(in VisibleUnit one, Vector3 right, Vector3 up)
    {
        float speed = arranged.Count > 0 ? LeavingFall * Clock.RealDelta : 0;
        foreach (var other in visibleUnits)
        {
            if (!MayNotCover(one, other)) continue;
            float above = Vector3.Dot(FindSeenWay(one, other, other.Place), up);
            if (!Overlaps(one, other, above, FindScale(one, other, other.Place))) continue;
            var (first, last) = FindCoveringOffsets(one, other, right);
            covering.Add((first, last));
            bool isHidden = other.Place.Z < one.Place.Z && one.Aside > first && one.Aside < last;
            // During a close-up the battle almost stands still.
            float usual = isHidden ? LeavingHiding : LeavingBoss;
            speed = other.IsOnView || other.IsFallingHero ? LeavingFall * Clock.RealDelta : usual * Clock.Delta;
        }
        if (one.IsOwn && text.Count > 0 && AddOffsetsBehindText(one, right)) speed = LeavingFall * Clock.RealDelta;
        AddOffsetsAtArranged(one, right, up);
        return speed;
    }

    /// <summary>Whether one unit would hide another one that the player must see.</summary>
    bool MayNotCover(in VisibleUnit one, in VisibleUnit other)
    {
        // A unit behind the body of the last boss doesn't hide it.
        if (other.IsLastBody && falling == null && one.Place.Z >= lying.High.Z) return false;
        if (other.Falls) return true;
        if (other.IsFallingHero && !one.IsFallingHero) return true;
        bool isBehindLarge = other is { Hides: true, IsThing: false } && one.Place.Z > other.Place.Z;
        return one.IsOwn && (other.IsBoss || other.IsColossal || isBehindLarge);
    }

    /// <summary>Returns the sideways offsets between which one unit would cover the other.</summary>
    (float Left, float Right) FindCoveringOffsets(in VisibleUnit one, in VisibleUnit other, Vector3 right)
    {
        float seen = other.Figure.MeasureHalfWidth(right) * FindScale(one, other, other.Place);
        seen = other.IsColossal ? Math.Clamp(seen, NarrowestColossal, BroadestColossal) : MathF.Min(seen, BroadestBoss);
        float body = seen + one.Girth * Elbows;
        // An ordinary enemy, whose hat or shield may be broad.
        if (other.IsWatched && !other.IsLastBody) body += BesideWinner;
        // The head of a lying unit is far from its feet.
        float feet = Vector3.Dot(FindSeenWay(one, other, other.Place), right),
            head = Vector3.Dot(FindSeenWay(one, other, other.Head), right);
        float least = MathF.Min(feet, head) - body, most = MathF.Max(feet, head) + body;
        if (other.IsColossal)
        {
            var lowHead = other.Place + new Vector3(lyingHead, 0, 0);
            float way = Vector3.Dot(FindSeenWay(one, other, lowHead), right), free = BesideHead + one.Girth * Elbows;
            return (MathF.Min(least, way - free), MathF.Max(most, way + free));
        }
        if (!other.IsLastBody) return (least, most);
        float room = one.VisualSize.Girth + BesideBody;
        return (MathF.Min(least, Vector3.Dot(lying.Low - one.Place, right) - room),
            MathF.Max(most, Vector3.Dot(lying.High - one.Place, right) + room));
    }

    /// <summary>
    /// Returns the way from a unit to the place, at the same distance from the camera, at which a point of another unit
    /// appears to the player.
    /// </summary>
    Vector3 FindSeenWay(in VisibleUnit one, in VisibleUnit other, Vector3 point) =>
        eye.Position + (point - eye.Position) * FindScale(one, other, point) - one.Place;

    /// <summary>
    /// Returns how much larger another unit appears at a point than it would at the place of the first. 1 for units
    /// that fall: the camera moves quickly then, and the others must not change sides.
    /// </summary>
    float FindScale(in VisibleUnit one, in VisibleUnit other, Vector3 point)
    {
        const float Nearest = 3; // Metres in front of the camera.
        if (other.Falls || other.IsFallingHero || other.IsLastBody) return 1;
        float near = Vector3.Dot(point - eye.Position, eye.Forward),
            far = Vector3.Dot(one.Place - eye.Position, eye.Forward);
        return near < Nearest || far < Nearest ? 1 : far / near;
    }

    /// <summary>Adds the sideways offsets at which a unit would cover one that is already arranged.</summary>
    void AddOffsetsAtArranged(in VisibleUnit one, Vector3 right, Vector3 up)
    {
        foreach (var other in arranged)
        {
            var way = other.Place - one.Place;
            if (!Overlaps(one, other, Vector3.Dot(way, up) * VisibleUnit.Solid)) continue;
            float place = Vector3.Dot(way, right);
            float room = (one.VisualSize.Girth + other.VisualSize.Girth) * Elbows + BesideWinner;
            covering.Add((place - room, place + room));
        }
    }

    /// <summary>Whether two units overlap in height.</summary>
    /// <param name="above">How far the other unit's feet are above those of the first.</param>
    /// <param name="scale">How much larger the other unit appears, see <see cref="FindScale"/>.</param>
    static bool Overlaps(in VisibleUnit one, in VisibleUnit other, float above, float scale = 1) =>
        above <= 0 ? -above <= other.VisualSize.Height * scale : above <= one.VisualSize.Height;

    /// <summary>
    /// Adds the sideways offsets at which the words of a boss would cover a hero. Returns whether there are any.
    /// </summary>
    bool AddOffsetsBehindText(in VisibleUnit one, Vector3 right)
    {
        int before = covering.Count;
        var feet = BattleContext.Camera.ToScreen(one.Place);
        var beside = BattleContext.Camera.ToScreen(one.Place + right);
        var top = BattleContext.Camera.ToScreen(one.Place + new Vector3(0, one.VisualSize.Height, 0));
        foreach (var area in text)
        {
            if (feet.Y > area.Top || top.Y < area.Bottom) continue;
            bool isLeft = area.Center.X < Interface.Get(Loop.Current).Size.X / 2;
            float edge = isLeft ? area.Right : area.Left, girth = isLeft ? one.Girth : -one.Girth;
            float end = (edge - feet.X) / (beside.X - feet.X) + girth;
            if (MathF.Abs(end) > FarthestFromBoss) continue; // The hero couldn't leave the text.
            covering.Add(isLeft ? (float.MinValue, end) : (end, float.MaxValue));
        }
        return covering.Count > before;
    }
}
