using System.Net;
using System.Net.Http.Headers;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Fablemarch.Tests;

/// <summary>A server whose replies are determined by the test.</summary>
public sealed class FakeServer : IAsyncDisposable
{
    static readonly HttpClient carrier = new(new SocketsHttpHandler { UseCookies = false });

    readonly WebApplication app;

    readonly Loop loop = Loop.Current;

    public FakeServer()
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.ConfigureKestrel(options => options.Listen(IPAddress.Loopback, 0));
        app = builder.Build();
        app.Run(Serve);
        app.Start();
        ContentManager.SET_GAME_SERVER_URL(Address);
        ContentManager.SET_SERVER_URL("GAME1");
    }

    public string Address => app.Urls.First() + "/";

    /// <summary>Path and fields of all requests, in the order of their arrival.</summary>
    public List<string> Asked { get; } = [];

    public string Reply { get; set; } = "{}";

    /// <summary>Address of a real server that answers the requests, or null.</summary>
    public Uri? Behind { get; set; }

    /// <summary>Returns the reply to a path and its fields, or null to ask the server at <see cref="Behind"/>.</summary>
    public Func<string, string, string?> Instead { get; set; } = (_, _) => null;

    /// <summary>Changes the reply of the server at <see cref="Behind"/> to a path. If it returns null, the connection is aborted.</summary>
    public Func<string, string, string?> Spoil { get; set; } = (_, answer) => answer;

    /// <summary>Whether it aborts the connection in the middle of a request.</summary>
    public bool Dies { get; set; }

    /// <summary>If set, all replies wait until this task is completed.</summary>
    public TaskCompletionSource? Held { get; set; }

    public ValueTask DisposeAsync()
    {
        Held?.TrySetResult();
        return app.DisposeAsync();
    }

    async Task Serve(HttpContext context)
    {
        using var reader = new StreamReader(context.Request.Body);
        string body = await reader.ReadToEndAsync();
        lock (Asked) Asked.Add($"{context.Request.Path} {body}");
        if (Held != null) await Held.Task;
        if (Dies)
        {
            context.Abort();
            return;
        }
        context.Response.Headers.Date = $"{loop.Clock.Utc:R}"; // The game sets its clock by this header.
        if (Instead(context.Request.Path!, body) is { } own) await context.Response.WriteAsync(own);
        else if (Behind != null) await PassOn(context, body);
        else
        {
            context.Response.Headers.SetCookie = "session=other";
            await context.Response.WriteAsync(Reply);
        }
    }

    async Task PassOn(HttpContext context, string body)
    {
        string path = context.Request.Path;
        using var request = new HttpRequestMessage(new(context.Request.Method), new Uri(Behind!, path));
        if (body != "") request.Content = new StringContent(body, new MediaTypeHeaderValue("application/x-www-form-urlencoded"));
        foreach (var (name, value) in context.Request.Headers)
            if (name != "Host") request.Headers.TryAddWithoutValidation(name, value.ToString());
        using var answer = await carrier.SendAsync(request);
        context.Response.Headers.Date = $"{answer.Headers.Date:R}";
        if (answer.Headers.TryGetValues("Set-Cookie", out var cookies)) context.Response.Headers.SetCookie = cookies.ToArray();
        context.Response.StatusCode = (int)answer.StatusCode;
        if (Spoil(path, await answer.Content.ReadAsStringAsync()) is { } arrived) await context.Response.WriteAsync(arrived);
        else context.Abort();
    }
}
