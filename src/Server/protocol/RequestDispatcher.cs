using System.Security.Cryptography;
using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>Entry point of all HTTP requests: finds the handler, runs it in a transaction and writes the reply.</summary>
sealed class RequestDispatcher : IDisposable
{
    const string Cookie = "session=";

    /// <summary>HTTP header with the number of a request. A game that got no reply repeats the request with the same number.</summary>
    const string Order = "Order";

    static readonly TimeSpan copyAfter = TimeSpan.FromSeconds(10); // Time between two backups.

    readonly ActiveSessions sessions;
    readonly Lazy<GameContent> world = new(GameContent.Find);
    readonly AccountStore accounts;
    readonly ClientConnections lines;
    readonly TransactionRunner runner;
    readonly TimeProvider time;
    readonly Action<string> log, reports;
    readonly bool development, firstDay;
    readonly Random dice;
    readonly ITimer copying;
    readonly SemaphoreSlim readers = new(2);

    public RequestDispatcher(AccountStore accounts, TimeProvider time, Action<string> log, Action<string> reports, bool development, bool firstDay, Random dice)
    {
        this.accounts = accounts;
        this.time = time;
        this.log = log;
        this.reports = reports;
        this.development = development;
        this.firstDay = firstDay;
        this.dice = dice;
        sessions = new ActiveSessions(accounts);
        lines = new ClientConnections(accounts);
        runner = new TransactionRunner(accounts, log);
        WebSocketEndpoint = new WebSocketEndpoint(accounts, lines, runner, (form, connection, battle) => CreateContext(form, connection: connection, log: battle));
        copying = time.CreateTimer(_ => Copy(), null, copyAfter, copyAfter);
    }

    public WebSocketEndpoint WebSocketEndpoint { get; }

    public async Task Answer(HttpContext context)
    {
        try
        {
            var (text, opened) = await Answer(context.Request);
            if (opened != null) context.Response.Headers.SetCookie = $"{Cookie}{opened.Id}; Path=/";
            context.Response.ContentType = "application/json";
            context.Response.Headers.Date = time.GetUtcNow().ToString("R"); // The game takes the date from it.
            await context.Response.WriteAsync(text);
        }
        catch (BadHttpRequestException refused)
        {
            context.Response.StatusCode = refused.StatusCode; // The client sent too much, or not all of it.
        }
        catch (Exception fault) when (!context.RequestAborted.IsCancellationRequested)
        {
            log($"{context.Request.Path}: {fault}");
            context.Response.StatusCode = SqliteExtensions.IsUnwritable(fault) ? StatusCodes.Status507InsufficientStorage
                : StatusCodes.Status500InternalServerError;
        }
    }

    /// <summary>
    /// Runs the handler of a request. The number of requests with battle logs that run at the same time is limited, because logs need
    /// much memory.
    /// </summary>
    async Task<(string Text, Session? Opened)> Answer(HttpRequest request)
    {
        var form = await Read(request);
        if (!form.ContainsKey("result")) return Answer(request, form);
        await readers.WaitAsync(request.HttpContext.RequestAborted);
        try
        {
            return Answer(request, form);
        }
        finally
        {
            readers.Release();
        }
    }

    /// <summary>Reads the form fields of a request. An invalid form counts as an empty one.</summary>
    static async Task<IFormCollection> Read(HttpRequest request)
    {
        try
        {
            return request.HasFormContentType ? await request.ReadFormAsync() : FormCollection.Empty;
        }
        catch (InvalidDataException)
        {
            return FormCollection.Empty;
        }
    }

    public void Dispose()
    {
        runner.End();
        copying.Dispose();
        Copy();
        accounts.Dispose();
        readers.Dispose();
    }

    void Copy()
    {
        try
        {
            accounts.Copy();
        }
        // The last one: the timer fired while the accounts were being closed.
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or InvalidDataException or SqliteException
            or InvalidOperationException)
        {
            log($"The accounts have no new second copy: {fault.Message}");
        }
    }

    (string Text, Session? Opened) Answer(HttpRequest request, IFormCollection form)
    {
        string path = request.Path;
        if (!RequestRoutes.All.TryGetValue(path, out var route))
        {
            log($"Nobody answers {path}.");
            return (Refuse(ErrorCode.Unclear), null);
        }
        Session? opened = null;
        string text;
        // Before the transaction, because these can be long.
        string? order = Session.MarkOf(request.Headers[Order].ToString(), path, form);
        var battle = form.TryGetValue("result", out var result) ? BattleLog.Unpack(result.ToString()) : null;
        try
        {
            text = accounts.RunTransaction(() =>
            {
                if (sessions.Find(ReadSessionId(request.Headers.Cookie.ToString()), out var known) && known.Account != 0) ConnectionLimit.Keep(request.HttpContext);
                if (order != null && known?.Again(order) is { } before) return before;
                var requestContext = CreateContext(form, known, request.Host.Value ?? "", log: battle);
                string reply = requestContext.WithAccountChanges(route.Answer(requestContext)).ToJsonString();
                opened = requestContext.Opened;
                if (order != null && known != null)
                {
                    accounts.OnCommit(() => accounts.Sessions.Remember(known, order, reply));
                    accounts.AfterCommit(() =>
                    {
                        if (accounts.HasChanged) known.Remember(order, reply);
                    });
                }
                return reply;
            });
        }
        catch (RequestRefusedException exception)
        {
            if (exception.LogLine is { } line) log(line);
            text = Refuse(exception.Code, exception.About);
        }
        return (route.IsCompressed ? JsonSerializer.Serialize(new { zip = CompressedText.Pack(text) }) : text, opened);
    }

    RequestContext CreateContext(IFormCollection form, Session? session = null, string host = "", ClientConnection? connection = null, BattleLog? log = null) =>
        new(form, session, sessions, accounts, world.Value, time, reports, development)
        {
            HasTutorial = firstDay, Host = host, Dice = dice, Connection = connection, Log = log, Connections = lines, Schedule = After
        };

    ITimer After(TimeSpan wait, Action<RequestContext> then)
    {
        ITimer alarm = null!;
        alarm = time.CreateTimer(_ =>
        {
            alarm.Dispose();
            runner.Run("an alarm", () => then(CreateContext(FormCollection.Empty)));
        }, null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        alarm.Change(wait > TimeSpan.Zero ? wait : TimeSpan.Zero, Timeout.InfiniteTimeSpan);
        return alarm;
    }

    static string Refuse(ErrorCode code, object? about = null) =>
        about == null
            ? JsonSerializer.Serialize(new { E = $"{(int)code}" })
            : JsonSerializer.Serialize(new { E = $"{(int)code}", D = JsonSerializer.Serialize(about) });

    static string ReadSessionId(string cookies)
    {
        int at = cookies.IndexOf(Cookie, StringComparison.Ordinal);
        return at < 0 ? "" : cookies[(at + Cookie.Length)..].Split(';')[0];
    }
}
