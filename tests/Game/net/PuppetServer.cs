using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Fablemarch.Game.Tests;

/// <summary>A server that answers what the test tells it, and when.</summary>
public sealed class PuppetServer : IAsyncDisposable
{
    readonly WebApplication app;

    public PuppetServer()
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.ConfigureKestrel(options => options.Listen(IPAddress.Loopback, 0));
        app = builder.Build();
        app.Run(Serve);
        app.Start();
        ContentManager.SET_GAME_SERVER_URL(app.Urls.First() + "/");
        ContentManager.SET_SERVER_URL("GAME1");
    }

    /// <summary>Path and fields of what came, as they stood on the wire.</summary>
    public List<string> Asked { get; } = [];

    public string Reply { get; set; } = "{}";

    /// <summary>Whether it ends in the middle of a request.</summary>
    public bool Dies { get; set; }

    /// <summary>While there is one, no answer goes out before it is set.</summary>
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
        context.Response.Headers.SetCookie = "session=other";
        await context.Response.WriteAsync(Reply);
    }
}
