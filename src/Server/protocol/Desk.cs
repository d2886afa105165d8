using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>Takes every request, finds who answers it, and keeps what the answer has changed.</summary>
sealed class Desk : IDisposable
{
    const string Cookie = "session=";

    static readonly TimeSpan copyAfter = TimeSpan.FromSeconds(10);

    readonly Sessions sessions = new();
    readonly Lazy<World> world = new(World.Find);
    readonly AccountStore accounts;
    readonly TimeProvider time;
    readonly Action<string> log, reports;
    readonly bool development;
    readonly ITimer copying;

    public Desk(AccountStore accounts, TimeProvider time, Action<string> log, Action<string> reports, bool development)
    {
        (this.accounts, this.time, this.log, this.reports, this.development) = (accounts, time, log, reports, development);
        copying = time.CreateTimer(_ => Copy(), null, copyAfter, copyAfter);
    }

    public async Task Answer(HttpContext context)
    {
        try
        {
            var form = context.Request.HasFormContentType ? await context.Request.ReadFormAsync() : FormCollection.Empty;
            var (text, opened) = Answer(context.Request.Path, form, context.Request.Headers.Cookie.ToString());
            if (opened != null) context.Response.Headers.SetCookie = $"{Cookie}{opened.Id}; Path=/";
            context.Response.ContentType = "application/json";
            await context.Response.WriteAsync(text);
        }
        catch (Exception fault) when (!context.RequestAborted.IsCancellationRequested)
        {
            log($"{context.Request.Path}: {fault}");
            context.Response.StatusCode = StatusCodes.Status500InternalServerError;
        }
    }

    public void Dispose()
    {
        copying.Dispose();
        Copy();
        accounts.Dispose();
    }

    void Copy()
    {
        try
        {
            accounts.Copy();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or SqliteException or InvalidOperationException) // The last: it rang while everything was closed.
        {
            log($"The accounts have no new second copy: {fault.Message}");
        }
    }

    (string Text, Session? Opened) Answer(string path, IFormCollection form, string cookies)
    {
        if (!Endpoint.All.TryGetValue(path, out var endpoint))
        {
            log($"Nobody answers {path}.");
            return (Refuse(ErrorCode.Unclear), null);
        }
        Session? opened = null;
        string text;
        try
        {
            text = accounts.Together(() =>
            {
                sessions.Find(IdIn(cookies), out var known);
                var call = new Call(form, known, sessions, accounts, world.Value, time, reports, development);
                string reply = JsonSerializer.Serialize(endpoint.Answer(call));
                opened = call.Opened;
                return reply;
            });
        }
        catch (Refusal refusal)
        {
            text = Refuse(refusal.Code, refusal.About);
        }
        return (endpoint.Packed ? JsonSerializer.Serialize(new { zip = SmallText.Pack(text) }) : text, opened);
    }

    static string Refuse(ErrorCode code, object? about = null) =>
        about == null ? JsonSerializer.Serialize(new { E = $"{(int)code}" }) : JsonSerializer.Serialize(new { E = $"{(int)code}", D = JsonSerializer.Serialize(about) });

    static string IdIn(string cookies)
    {
        int at = cookies.IndexOf(Cookie, StringComparison.Ordinal);
        return at < 0 ? "" : cookies[(at + Cookie.Length)..].Split(';')[0];
    }
}
