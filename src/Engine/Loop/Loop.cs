using System.Collections.Concurrent;

namespace Fablemarch.Engine;

/// <summary>The running engine: everything hangs on it, and its host moves it on, frame by frame.</summary>
public sealed class Loop
{
    static Loop? current;

    readonly ConcurrentQueue<Action> posted = new();
    Task expected = Task.CompletedTask;
    readonly List<Destroyable> doomed = [];
    readonly Dictionary<Type, object> lists = [];
    bool advancing, quitting;
    int born;

    /// <param name="seed">What <see cref="VisualDice"/> starts from; the same seed gives the same run.</param>
    public Loop(ulong seed = 1)
    {
        current = this;
        VisualDice = new VisualDice(seed);
        Delayed = new DelayedCalls(this);
        Scenes = new Scenes(this);
        Sounds = new Sounds(Assets, Clock);
        Templates = new Templates(this);
        Assets.RegisterLoader(Templates.Load);
        Assets.RegisterLoader(new ClipReader(this).Load);
        var models = new Models(Assets);
        Meshes = new MeshCache(this, models);
        Assets.RegisterLoader(name => Meshes.Request(models.Load(name)));
        Assets.RegisterLoader(name => Meshes.Request(StageBuilder.Load(Assets, models, name)));
    }

    /// <summary>The engine's only static state: the loop made last. A test makes its own.</summary>
    public static Loop Current => current ?? throw new InvalidOperationException("No engine is running: make a Loop first.");

    public Clock Clock { get; } = new();
    public Scenes Scenes { get; }
    public GroundPhysics Physics { get; } = new();
    public AgentNavigation Navigation { get; } = new();
    public Layers Layers { get; } = new();
    public View View { get; } = new();
    public Sounds Sounds { get; }
    public Assets Assets { get; } = new();
    public MeshCache Meshes { get; }
    public StringCache StringCache { get; } = new();
    public Templates Templates { get; }
    public VisualDice VisualDice { get; }
    public Log Log { get; } = new();
    public Device Device { get; } = new();

    internal ComponentKinds Kinds { get; } = new();
    internal Callbacks Callbacks { get; } = new();
    internal Coroutines Coroutines { get; } = new();
    internal DelayedCalls Delayed { get; }

    /// <summary>How long work is done that no frame should wait for. A window has hands free for it;
    /// without one it is done at once, so that every run is alike.</summary>
    public Action<Action> RunInBackground { get; set; } = static work => work();

    /// <summary>True once the game is over: the host may close the window.</summary>
    public bool Ended { get; private set; }

    /// <inheritdoc cref="PooledList{T}"/>
    public PooledList<T> RentList<T>()
    {
        if (!lists.TryGetValue(typeof(T), out object? free)) lists[typeof(T)] = free = new Stack<PooledList<T>>();
        return PooledList<T>.From((Stack<PooledList<T>>)free);
    }

    /// <summary>Lives through one frame that took so much real time.</summary>
    public void Advance(float seconds)
    {
        if (advancing) throw new InvalidOperationException("The loop is already in a frame: only its host advances it.");
        advancing = true;
        try
        {
            Clock.Advance(seconds);
            Sounds.Advance();
            Coroutines.Begin(LoopPhase.Frame);
            RunPosted();
            while (Clock.TakeStep()) Step();

            Callbacks.BeginFrame();
            Callbacks.Frame.Call();
            Delayed.Run();
            Coroutines.Run(LoopPhase.Frame);
            Callbacks.Pose.Call();
            Callbacks.Greet();
            Callbacks.Late.Call();
            Coroutines.Begin(LoopPhase.FrameEnd);
            Coroutines.Run(LoopPhase.FrameEnd);

            Bury();
            Scenes.Change();
            if (quitting) End();
        }
        finally
        {
            advancing = false;
        }
    }

    /// <summary>Hands work to the next frame from any thread: the one door through which answers from outside come in.</summary>
    public void Post(Action work) => posted.Enqueue(work);

    /// <summary>Tells of work outside that ends by posting its answer.</summary>
    public void TrackTask(Task answer) => expected = expected.IsCompleted ? answer : Task.WhenAll(expected, answer);

    /// <summary>What has come to be expected since the last asking. A host that runs faster than life waits
    /// for it between two frames, or every answer would be late.</summary>
    public Task TakeExpected()
    {
        var taken = expected;
        expected = Task.CompletedTask;
        return taken;
    }

    /// <summary>Ends the game with this frame: everything hears <see cref="Component.OnQuit"/> and is then destroyed.</summary>
    public void Quit() => quitting = true;

    internal int NextId() => ++born;

    internal void DestroyAtFrameEnd(Destroyable destroyable) => doomed.Add(destroyable);

    void Step()
    {
        Callbacks.Step.Admit();
        Callbacks.Step.Call();
        Coroutines.Begin(LoopPhase.Step);
        Physics.Step(Clock.StepLength);
        Coroutines.Run(LoopPhase.Step);
    }

    void Bury()
    {
        for (int i = 0; i < doomed.Count; i++) doomed[i].DestroyNow(); // The dying may doom others: the list grows while it is walked.
        doomed.Clear();
    }

    void End()
    {
        Scenes.Root.TellBelow(Callback.Quit);
        Scenes.Root.DestroyNow();
        Ended = true;
    }

    void RunPosted()
    {
        for (int left = posted.Count; left > 0 && posted.TryDequeue(out var work); left--)
        {
            try
            {
                work();
            }
            catch (Exception fault)
            {
                Log.Fault(fault, null);
            }
        }
    }
}
