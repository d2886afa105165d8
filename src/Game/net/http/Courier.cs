using System.Diagnostics.CodeAnalysis;
using System.Net.Http;

namespace Fablemarch.Game.Net.Http;

/// <summary>Carries requests to the server outside the frame. All that are on their way hang on it, and are forgotten with it when the game starts afresh.</summary>
[SuppressMessage("Design", "CA1001", Justification = "A component lets go in OnDestroy.")]
sealed class Courier : Singleton<Courier>
{
    // An answer may take as long as it likes: the player is told of a slow one.
    readonly HttpClient client = new(new SocketsHttpHandler { UseCookies = false }) { Timeout = Timeout.InfiniteTimeSpan };

    public Transfer Send(HttpMethod method, string url, HttpContent? content = null, IReadOnlyDictionary<string, string>? headers = null)
    {
        var transfer = new Transfer();
        Loop.Expect(Carry(transfer, method, url, content, headers ?? new Dictionary<string, string>()));
        return transfer;
    }

    /// <summary>Nobody waits any more for answers to the sign-in before.</summary>
    public void ForgetSession()
    {
        var pending = new List<HttpAgent>();
        Object.CollectBelow(pending, hiddenToo: true);
        foreach (var agent in pending)
            if (agent.InSession) agent.Object.DestroyNow();
    }

    protected override void OnDestroy()
    {
        client.Dispose();
        base.OnDestroy();
    }

    async Task Carry(Transfer transfer, HttpMethod method, string url, HttpContent? content, IReadOnlyDictionary<string, string> headers)
    {
        var loop = Loop;
        try
        {
            using var request = new HttpRequestMessage(method, ServerAddress.Safe(url)) { Content = content };
            foreach (var (name, value) in headers) request.Headers.TryAddWithoutValidation(name, value);
            var answer = await client.SendAsync(request);
            string text = await answer.Content.ReadAsStringAsync(); // With this the connection is free again: there is nothing left to dispose.
            loop.Post(() => transfer.Answer(answer, text));
        }
        catch (Exception fault) when (fault is HttpRequestException or IOException or OperationCanceledException or FormatException or InvalidOperationException)
        {
            loop.Post(() => transfer.Fail(fault.Message));
        }
    }
}
