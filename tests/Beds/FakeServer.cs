using System.Net;
using System.Net.Http.Headers;
using System.Net.WebSockets;
using System.Text;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Fablemarch.Tests;

/// <summary>A server whose replies are determined by the test.</summary>
public sealed class FakeServer : IAsyncDisposable
{
    static readonly HttpClient client = new(new SocketsHttpHandler { UseCookies = false });

    readonly WebApplication app;

    readonly Loop loop = Loop.Current;

    public FakeServer()
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.ConfigureKestrel(options => options.Listen(IPAddress.Loopback, 0));
        app = builder.Build();
        app.UseWebSockets();
        app.Run(Serve);
        app.Start();
        ContentManager.SET_GAME_SERVER_URL(Address);
        ContentManager.SET_SERVER_URL("GAME1");
    }

    public string Address => app.Urls.First() + "/";

    /// <summary>Path and fields of all requests, in the order of their arrival.</summary>
    public List<string> Requests { get; } = [];

    public string Reply { get; set; } = "{}";

    /// <summary>Address of a real server that answers the requests, or null.</summary>
    public Uri? ForwardTo { get; set; }

    /// <summary>
    /// Whether the server at <see cref="ForwardTo"/> tells the game this server's address for further connections. No
    /// message arrives over a WebSocket that opens here.
    /// </summary>
    public bool KeepsHost { get; set; }

    /// <summary>
    /// Whether clients can open WebSockets. The server receives their messages, but sends no replies.
    /// </summary>
    public bool OpensSockets { get; set; }

    /// <summary>
    /// Returns the reply to a path and its fields, or null to ask the server at <see cref="ForwardTo"/>.
    /// </summary>
    public Func<string, string, string?> CreateReply { get; set; } = (_, _) => null;

    /// <summary>
    /// Changes the reply of the server at <see cref="ForwardTo"/> to a path. If it returns null, the connection is
    /// aborted.
    /// </summary>
    public Func<string, string, string?> ChangeReply { get; set; } = (_, answer) => answer;

    /// <summary>Path of a request that always causes a fault of the server; null for none.</summary>
    public string? FaultyPath { get; set; }

    /// <summary>Whether it aborts the connection in the middle of a request.</summary>
    public bool AbortsRequests { get; set; }

    /// <summary>Disturbs the requests that go to <see cref="ForwardTo"/>. Null for a good line.</summary>
    public BadLine? Line { get; set; }

    /// <summary>If set, all replies wait until this task is completed.</summary>
    public TaskCompletionSource? ReplyGate { get; set; }

    public ValueTask DisposeAsync()
    {
        ReplyGate?.TrySetResult();
        Line?.Advance(float.PositiveInfinity);
        return app.DisposeAsync();
    }

    async Task Serve(HttpContext context)
    {
        if (context.WebSockets.IsWebSocketRequest)
        {
            if (!OpensSockets)
            {
                context.Response.StatusCode = StatusCodes.Status403Forbidden;
                return;
            }
            using var socket = await context.WebSockets.AcceptWebSocketAsync();
            var (message, end) = (new byte[1 << 12], app.Lifetime.ApplicationStopping);
            while (!end.IsCancellationRequested && socket.State == WebSocketState.Open)
                await socket.ReceiveAsync(message.AsMemory(), end);
            return;
        }
        using var reader = new StreamReader(context.Request.Body);
        string body = await reader.ReadToEndAsync();
        lock (Requests) Requests.Add($"{context.Request.Path} {body}");
        if (ReplyGate != null) await ReplyGate.Task;
        if (AbortsRequests)
        {
            context.Abort();
            return;
        }
        if (context.Request.Path == FaultyPath)
        {
            context.Response.StatusCode = StatusCodes.Status500InternalServerError;
            return;
        }
        context.Response.Headers.Date = $"{loop.Clock.Utc:R}"; // The game sets its clock by this header.
        if (CreateReply(context.Request.Path!, body) is { } own) await context.Response.WriteAsync(own);
        else if (ForwardTo != null) await Forward(context, body);
        else
        {
            context.Response.Headers.SetCookie = "session=other";
            await context.Response.WriteAsync(Reply);
        }
    }

    async Task Forward(HttpContext context, string body)
    {
        string path = context.Request.Path, number = context.Request.Headers["Order"].ToString();
        var fault = Line?.ChooseFault(path, number) ?? LineFault.None;
        if (fault == LineFault.Undelivered)
        {
            context.Abort();
            return;
        }
        using var request = new HttpRequestMessage(new(context.Request.Method), new Uri(ForwardTo!, path));
        if (body != "")
            request.Content = new StringContent(body, new MediaTypeHeaderValue("application/x-www-form-urlencoded"));
        foreach (var (name, value) in context.Request.Headers)
            if (name != "Host" || KeepsHost) request.Headers.TryAddWithoutValidation(name, value.ToString());
        using var answer = await client.SendAsync(request);
        context.Response.Headers.Date = $"{answer.Headers.Date:R}";
        if (answer.Headers.TryGetValues("Set-Cookie", out var cookies))
            context.Response.Headers.SetCookie = cookies.ToArray();
        context.Response.StatusCode = (int)answer.StatusCode;
        if (ChangeReply(path, await answer.Content.ReadAsStringAsync()) is not { } changed)
        {
            context.Abort();
            return;
        }
        if (fault == LineFault.LateReply) await Line!.HoldLate(path, number, context.RequestAborted);
        if (fault == LineFault.Silence) await Line!.HoldSilent(context.RequestAborted);
        if (fault is LineFault.None or LineFault.LateReply)
        {
            await context.Response.WriteAsync(changed);
            return;
        }
        if (fault == LineFault.ReplyCut)
        {
            byte[] bytes = Encoding.UTF8.GetBytes(changed);
            context.Response.ContentLength = bytes.Length + 1; // Also the shortest reply is incomplete.
            await context.Response.Body.WriteAsync(bytes.AsMemory(0, bytes.Length / 2));
            await context.Response.Body.FlushAsync();
        }
        context.Abort();
    }
}
