using System.Runtime.InteropServices;

namespace Fablemarch.Engine;

/// <summary>
/// Finds the shortest path around obstacles, along their corners. It searches backwards from the goal.
/// </summary>
sealed class PathFinder
{
    const float Clearance = 0.02f; // Metres between a path and the obstacles that it passes.

    readonly List<Node> nodes = [];
    PathBlockers blockers = new();

    struct Node(Vector2 place, Vector2 from)
    {
        public readonly Vector2 Place = place;
        public readonly float ToStart = Vector2.Distance(place, from);
        public float ToGoal = float.MaxValue;
        public int Next = -1;
        public bool Settled;
    }

    /// <summary>The next point on the path. Last is true if that is the end of the path.</summary>
    /// <param name="inTheWay">The obstacles, enlarged by the walker's radius.</param>
    public (Vector2 Place, bool Last) Next(PathBlockers inTheWay, Vector2 from, Vector2 goal)
    {
        blockers = inTheWay;
        from = Outside(from);
        goal = Before(from, goal);
        if (IsFree(from, goal)) return (goal, true);

        nodes.Clear();
        nodes.Add(new Node(from, from));
        nodes.Add(new Node(goal, from) { ToGoal = 0 });
        for (int k = 0; k < blockers.Count; k++)
            for (int i = 0; i < 8; i++)
            {
                var corner = blockers[k].Corner(i, Clearance);
                if (!blockers.Cover(corner)) nodes.Add(new Node(corner, from));
            }
        return Search();
    }

    (Vector2 Place, bool Last) Search()
    {
        var all = CollectionsMarshal.AsSpan(nodes);
        while (true)
        {
            int best = -1;
            float least = float.MaxValue;
            for (int i = 0; i < all.Length; i++)
                if (!all[i].Settled && all[i].ToGoal < float.MaxValue && all[i].ToGoal + all[i].ToStart is var guess
                    && guess < least)
                {
                    (best, least) = (i, guess);
                }

            if (best < 0) return (all[1].Place, false); // There is no way: walk towards the goal.
            if (best == 0) return (all[all[0].Next].Place, all[0].Next == 1);

            all[best].Settled = true;
            for (int i = 0; i < all.Length; i++)
            {
                float length = all[best].ToGoal + Vector2.Distance(all[best].Place, all[i].Place);
                if (all[i].Settled || length >= all[i].ToGoal) continue;
                // PERF: a shorter way is known already.
                if (length + all[i].ToStart >= all[0].ToGoal && i > 0) continue;
                if (!IsFree(all[i].Place, all[best].Place)) continue;
                all[i].ToGoal = length;
                all[i].Next = best;
            }
        }
    }

    /// <summary>Whether a straight line is free of obstacles.</summary>
    bool IsFree(Vector2 from, Vector2 to)
    {
        var way = to - from;
        float length = way.Length();
        return length == 0 || blockers.Lets(from, way / length, length, Clearance / 2);
    }

    /// <summary>Moves a place out of all obstacles.</summary>
    Vector2 Outside(Vector2 place)
    {
        for (int i = 0; i < blockers.Count; i++)
            if (blockers[i].Distance(place) == 0) place += blockers[i].PushOut(place, Clearance / 2);
        return place;
    }

    /// <summary>
    /// If the goal is inside an obstacle, returns the nearest free place in front of it; otherwise the goal.
    /// </summary>
    Vector2 Before(Vector2 from, Vector2 goal)
    {
        for (int i = 0; i < blockers.Count; i++)
        {
            var (block, way) = (blockers[i], goal - from);
            float length = way.Length();
            if (length > 0 && block.Distance(goal) == 0)
                goal = from
                    + way / length * (block.Grown(Clearance / 2).Sweep(from, way / length, length, 0) ?? length);
        }
        return goal;
    }
}
