using System.Diagnostics.CodeAnalysis;
using System.Net;
using System.Net.Http;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Sends one request until its reply comes or the game gives it up. All attempts have the same number, so the server
/// executes the request only once. An attempt without an answer stays open beside the next one, because its reply may
/// only be slow.
/// </summary>
/// <param name="failed">Called on any thread when all attempts have failed until now.</param>
[SuppressMessage("Design", "CA1001", Justification = "A source without a time limit holds nothing to free.")]
sealed class Delivery(Transfer transfer, HttpMethod method, string url, HttpContent? content = null,
    IReadOnlyDictionary<string, string>? headers = null, Action? failed = null)
{
    /// <summary>
    /// Seconds of silence after which the next attempt begins. Long requests, such as battle logs, get more time.
    /// </summary>
    const float RepeatAfter = 6;

    /// <summary>
    /// Bytes a second of a slow line that the next attempt must not share. It counts for what <see cref="Upload"/>
    /// can't see: a tunnel or a router can take a whole request at once, and send it slowly.
    /// </summary>
    const float SlowestUpload = 3000;

    /// <summary>Seconds by which the pause after each failed attempt is longer than after the one before.</summary>
    const float PauseGrowth = 0.5f;

    static readonly Dictionary<string, string> noHeaders = [];

    readonly Loop loop = Loop.Current;
    readonly CancellationTokenSource end = new();
    readonly TaskCompletionSource ended = new(TaskCreationOptions.RunContinuationsAsynchronously);
    readonly Upload? upload = content == null ? null : new(content);

    int attempts, running;

    /// <summary>Reason for the failure of the last attempt.</summary>
    public string Error { get; private set; } = "the server is silent";

    /// <summary>Whether all attempts have failed until now.</summary>
    public bool HasFailed => attempts > 0 && Volatile.Read(ref running) == 0 && !end.IsCancellationRequested;

    /// <summary>
    /// Seconds until the next attempt, from the beginning of the last one, or from the last progress of the upload.
    /// </summary>
    public float Pause => HasFailed ? Math.Min(attempts * PauseGrowth, RepeatAfter) : RepeatAfter + UploadTime;

    /// <summary>Seconds that the request takes over a slow line.</summary>
    public float UploadTime => (upload?.Headers.ContentLength ?? 0) / SlowestUpload;

    /// <inheritdoc cref="Upload.Sent"/>
    public int Sent => upload?.Sent ?? 0;

    /// <summary>Whether the first attempt has begun.</summary>
    public bool HasBegun => attempts > 0;

    /// <summary>Makes the first attempt after an earlier request has ended.</summary>
    /// <returns>A task that is completed when this request has ended, too.</returns>
    public async Task Begin(Task before, HttpClient client)
    {
        await before;
        if (!end.IsCancellationRequested) await Try(client);
        await ended.Task;
    }

    public async Task Try(HttpClient client)
    {
        attempts++;
        Interlocked.Increment(ref running);
        try
        {
            // Not disposed, because that would dispose the content, which the next attempt sends again.
            var request = new HttpRequestMessage(method, ServerAddress.ToEncrypted(url)) { Content = upload };
            foreach (var (name, value) in headers ?? noHeaders) request.Headers.TryAddWithoutValidation(name, value);
            var answer = await client.SendAsync(request, end.Token);
            // The connection is free after this line, so there is nothing to dispose.
            string text = await answer.Content.ReadAsStringAsync(end.Token);
            if (IsTemporary(answer.StatusCode))
                throw new HttpRequestException($"{(int)answer.StatusCode} {answer.ReasonPhrase}");
            if (answer.IsSuccessStatusCode) transfer.Check(text);
            loop.Post(() => transfer.Complete(answer, text));
            End();
        }
        catch (UriFormatException fault) // No server is known.
        {
            loop.Post(() => transfer.Fail(fault.Message));
            End();
        }
        catch (Exception fault) // Reading a damaged reply can throw anything.
        {
            Error = fault.Message;
        }
        finally
        {
            Interlocked.Decrement(ref running);
            if (HasFailed) failed?.Invoke();
        }
    }

    /// <summary>Closes the connections of all attempts that are still open, and lets the next request begin.</summary>
    public void End()
    {
        end.Cancel();
        ended.TrySetResult();
    }

    /// <summary>Whether a later attempt can succeed, because the server or a proxy only has too much to do.</summary>
    static bool IsTemporary(HttpStatusCode status) =>
        status is HttpStatusCode.RequestTimeout or HttpStatusCode.TooManyRequests or HttpStatusCode.BadGateway
            or HttpStatusCode.ServiceUnavailable or HttpStatusCode.GatewayTimeout;
}
