/*
 * Checks when coroutines go on, how they end and what their handles do afterwards. The tests start
 * iterator methods on a component, move the loop by hand with Advance, Frames or Seconds, and then
 * look at the handles or at the words that the iterators added to Calls. The order in Calls is the
 * order of execution. Time passes only in those calls, so the number of frames is part of what is
 * checked.
 */
namespace Fablemarch.Engine.Tests;

public sealed class CoroutineTests : Bed
{
    [Test]
    public void Coroutine_runs_its_first_step_at_once_and_each_wait_takes_one_phase()
    {
        Loop.Advance(0);
        New<EmptyComponent>().Start(Steps());
        Calls.Add("started");
        // Each bar marks an advance of 0.02 s. A wait of 0.05 s therefore ends in the third one,
        // at 0.06 s, and "zero end" shows that the frame end comes later in the same advance.
        for (int i = 0; i < 10; i++) { Calls.Add("|"); Loop.Advance(0.02f); }
        Assert.That(JoinCalls(),
            Is.EqualTo("begin started | frame | zero end | end again | step | | | short | | | real"));

        IEnumerator<Wait> Steps()
        {
            Calls.Add("begin");
            yield return Wait.Frame; Calls.Add("frame");
            yield return Wait.Seconds(0); Calls.Add("zero");
            yield return Wait.FrameEnd; Calls.Add("end");
            yield return Wait.FrameEnd; Calls.Add("end again");
            yield return Wait.Step; Calls.Add("step");
            yield return Wait.Seconds(0.05f); Calls.Add("short");
            // From here on scaled time stands still, so "real" can appear only if RealSeconds
            // ignores the scale.
            Loop.Clock.Scale = 0;
            yield return Wait.RealSeconds(0.05f); Calls.Add("real");
        }
    }

    [TestCase("hide")]
    [TestCase("destroy")]
    [TestCase("stop")]
    [TestCase("throw")]
    [TestCase("end")]
    public void Finally_runs_however_a_coroutine_ends_and_its_inner_coroutine_ends_too(string how)
    {
        var owner = New<EmptyComponent>("Owner");
        var outer = owner.Start(Outer());
        // After one frame the inner coroutine stands at its second wait and the outer one waits
        // for it, so hiding, destroying and stopping hit both while they are suspended.
        Frames();
        if (how == "hide") owner.Object.Active = false;
        if (how == "destroy") owner.Object.DestroyNow();
        if (how == "stop") outer.Stop();
        Frames(2);
        Assert.That(outer.Ended);
        // An inner coroutine that throws still releases the outer one, so "after" appears there
        // just as at a normal end. EquivalentTo ignores the order.
        Assert.That(Calls,
            Is.EquivalentTo(how is "throw" or "end" ? new[] { "inner", "after", "outer" } : ["inner", "outer"]));
        Assert.That(Faults.Select(line => line.Owner),
            Is.EqualTo(how == "throw" ? new[] { "Owner.EmptyComponent" } : []));
        Faults.Clear();

        IEnumerator<Wait> Outer()
        {
            try
            {
                yield return owner.Start(Inner());
                Calls.Add("after");
            }
            finally { Calls.Add("outer"); }
        }

        IEnumerator<Wait> Inner()
        {
            try
            {
                yield return Wait.Frame;
                yield return Wait.Frame;
                if (how == "throw") throw new InvalidOperationException("oh");
                if (how != "end") yield return Wait.Seconds(100);
            }
            finally { Calls.Add("inner"); }
        }
    }

