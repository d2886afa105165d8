namespace Fablemarch.Engine;

/// <summary>Executes one coroutine. When that has ended, the runner is reused for another one.</summary>
sealed class CoroutineRunner : Reusable
{
    IEnumerator<Wait> steps = null!;
    Func<bool>? condition;
    Action<float>? show;
    ReusableHandle<CoroutineRunner> awaited, waiter;
    double due;
    float length;
    Ease ease;
    int since;
    Wait.Kind reason;
    LoopPhase phase;
    bool inside;

    public bool Ended { get; private set; }

    /// <summary>Current time of the clock by which the wait is measured: game time or real time.</summary>
    double Now => reason is Wait.Kind.RealSeconds or Wait.Kind.RealOver ? Owner.Clock.RealNow : Owner.Clock.Now;

    public Component Owner { get; private set; } = null!;

    public Coroutine Begin(Component owner, IEnumerator<Wait> steps)
    {
        Owner = owner;
        this.steps = steps;
        Ended = false;
        reason = Wait.Kind.Beat;
        phase = LoopPhase.Frame;
        since = 0;
        return new(new(this));
    }

    public override void Clear()
    {
        Owner = null!;
        steps = null!;
        condition = null;
        show = null;
        awaited = default;
        waiter = default;
    }

    public void Stop()
    {
        if (Ended) return;
        Ended = Owner.Loop.Coroutines.Ended = true;
        awaited.Held?.Stop();
        if (!inside) Close();
    }

    /// <summary>
    /// Continues the coroutine if its wait ends in this phase. Returns false if it has nothing to do in the next
    /// phases.
    /// </summary>
    public bool Run(LoopPhase now, int begun)
    {
        if (phase != now || Ended) return false;
        if (begun > since) Continue();
        return true;
    }

    public void Continue()
    {
        inside = true;
        try
        {
            if (IsDue())
            {
                if (!steps.MoveNext()) Stop();
                else if (!Ended) Await(steps.Current);
                else (steps.Current.What as IDisposable)?.Dispose(); // Steps that will never begin can be used again.
            }
        }
        catch (Exception fault)
        {
            Owner.Loop.Log.Fault(fault, Owner);
            Stop();
        }
        inside = false;
        if (!Ended) return;

        Close();
        // At once, so that coroutines within each other cost no frames.
        if (waiter.Held is { Ended: false } outer && outer.awaited.Held == this) outer.Continue();
    }

    void Await(in Wait wait)
    {
        reason = wait.Reason;
        phase = wait.Phase;
        since = Owner.Loop.Coroutines.Await(phase);
        condition = null;
        show = null;
        awaited = default;
        if (reason == Wait.Kind.Beat) return;

        if (reason is Wait.Kind.Over or Wait.Kind.RealOver)
        {
            show = (Action<float>)wait.What!;
            length = wait.Length;
            ease = wait.Ease;
            due = wait.Length + Now;
            _ = Show();
            return;
        }
        if (reason == Wait.Kind.Condition) condition = (Func<bool>)wait.What!;
        else
            awaited = reason == Wait.Kind.Steps
                ? Owner.Start((IEnumerator<Wait>)wait.What!).Handle
                : new(wait.What as CoroutineRunner, wait.Use);
        if (awaited.Held is { waiter.Item: null } inner) inner.waiter = new(this);
        due = wait.Length + Now;
    }

    bool IsDue() => reason switch
    {
        Wait.Kind.Seconds or Wait.Kind.RealSeconds => due <= Now + Clock.Epsilon,
        Wait.Kind.Over or Wait.Kind.RealOver => Show(),
        Wait.Kind.Condition => condition!(),
        Wait.Kind.Routine or Wait.Kind.Steps => awaited.Held is not { Ended: false },
        _ => true,
    };

    /// <summary>
    /// Calls the action of a <see cref="Wait.Over"/> with the current progress. Returns true when the time has passed.
    /// </summary>
    bool Show()
    {
        double left = due - Now;
        bool isOver = left <= Clock.Epsilon;
        show!(isOver ? 1 : ease.At((float)(1 - left / length)));
        return isOver;
    }

    void Close()
    {
        try
        {
            steps.Dispose();
        }
        catch (Exception fault)
        {
            Owner.Loop.Log.Fault(fault, Owner);
        }
    }
}
