using System.Collections.Concurrent;

namespace Fablemarch.Engine;

/// <summary>
/// The engine's main loop and the owner of all its parts, such as clock, scenes and sounds. The host calls
/// <see cref="Advance"/> for each frame.
/// </summary>
public sealed class Loop
{
    static Loop? current;

    readonly ConcurrentQueue<Action> posted = new();
    Task expected = Task.CompletedTask;
    readonly List<Destroyable> doomed = [];
    readonly Dictionary<Type, object> lists = [];
    bool advancing, quitting;
    int born;

    /// <param name="seed">Start value of <see cref="VisualDice"/>. The same seed gives the same run.</param>
    public Loop(ulong seed = 1)
    {
        current = this;
        VisualDice = new VisualDice(seed);
        Delayed = new DelayedCalls(this);
        Scenes = new Scenes(this);
        Sounds = new Sounds(Assets, Clock, Log);
        Templates = new Templates(this);
        Assets.RegisterLoader(Templates.Load);
        Assets.RegisterLoader(new ClipReader(this).Load);
        var models = new Models(Assets);
        Meshes = new MeshCache(this, models);
        Assets.RegisterLoader(name => Meshes.Request(models.Load(name)));
        Assets.RegisterLoader(name => Meshes.Request(StageBuilder.Load(Assets, models, name)));
    }

    /// <summary>
    /// The most recently created loop; throws if there is none. It is the engine's only static state, and each test
    /// creates its own loop.
    /// </summary>
    public static Loop Current =>
        current ?? throw new InvalidOperationException("No engine is running: make a Loop first.");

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

    /// <summary>
    /// Runs long work without delaying a frame. A window uses other threads. Without a window the work runs at once, so
    /// that every run gives the same result.
    /// </summary>
    public Action<Action> RunInBackground { get; set; } = static work => work();

    /// <summary>Whether the game has ended, so that the host can close the window.</summary>
    public bool Ended { get; private set; }

    /// <inheritdoc cref="PooledList{T}"/>
    public PooledList<T> RentList<T>()
    {
        if (!lists.TryGetValue(typeof(T), out object? free)) lists[typeof(T)] = free = new Stack<PooledList<T>>();
        return PooledList<T>.From((Stack<PooledList<T>>)free);
    }

    /// <summary>Runs one frame that lasts the given number of seconds in real time.</summary>
    public void Advance(float seconds)
    {
        if (advancing)
            throw new InvalidOperationException("The loop is already in a frame: only its host advances it.");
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

            DestroyDoomed();
            Scenes.LoadRequested();
            if (quitting) End();
        }
        finally
        {
            advancing = false;
        }
    }

    /// <summary>Queues work for the next frame. Any thread can call this; replies from the server use it.</summary>
    public void Post(Action work) => posted.Enqueue(work);

    /// <summary>Registers a task outside the loop, such as a request, that will post its result.</summary>
    public void TrackTask(Task answer) => expected = expected.IsCompleted ? answer : Task.WhenAll(expected, answer);

    /// <summary>
    /// Returns the tasks that were registered since the last call. A host that runs faster than real time waits for
    /// them between frames, so that replies aren't late in game time.
    /// </summary>
    public Task TakeExpected()
    {
        var taken = expected;
        expected = Task.CompletedTask;
        return taken;
    }

    /// <summary>
    /// Ends the game after this frame: all components get <see cref="Component.OnQuit"/> and are destroyed.
    /// </summary>
    public void Quit() => quitting = true;

    internal int NextId() => ++born;

    internal void DestroyAtFrameEnd(Destroyable destroyable) => doomed.Add(destroyable);

    /// <summary>Runs one step of the physics.</summary>
    void Step()
    {
        Callbacks.Step.UpdateMembers();
        Callbacks.Step.Call();
        Coroutines.Begin(LoopPhase.Step);
        Physics.Step(Clock.StepLength);
        Coroutines.Run(LoopPhase.Step);
    }

    void DestroyDoomed()
    {
        // Destroying one may add others, so the list grows during this loop.
        for (int i = 0; i < doomed.Count; i++) doomed[i].DestroyNow();
        doomed.Clear();
    }

    void End()
    {
        Scenes.Root.CallComponentsBelow(Callback.Quit);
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