    [TestCase(false)]
    [TestCase(true)]
    public void Wait_over_reports_each_frame_from_0_to_exactly_1(bool isReal)
    {
        if (isReal) Loop.Clock.Scale = 0;
        var owner = New<EmptyComponent>();
        owner.Start(Steps());
        for (int i = 0; i < 5; i++) Loop.Advance(0.1f);
        // Four advances of 0.1 s cover the 0.4 s. The shares are eased: a quarter of the time
        // gives 3 · 0.25² − 2 · 0.25³ ≈ 0.156, shown as 0.16.
        Assert.That(JoinCalls(), Is.EqualTo("0 0.16 0.5 0.84 1 done"));

        Calls.Clear();
        owner.Start(Steps());
        Loop.Advance(0.1f);
        owner.Object.Active = false;
        Loop.Advance(0.1f);
        Assert.That(JoinCalls(), Is.EqualTo("0 0.16"), "it ends when its object is hidden");

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Over(0.4f, share => Calls.Add(FormattableString.Invariant($"{share:0.##}")), Ease.Soft,
                isReal);
            Calls.Add("done");
        }
    }

    [Test]
    public void Nested_coroutines_cost_no_extra_frames()
    {
        var owner = New<EmptyComponent>();
        var routine = owner.Start(Nested(20));
        // Twenty-one coroutines nest here, and only the innermost waits for a frame. If each level
        // took a frame to notice that its inner one has ended, two frames would not do.
        Frames(2);
        Assert.That(routine.Ended);

        static IEnumerator<Wait> Nested(int depth)
        {
            if (depth == 0) yield return Wait.Frame;
            else yield return Wait.For(Nested(depth - 1));
        }
    }

    [Test]
    public void Coroutine_does_not_start_on_a_hidden_object_and_blocks_no_waiting_one()
    {
        var hidden = New<EmptyComponent>();
        hidden.Object.Active = false;
        var waiting = New<EmptyComponent>().Start(Waiting());
        Frames(2);
        Assert.That(waiting.Ended && Calls.Count == 0);

        // The handle from a hidden object has to count as ended, or this coroutine would wait for
        // ever.
        IEnumerator<Wait> Waiting() { yield return hidden.Start(Never()); }
        IEnumerator<Wait> Never() { Calls.Add("begun"); yield return Wait.Frame; }
    }

    [Test]
    public void Coroutine_can_stop_itself_or_hide_its_own_object()
    {
        var owner = New<EmptyComponent>();
        Coroutine? self = null;
        self = owner.Start(Stops());
        Frames(3);
        Assert.That(JoinCalls(), Is.EqualTo("last finally"), "it runs until its next wait");

        Calls.Clear();
        owner.Start(Hides());
        Frames(3);
        Assert.That(JoinCalls(), Is.EqualTo("hidden finally"));

        IEnumerator<Wait> Stops()
        {
            try
            {
                // The first step runs within Start, so this wait lets Start return and set self
                // before the next line reads it.
                yield return Wait.Frame;
                self!.Value.Stop();
                Calls.Add("last");
                // Stopping does not cut a step short: the iterator runs up to this wait and is
                // ended there, which runs the finally block.
                yield return Wait.Frame;
                Calls.Add("never");
            }
            finally { Calls.Add("finally"); }
        }

        IEnumerator<Wait> Hides()
        {
            try
            {
                owner.Object.Active = false;
                Calls.Add("hidden");
                yield return Wait.Frame;
                Calls.Add("never");
            }
            finally { Calls.Add("finally"); }
        }
    }

    [Test]
    public void Disabled_component_keeps_its_coroutines_running()
    {
        var owner = New<EmptyComponent>();
        var routine = owner.Start(Steps());
        owner.Enabled = false;
        Frames(2);
        Assert.That(routine.Ended && JoinCalls() == "done");

        IEnumerator<Wait> Steps() { yield return Wait.Frame; Calls.Add("done"); }
    }

    [Test]
    public void Body_moves_exactly_once_between_two_physics_steps()
    {
        var body = New<Body>();
        body.Velocity = new Vector3(50, 0, 0);
        body.Start(Run());
        Seconds(1);
        // 50 units a second at 0.02 s a step are one unit each, so a skipped or doubled move
        // between two steps would break the row.
        Assert.That(Calls, Is.EqualTo(new[] { "0", "1", "2", "3" }));

        IEnumerator<Wait> Run()
        {
            for (int i = 0; i < 4; i++)
            {
                Calls.Add($"{MathF.Round(body.Transform.Position.X, 3)}");
                yield return Wait.Step;
            }
        }
    }

    [Test]
    public void Old_handle_never_affects_a_later_coroutine_or_call()
    {
        var owner = New<EmptyComponent>();
        var (routine, call) = (owner.Start(Say("first")), owner.After(0, () => { }));
        Frames(3);
        // New work starts before the old handles are used, so a handle that matched by its place
        // alone would now stop the wrong coroutine or call.
        owner.Start(Say("second"));
        owner.After(0, () => Calls.Add("called"));
        Assert.That((routine.Ended, call.Pending), Is.EqualTo((true, false)));
        routine.Stop();
        call.Cancel();
        Frames(3);
        Assert.That(JoinCalls(), Is.EqualTo("first called second"));

        IEnumerator<Wait> Say(string word) { yield return Wait.Frame; Calls.Add(word); }
    }

    [Test]
    public void Pooled_coroutines_run_side_by_side_and_restart_without_allocating()
    {
        var owner = New<EmptyComponent>();
        int sum = 0, ends = 0;
        var adding = new PooledCoroutine<int>(Add);
        // The first round may still allocate; only the second is measured.
        Round();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Round();
        // Each round adds 1 + 10. The third coroutine is stopped at its first wait, so its 100 is
        // not added, yet its finally block makes three ends a round.
        Assert.That((GC.GetAllocatedBytesForCurrentThread() - before, sum, ends), Is.EqualTo((0, 2 * 11, 2 * 3)));

        void Round()
        {
            owner.Start(adding.With(1));
            owner.Start(adding.With(10));
            owner.Start(adding.With(100)).Stop();
            Frames(2);
        }

        IEnumerable<Wait> Add(CoroutineArguments<int> number)
        {
            try
            {
                yield return Wait.Frame;
                sum += number.Value;
            }
            finally
            {
                ends++;
            }
        }
    }
}
