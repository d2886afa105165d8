using System.Runtime.InteropServices;

namespace Fablemarch.Engine;

/// <summary>Finds the shortest way from corner to corner of what stands about, searching back from the goal.</summary>
sealed class PathFinder
{
    const float Slack = 0.02f;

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

    /// <summary>The next place to walk to, and whether that is the end of the way.</summary>
    /// <param name="inTheWay">Grown by the walker's own width.</param>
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
                if (blockers[k].Corner(i, Slack) is var corner && !blockers.Cover(corner)) nodes.Add(new Node(corner, from));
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
                if (!all[i].Settled && all[i].ToGoal < float.MaxValue && all[i].ToGoal + all[i].ToStart is var guess && guess < least)
                    (best, least) = (i, guess);

            if (best < 0) return (all[1].Place, false); // Shut in: press on towards the goal.
            if (best == 0) return (all[all[0].Next].Place, all[0].Next == 1);

            all[best].Settled = true;
            for (int i = 0; i < all.Length; i++)
            {
                float length = all[best].ToGoal + Vector2.Distance(all[best].Place, all[i].Place);
                if (all[i].Settled || length >= all[i].ToGoal) continue;
                if (length + all[i].ToStart >= all[0].ToGoal && i > 0) continue; // PERF: there is a shorter way by now.
                if (!IsFree(all[i].Place, all[best].Place)) continue;
                all[i].ToGoal = length;
                all[i].Next = best;
            }
        }
    }

    bool IsFree(Vector2 from, Vector2 to)
    {
        var way = to - from;
        float length = way.Length();
        return length == 0 || blockers.Lets(from, way / length, length, Slack / 2);
    }

    Vector2 Outside(Vector2 place)
    {
        for (int i = 0; i < blockers.Count; i++)
            if (blockers[i].Distance(place) == 0) place += blockers[i].PushOut(place, Slack / 2);
        return place;
    }

    /// <summary>A goal inside an obstacle is as good as reached in front of it.</summary>
    Vector2 Before(Vector2 from, Vector2 goal)
    {
        for (int i = 0; i < blockers.Count; i++)
        {
            var (block, way) = (blockers[i], goal - from);
            float length = way.Length();
            if (length > 0 && block.Distance(goal) == 0) goal = from + way / length * (block.Grown(Slack / 2).Sweep(from, way / length, length, 0) ?? length);
        }
        return goal;
    }
}
