using static Fablemarch.Battle.DefeatCast;
using static Fablemarch.Battle.StageAnimationHandler;

namespace Fablemarch.Battle;

// Finds the places of the heroes and of the winner.
sealed partial class DefeatScene
{
    /// <summary>Smallest and largest distance of the front row from the section's front edge.</summary>
    const float FrontRowDistance = 2.6f, MaxFrontRowDistance = 6;

    /// <summary>
    /// Distance between the front row and the boss: for one who stands behind the heroes, for a small one who stands in
    /// front of them, and for a super monster behind them.
    /// </summary>
    const float BehindHeroes = 1.5f, BeforeHeroes = 2, BeforeColossal = 4;

    /// <summary>Height from which a boss stands behind the heroes.</summary>
    const float Tall = 2.9f;

    /// <summary>Largest half width of the gap that the heroes leave for the boss.</summary>
    const float WidestHalfGap = 2;

    /// <summary>Smallest distance between the middle of the row and both ends of the section.</summary>
    const float FromEnds = 7;

    /// <summary>
    /// Finds the places of the boss and of all heroes in the picture of the defeat. The last hero stays where it has
    /// fallen, as far as the others have room in the section, and is next to the boss in the row. If the boss can't
    /// walk, the row is in front of it.
    /// </summary>
    /// <param name="index">Receives the number of the last hero in the row. -1 if the row stands around the
    /// boss.</param>
    public (Vector3 Boss, Vector3[] Row) ChoosePlaces(SceneObject? boss, out int index)
    {
        int left = CountAtLeft(boss);
        index = -1;
        if (boss != null && Controller.Ending.LastHero is { } last && heroes.Remove(last))
        {
            bool isAtLeft = IsSuperMonster(boss) || LastBlow.FindDrawnPlace(last).X < LastBlow.FindDrawnPlace(boss).X;
            index = left > 0 && isAtLeft ? left - 1 : left;
            heroes.Insert(index, last);
        }
        var row = ArrangeRow(boss);
        var depth = new Vector3(0, 0, boss == null ? 0 : DepthOf(boss));
        var middle = Controller.Middle;
        if (index >= 0 && CanWalk(boss!)) middle = heroes[index].Transform.Position - row[index];
        else if (boss != null) middle = boss.Transform.Position - depth;
        float front = VictoryPlaces.Corner.Z + FrontRowDistance, back = VictoryPlaces.Corner.Z + MaxFrontRowDistance;
        if (BattleMode.Current.IsDuel && index >= 0) middle = KeepPairInside(middle, row[index].X);
        // The arena of a super monster has no ends, and the monster can stand anywhere in it.
        else if (!IsSuperMonster(boss))
            middle = new(VictoryPlaces.KeepInside(middle.X, FromEnds, FromEnds), 0,
                boss == null ? front : Math.Clamp(middle.Z, front, back));
        return (middle + depth, [.. row.Select(place => middle + place)]);
    }

    /// <summary>
    /// Returns the place nearest to the given one at which the winner of a match and the last hero have enough room.
    /// The player recognizes the ground on which they have fought. The other heroes sit down where there is room.
    /// </summary>
    /// <param name="aside">Distance from the winner to the right at which the hero falls.</param>
    static Vector3 KeepPairInside(Vector3 place, float aside)
    {
        const float FromEdges = 1.5f; // Distance of both from the left and right edges of the field.
        const float FromBack = 4.5f; // Distance from the back edge, for the winners who stand behind the heroes.
        var corner = VictoryPlaces.Corner;
        float atLeft = FromEdges - MathF.Min(0, aside), atRight = FromEdges + MathF.Max(0, aside);
        return new(VictoryPlaces.KeepInside(place.X, atLeft, atRight), 0,
            Math.Clamp(place.Z, corner.Z + FrontRowDistance, corner.Z + StagePlayController.SectionDepth - FromBack));
    }

    /// <summary>
    /// Returns the number of the last hero in the row after a match. It corresponds to the place at which the hero has
    /// fallen, so that the others have room at both sides.
    /// </summary>
    int FindIndexInMatch(SceneObject last)
    {
        float share = (last.Transform.Position.X - VictoryPlaces.Corner.X) / Controller.waveLength;
        return Math.Clamp((int)(share * heroes.Count), 0, heroes.Count - 1);
    }

    /// <summary>
    /// Finds the places of both teams after a match. The rows are so far apart that no unit hides another one, and the
    /// winners stand in the gaps between the heroes.
    /// </summary>
    /// <param name="winners">From left to right.</param>
    (Vector3[] Front, Vector3[] Back) FindRowsOfMatch(SceneObject[] winners)
    {
        const float Apart = 3.4f; // Distance between both rows.
        const float Wider = 1.2f; // Factor for the usual distance between the heroes.
        const float Depth = 0.5f; // Factor for the usual distance between the first rank and the second one.
        var row = ArrangeRow(null);
        float width = row[^1].X - row[0].X, step = 0;
        for (int i = 1; i < winners.Length; i++)
            step = MathF.Max(step, VictoryPlaces.Between(winners[i - 1], winners[i]));
        float wide = MathF.Max(width * Wider, step * winners.Length), factor = width > 0 ? wide / width : 1;
        float middle = winners.Average(static one => one.Transform.Position.X);
        var centre = new Vector3(VictoryPlaces.KeepInside(middle, FromEnds, FromEnds), 0,
            VictoryPlaces.Corner.Z + FrontRowDistance);
        float shift = (row[0].X + row[^1].X) / 2;
        row = [.. row.Select(place => new Vector3((place.X - shift) * factor, 0, place.Z * Depth))];
        // The last hero still lies there.
        if (Controller.Ending.LastHero is { } last && heroes.IndexOf(last) is >= 0 and var index)
            centre = last.Transform.Position - row[index];
        float[] gaps = FindGaps(row, winners.Length);
        return ([.. row.Select(place => centre + place)],
            [.. gaps.Select(gap => VictoryPlaces.PlaceInRank(centre.X, gap, centre.Z, Apart))]);
    }

