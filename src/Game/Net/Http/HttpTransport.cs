using System.Diagnostics.CodeAnalysis;
using System.Net.Http;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Sends HTTP requests on other threads, so that frames don't wait. The objects of open requests are its children, so a
/// restart of the game destroys them, too.
/// </summary>
[SuppressMessage("Design", "CA1001", Justification = "A component lets go in OnDestroy.")]
public sealed class HttpTransport : Singleton<HttpTransport>
{
    /// <summary>Maximum time that a request waits for the reply to the previous one.</summary>
    static readonly TimeSpan longestTurn = TimeSpan.FromSeconds(10);

    // Requests have no timeout: the player is told of a slow one.
    readonly HttpClient client =
        new(new SocketsHttpHandler { UseCookies = false }) { Timeout = Timeout.InfiniteTimeSpan };

    Task lastOrder = Task.CompletedTask;

    /// <summary>Clock that measures how long a download waits for data.</summary>
    internal TimeProvider Time { get; set; } = TimeProvider.System;

    /// <summary>
    /// Sends a request. Requests with content are sent one after the other, so that the server receives them in order
    /// and an older reply can't overwrite a newer one.
    /// </summary>
    public Transfer Send(HttpMethod method, string url, HttpContent? content = null,
        IReadOnlyDictionary<string, string>? headers = null)
    {
        var transfer = new Transfer();
        var carrying = Run(transfer, content == null ? Task.CompletedTask : lastOrder, method, url, content,
            headers ?? new Dictionary<string, string>());
        if (content != null) lastOrder = carrying;
        Loop.TrackTask(carrying);
        return transfer;
    }

    /// <summary>Downloads a text. It fails after <paramref name="patience"/> seconds.</summary>
    public Transfer Get(string url, float patience)
    {
        var transfer = Send(HttpMethod.Get, url);
        After(patience, () => transfer.Fail("it took too long"));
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
        var pending = new List<HttpAgent>();
        Object.CollectBelow(pending, hiddenToo: true);
        foreach (var agent in pending)
            if (agent.InSession) agent.Object.DestroyNow();
        foreach (var controlLock in Locks())
            // The lock of a request is on its object, and ends with it.
            if (controlLock.Object.Get<HttpAgent>() == null) controlLock.End();
    }

    protected override void OnCreate() => Interface.Get(Loop).Blocks = IsLocked;

    protected override void OnDestroy()
    {
        var face = Interface.Get(Loop);
        if (face.Blocks == IsLocked) face.Blocks = null;
        client.Dispose();
        base.OnDestroy();
    }

    bool IsLocked(SceneObject? control) => Locks().Exists(one => one.Blocks(control));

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

    async Task Run(Transfer transfer, Task before, HttpMethod method, string url, HttpContent? content,
        IReadOnlyDictionary<string, string> headers)
    {
        var loop = Loop;
        try
        {
            using var request = new HttpRequestMessage(method, ServerAddress.ToEncrypted(url)) { Content = content };
            foreach (var (name, value) in headers) request.Headers.TryAddWithoutValidation(name, value);
            if (!before.IsCompleted) await Task.WhenAny(before, Task.Delay(longestTurn));
            var answer = await client.SendAsync(request);
            // The connection is free after this line, so there is nothing to dispose.
            string text = await answer.Content.ReadAsStringAsync();
            loop.Post(() => transfer.Complete(answer, text));
        }
        catch (Exception fault) when (fault is HttpRequestException or IOException or OperationCanceledException
            or FormatException
            or InvalidOperationException)
        {
            loop.Post(() => transfer.Fail(fault.Message));
        }
    }
}
