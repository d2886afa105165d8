namespace Fablemarch.Engine;

/// <summary>Schedules delayed calls. They run in game time, in the order in which they are due.</summary>
sealed class DelayedCalls(Loop loop)
{
    const int InitialCapacity = 128; // Number of waiting calls for which there is room at the start. More are possible.

    readonly PriorityQueue<DelayedCall.Entry, Turn> queue = new(InitialCapacity);
    readonly ReusablePool<DelayedCall.Entry> pool = new(InitialCapacity);
    int order;

    public DelayedCall Add(Destroyable owner, Action action, float seconds, float period = 0)
    {
        var call = pool.Take();
        call.Owner = owner;
        call.Action = action;
        call.Period = period;
        call.Pending = true;
        double due = loop.Clock.Now + Math.Max(seconds, 2 * Clock.Epsilon); // Never in the frame that asked for it.
        queue.Enqueue(call, new(due, order++));
        return new(call);
    }

    /// <summary>
    /// Runs all calls that are due. Repeated calls don't drift: ten a second are ten a second at any frame rate.
    /// </summary>
    public void Run()
    {
        while (queue.TryPeek(out var call, out var time) && time.Due <= loop.Clock.Now + Clock.Epsilon)
        {
            var (owner, action) = (call.Owner, call.Action);
            bool due = call.Pending && !owner.Destroyed;
            call.Pending = due && call.Period > 0;
            if (call.Pending) queue.DequeueEnqueue(call, time with { Due = time.Due + call.Period });
            else pool.Return(queue.Dequeue());
            if (!due) continue;
            try
            {
                action();
            }
            catch (Exception fault)
            {
                loop.Log.Fault(fault, owner);
            }
        }
    }

    /// <summary>Whether an owner has a pending call of an action. Null stands for any action.</summary>
    public bool IsPending(Destroyable owner, Action? action)
    {
        foreach (var (call, _) in queue.UnorderedItems)
            if (Fits(call, owner, action)) return true;
        return false;
    }

    public void Cancel(Destroyable owner, Action? action)
    {
        foreach (var (call, _) in queue.UnorderedItems)
            if (Fits(call, owner, action)) call.Pending = false;
    }

    /// <summary>
    /// Removes the calls of destroyed objects, which would otherwise stay in memory until their calls are due.
    /// </summary>
    public void DropDestroyed()
    {
        (DelayedCall.Entry, Turn)[] left = [.. queue.UnorderedItems.Where(item =>
            item.Element.Pending && !item.Element.Owner.Destroyed)];
        queue.Clear();
        queue.EnqueueRange(left);
    }

    /// <summary>Whether a waiting call belongs to an owner, and to an action if one is given.</summary>
    static bool Fits(DelayedCall.Entry call, Destroyable owner, Action? action) =>
        call.Pending && ReferenceEquals(call.Owner, owner) && (action == null || call.Action == action);

    /// <summary>
    /// Position of a call in the queue. Calls for the same time run in the order in which they were added.
    /// </summary>
    readonly record struct Turn(double Due, int Order) : IComparable<Turn>
    {
        public int CompareTo(Turn other)
        {
            if (Due < other.Due) return -1;
            return Due > other.Due ? 1 : Order.CompareTo(other.Order);
        }
    }
}
