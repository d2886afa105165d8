namespace Fablemarch.Server;

/// <summary>
/// Decides whose request is handled next: that of the player whose requests have taken the least time lately. So a
/// player who asks without pause holds up only himself.
/// </summary>
sealed class RequestQueue(TimeProvider time)
{
    /// <summary>
    /// Number of requests that are handled at the same time. Their transactions wait for each other, but the next one
    /// can begin while a reply is being written.
    /// </summary>
    const int MostRunning = 2;

    /// <summary>Time that each request counts at least, for what happens outside its transaction.</summary>
    static readonly TimeSpan least = TimeSpan.FromMilliseconds(0.1);

    readonly Lock turn = new();

    /// <summary>Players with a waiting or running request, or who have had more than their share of the time.</summary>
    readonly Dictionary<long, Client> clients = [];

    int running;
    long lastNumber;

    /// <summary>
    /// <see cref="Client.Used"/> of the player whose request began last. A player who hasn't asked for a while
    /// continues from there. Otherwise a pause would give him priority afterwards.
    /// </summary>
    TimeSpan reached;

    /// <summary>Waits for its turn, and runs a function.</summary>
    /// <param name="account">ID of the player's account. All strangers share 0.</param>
    /// <param name="aborted">Ends the wait, for example because the client has closed the connection.</param>
    public async Task<T> Run<T>(long account, Func<T> run, CancellationToken aborted = default)
    {
        var place = new Place();
        lock (turn)
        {
            place.Number = ++lastNumber;
            if (!clients.TryGetValue(account, out var client)) clients.Add(account, client = new());
            if (client.IsIdle && client.Used < reached) client.Used = reached;
            client.Waiting.Enqueue(place);
            BeginNext();
        }
        using (aborted.Register(() => place.Begins.TrySetCanceled(aborted))) await place.Begins.Task;
        long begun = time.GetTimestamp();
        try
        {
            return run();
        }
        finally
        {
            var used = time.GetElapsedTime(begun);
            lock (turn) End(clients[account], used > least ? used : least);
        }
    }

    /// <inheritdoc cref="Run{T}"/>
    public Task Run(long account, Action run) =>
        Run(account, () =>
        {
            run();
            return true;
        });

    void End(Client client, TimeSpan used)
    {
        client.IsRunning = false;
        client.Used += used;
        running--;
        BeginNext();
        bool isQuiet = running == 0;
        foreach (var (account, other) in clients)
            if (other.IsIdle && (isQuiet || other.Used <= reached)) clients.Remove(account);
    }

    void BeginNext()
    {
        while (running < MostRunning
            && clients.Values.Where(client => !client.IsRunning && client.Waiting.Count > 0)
                .MinBy(client => (client.Used, client.Waiting.Peek().Number)) is { } next)
        {
            if (!next.Waiting.Dequeue().Begins.TrySetResult()) continue; // The client has given up.
            next.IsRunning = true;
            running++;
            if (next.Used > reached) reached = next.Used;
        }
    }

    sealed class Client
    {
        public Queue<Place> Waiting { get; } = [];

        /// <summary>
        /// Whether a request of the player is being handled. His others wait meanwhile, so that he never takes all
        /// places.
        /// </summary>
        public bool IsRunning { get; set; }

        public bool IsIdle => !IsRunning && Waiting.Count == 0;

        /// <summary>Time that the player's requests have taken. It only means something compared with others.</summary>
        public TimeSpan Used { get; set; }
    }

    /// <summary>A request that waits for its turn.</summary>
    sealed class Place
    {
        public long Number { get; set; }
        public TaskCompletionSource Begins { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
