using System.Diagnostics.CodeAnalysis;
using System.Net.Http;
using System.Net.Sockets;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Sends HTTP requests on other threads, so that frames don't wait. The objects of open requests are its children, so a
/// restart of the game destroys them, too.
/// </summary>
[SuppressMessage("Design", "CA1001", Justification = "A component lets go in OnDestroy.")]
public sealed class HttpTransport : Singleton<HttpTransport>
{
    /// <summary>Real seconds of silence after which the player decides whether the game goes on trying.</summary>
    internal const float Patience = 25;

    /// <summary>
    /// Longest time of one attempt. A server that accepts connections but never answers would otherwise collect a new
    /// one every few seconds, for hours. A long battle log over a slow line needs less.
    /// </summary>
    static readonly TimeSpan LongestAttempt = TimeSpan.FromMinutes(5);

    readonly HttpClient client = CreateClient(new() { UseCookies = false });

    /// <summary>
    /// Opens a new connection for each request. Repeated requests need one, because a connection that has died silently
    /// can look open for minutes.
    /// </summary>
    readonly HttpClient repeater =
        CreateClient(new() { UseCookies = false, PooledConnectionLifetime = TimeSpan.Zero });

    Task lastOrder = Task.CompletedTask;

    /// <summary>
    /// Completed while a failed request waits for its next attempt, so that nothing else waits for a reply meanwhile.
    /// </summary>
    TaskCompletionSource pause = new();

    double lastReply; // Real time at which the server has last answered.

    public SilenceNotice Notice { get; } = new();

    /// <summary>Real seconds since the server's last reply.</summary>
    internal double SilentSeconds => Clock.RealNow - lastReply;

    /// <summary>Clock that measures how long a download waits for data.</summary>
    internal TimeProvider Time { get; set; } = TimeProvider.System;

    /// <summary>
    /// Sends a request, and repeats it until a reply comes or <see cref="Transfer.GivesUp"/> returns true. Requests are
    /// sent one after the other, so that the server receives them in order and an older reply can't overwrite a newer
    /// one.
    /// </summary>
    /// <returns><paramref name="transfer"/>.</returns>
    internal Transfer Send(Transfer transfer, HttpMethod method, string url, HttpContent? content = null,
        IReadOnlyDictionary<string, string>? headers = null)
    {
        var delivery = new Delivery(transfer, method, url, content, headers, () => pause.TrySetResult());
        lastOrder = delivery.Begin(lastOrder, client);
        TrackReplies();
        Start(Repeat(transfer, delivery));
        return transfer;
    }

    /// <summary>
    /// Downloads a text. It fails after an error, or after <paramref name="patience"/> seconds.
    /// </summary>
    public Transfer Get(string url, float patience)
    {
        var transfer = new Transfer();
        var delivery = new Delivery(transfer, HttpMethod.Get, url);
        Loop.TrackTask(delivery.Try(client));
        Start(EndAfter(patience, transfer, delivery));
        return transfer;
    }

    /// <summary>Downloads a file and saves it at a path on the device.</summary>
    /// <param name="patience">Seconds without any data after which the download fails. There is no limit for the whole
    /// download.</param>
    public Download Fetch(string url, string path, float patience)
    {
        var download = new Download();
        Loop.TrackTask(Run(download, url, path, TimeSpan.FromSeconds(patience)));
        return download;
    }

    /// <summary>
    /// Drops all open requests of the previous player's session, and the locks of controls that belong to it.
    /// </summary>
    public void ForgetSession()
    {
        foreach (var agent in Agents())
            if (agent.InSession) agent.Object.DestroyNow();
        foreach (var controlLock in Locks())
            // The lock of a request is on its object, and ends with it.
            if (controlLock.Object.Get<HttpAgent>() == null) controlLock.End();
    }

    /// <summary>
    /// Runs an action when all requests are answered that are open now; at once, if there are none.
    /// </summary>
    public void WhenAnswered(Action then)
    {
        var open = Agents();
        if (open.Count == 0) then();
        else Start(Continue());

        IEnumerator<Wait> Continue()
        {
            yield return Wait.Until(() => open.TrueForAll(static agent => agent.Destroyed));
            then();
        }
    }

    /// <summary>Whether the player waits for the reply to any request.</summary>
    internal bool IsAwaited() => Agents().Exists(static agent => agent.IsAwaited);