    /// <summary>
    /// Returns the positions along x of the gaps in the middle of a row. Its ends count as gaps, too. If there are too
    /// few, returns positions at equal distances.
    /// </summary>
    static float[] FindGaps(Vector3[] row, int count)
    {
        float wide = row[^1].X - row[0].X;
        if (count > row.Length) return [.. Enumerable.Range(0, count).Select(i => wide * ((i + 0.5f) / count - 0.5f))];
        float beside = wide / row.Length / 2;
        float[] gaps = [row[0].X - beside, .. row.Zip(row.Skip(1), static (one, next) => (one.X + next.X) / 2),
            row[^1].X + beside];
        return gaps[((gaps.Length - count) / 2)..][..count];
    }

    /// <summary>
    /// Returns the positions of the sitting heroes in the row, relative to its middle. There, the row has a gap through
    /// which the player sees the boss. It has more gaps for the <see cref="friends"/>.
    /// </summary>
    Vector3[] ArrangeRow(SceneObject? boss)
    {
        const float Wider = 1.35f; // Factor for the distance between two heroes beside a super monster.
        int left = CountAtLeft(boss);
        float apart = IsSuperMonster(boss) ? Wider : 1;
        float turn = boss == null ? 0 : TurnToVictor;
        var gapOfBoss = boss == null ? default : FindGap(boss);
        (float Left, float Right)[] reaches = [.. heroes.Select((hero, i) => FindReach(i, i < left ? turn : -turn))];
        float[] asides = new float[heroes.Count];
        for (int i = 1; i < heroes.Count; i++)
        {
            asides[i] = asides[i - 1] + (reaches[i - 1].Right + reaches[i].Left) * apart;
            if (i == left) asides[i] += gapOfBoss.Left + gapOfBoss.Right;
            if (!friends.TryGetValue(i, out var friend)) continue;
            float room = VisualSize.Of(friend).Girth + BesideFriend;
            friendAsides[i] = asides[i - 1] + reaches[i - 1].Right * apart + room;
            asides[i] += 2 * room;
        }
        float centre = asides[^1] / 2;
        if (boss != null && left > 0) centre = asides[left - 1] + reaches[left - 1].Right + gapOfBoss.Left;
        // A single hero sits at the right side of the boss.
        else if (boss != null) centre = -reaches[0].Left - gapOfBoss.Right;
        foreach (int gap in friends.Keys) friendAsides[gap] -= centre;
        return [.. heroes.Select((hero, i) =>
            VictoryPlaces.PlaceInRank(0, asides[i] - centre, 0, VictoryPlaces.DepthOf(hero, heroes)))];
    }

    /// <summary>
    /// Returns how far a sitting hero reaches to the left and to the right. Only half of a weapon on the ground counts.
    /// </summary>
    /// <param name="turn">See <see cref="VisualSize.ReachOf"/>.</param>
    (float Left, float Right) FindReach(int index, float turn)
    {
        var sitting = VisualSize.ReachOf(heroes[index], RestOf(index), turn);
        var standing = VisualSize.ReachOf(heroes[index], "recover", turn);
        return (Find(sitting.Left, standing.Left), Find(sitting.Right, standing.Right));

        static float Find(float sitting, float standing) => (sitting + MathF.Min(sitting, standing)) / 2;
    }

    /// <summary>
    /// Returns how many heroes of the row are at the left side of a boss. All are at the same side of a super monster,
    /// nearer to the middle of the arena, so that the monster stands beside the banner and not below it.
    /// </summary>
    int CountAtLeft(SceneObject? boss)
    {
        if (!IsSuperMonster(boss)) return heroes.Count / 2;
        return boss!.Transform.Position.X > Controller.Middle.X ? heroes.Count : 0;
    }

    /// <summary>
    /// Returns how far the gap that the heroes leave for a boss reaches to its left and right sides. A small boss
    /// stands in front of the row, and may hold something in one hand only.
    /// </summary>
    static (float Left, float Right) FindGap(SceneObject boss)
    {
        float girth = VisualSize.Of(boss).Girth;
        if (IsSuperMonster(boss)) return (girth / 2, girth / 2); // Colossals stand far behind the row.
        float body = girth * VisibleUnit.Solid;
        var (left, right) = IsSmall(boss) ? VisualSize.ReachOf(boss, "cheer") : (body, body);
        return (MathF.Min(left, WidestHalfGap) + BesideVictor, MathF.Min(right, WidestHalfGap) + BesideVictor);
    }

    /// <summary>
    /// Returns the distance of a boss behind the front row. A small one stands in front, because it would hardly stand
    /// out in the row.
    /// </summary>
    static float DepthOf(SceneObject boss)
    {
        if (IsSmall(boss)) return -BeforeHeroes;
        return (IsSuperMonster(boss) ? BeforeColossal : BehindHeroes) + VisualSize.Of(boss).Girth / 2;
    }

    /// <summary>Whether the heroes would hide a boss who stands behind them.</summary>
    static bool IsSmall(SceneObject? boss) => boss != null && VisualSize.Of(boss).Height < Tall;
}