    /// <summary>Whether the reply to a request with this field hasn't come yet.</summary>
    internal bool IsUnanswered(string field, string value) =>
        Agents().Exists(agent => agent.IsUnanswered(field, value));

    protected override void OnCreate() => Interface.Get(Loop).Blocks = IsLocked;

    protected override void OnDestroy()
    {
        var face = Interface.Get(Loop);
        if (face.Blocks == IsLocked) face.Blocks = null;
        client.Dispose();
        repeater.Dispose();
        base.OnDestroy();
    }

    static HttpClient CreateClient(SocketsHttpHandler connections)
    {
        connections.ConnectCallback = Connect;
        return new(connections) { Timeout = LongestAttempt };
    }

    /// <summary>
    /// Opens a connection with a small buffer. Otherwise the system takes a long request at once, and nothing shows how
    /// much of it was sent.
    /// </summary>
    static async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken end)
    {
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true, SendBufferSize = 1 << 13 };
        try
        {
            await socket.ConnectAsync(context.DnsEndPoint, end);
            return new NetworkStream(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    void TrackReplies() => Loop.TrackTask(Task.WhenAny(lastOrder, pause.Task));

    /// <summary>Repeats a request until it has ended.</summary>
    IEnumerator<Wait> Repeat(Transfer transfer, Delivery delivery)
    {
        double silentSince = Clock.RealNow, tried = silentSince;
        int sent = 0;
        for (; !transfer.IsDone; silentSince = Math.Max(silentSince, lastReply))
        {
            double now = Clock.RealNow;
            if (!delivery.HasBegun) tried = now;
            if (delivery.Sent > sent)
            {
                // The line is slow, but it carries the request. The system takes the first bytes also for a dead line.
                if (sent > 0) tried = silentSince = now;
                sent = delivery.Sent;
            }
            if (now - tried >= delivery.Pause)
            {
                tried = now;
                if (delivery.HasFailed) pause = new();
                _ = delivery.Try(repeater);
                TrackReplies();
            }
            if (now - silentSince >= Patience + (delivery.HasFailed ? 0 : delivery.UploadTime))
            {
                silentSince = now;
                if (transfer.GivesUp()) transfer.Fail(delivery.Error);
            }
            yield return Wait.Frame;
        }
        if (transfer.Error == null) lastReply = Clock.RealNow;
        // The game has given the request up, and the next one begins below. So none waits for another attempt.
        if (delivery.HasFailed) pause = new();
        delivery.End();
        TrackReplies();
    }

    /// <summary>Ends a download after an error or some seconds of silence.</summary>
    IEnumerator<Wait> EndAfter(float patience, Transfer transfer, Delivery delivery)
    {
        double end = Clock.RealNow + patience;
        yield return Wait.Until(() => transfer.IsDone || delivery.HasFailed || Clock.RealNow >= end);
        transfer.Fail(delivery.Error);
        delivery.End();
    }

    bool IsLocked(SceneObject? control) => Locks().Exists(one => one.Blocks(control));

    /// <summary>The agents of all open requests.</summary>
    List<HttpAgent> Agents()
    {
        var agents = new List<HttpAgent>();
        Object.CollectBelow(agents, hiddenToo: true);
        return agents;
    }

    List<ControlLock> Locks()
    {
        var locks = new List<ControlLock>();
        Object.CollectBelow(locks);
        return locks;
    }

    async Task Run(Download download, string url, string path, TimeSpan patience)
    {
        var loop = Loop;
        string? error = null;
        try
        {
            using var silence = new CancellationTokenSource(patience, Time);
            using var answer = await client.GetAsync(ServerAddress.ToEncrypted(url),
                HttpCompletionOption.ResponseHeadersRead, silence.Token);
            answer.EnsureSuccessStatusCode();
            await using var from = await answer.Content.ReadAsStreamAsync(silence.Token);
            await using var to = File.Create(path);
            byte[] some = new byte[1 << 16];
            for (int read; (read = await from.ReadAsync(some, silence.Token)) > 0;)
            {
                await to.WriteAsync(some.AsMemory(0, read), silence.Token);
                silence.CancelAfter(patience);
                download.Add(read, answer.Content.Headers.ContentLength);
            }
        }
        catch (Exception fault) when (fault is HttpRequestException or IOException or OperationCanceledException
            or FormatException
            or InvalidOperationException or UnauthorizedAccessException)
        {
            error = fault.Message;
        }
        loop.Post(() => download.End(error));
    }
}
