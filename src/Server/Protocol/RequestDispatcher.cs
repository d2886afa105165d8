using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>
/// Entry point of all HTTP requests: finds the handler, runs it in a transaction and writes the reply.
/// </summary>
sealed class RequestDispatcher : IDisposable
{
    const string Cookie = "session=";

    /// <summary>Maximum size of a request in bytes. The log of the longest battles has a tenth of it.</summary>
    public const int LongestRequest = 1 << 20;

    /// <summary>
    /// HTTP header with the number of a request. A game that got no reply repeats the request with the same number.
    /// </summary>
    const string Order = "Order";

    /// <summary>Maximum length of the number in <see cref="Order"/>. A longer text counts as no number.</summary>
    const int LongestNumber = 20;

    /// <summary>
    /// HTTP header that is present if <see cref="RequestContext.HasUnsentResult"/> is true. Its value has no meaning.
    /// </summary>
    const string Unsent = "Unsent";

    /// <summary>
    /// HTTP header with the value of <see cref="RequestContext.UnseenStarts"/>, separated by commas.
    /// </summary>
    const string Unseen = "Unseen";

    /// <summary>Length in bytes up to which a request isn't counted in <see cref="bodies"/>.</summary>
    const int LongestUncountedRequest = 1 << 17;

    static readonly TimeSpan minute = TimeSpan.FromMinutes(1);

    readonly AccountStore accounts;
    readonly RequestContextFactory contexts;
    readonly TransactionRunner runner;
    readonly TimeProvider time;
    readonly LimitedLog log;
    readonly ITimer everyMinute;
    readonly ClientAddresses addresses;
    readonly BattleLogReader logs;
    readonly WaitingRequests waiting = new();

    /// <summary>Requests and messages that wait to be handled.</summary>
    readonly RequestQueue queue;

    /// <summary>ID of the account that has played last in each session, for the queue.</summary>
    readonly RecentCache<long> players = new(ActiveSessions.Capacity);

    /// <summary>Limits the total size in bytes of all requests that are being read.</summary>
    readonly SharedLimit bodies = new(1 << 26);

    /// <summary>Number of requests for unknown addresses in the last minute.</summary>
    int unknown;

    public RequestDispatcher(AccountStore accounts, RequestContextFactory contexts, TransactionRunner runner,
        TimeProvider time, LimitedLog log, ClientAddresses addresses)
    {
        this.accounts = accounts;
        this.contexts = contexts;
        this.runner = runner;
        this.time = time;
        this.log = log;
        this.addresses = addresses;
        logs = new(accounts);
        queue = new(time);
        WebSocketEndpoint = new WebSocketEndpoint(accounts, contexts, runner, queue, logs);
        everyMinute = time.CreateTimer(_ => TellUnknown(), null, minute, minute);
    }

    public WebSocketEndpoint WebSocketEndpoint { get; }

    public async Task Answer(HttpContext context)
    {
        try
        {
            var (text, opened) = await AnswerUnlessTooMany(context.Request);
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
            log.WriteFault(context.Request.Path, fault, ConnectionLimit.PlayerOf(context));
            context.Response.StatusCode = SqliteExtensions.IsUnwritable(fault)
                ? StatusCodes.Status507InsufficientStorage
                : StatusCodes.Status500InternalServerError;
        }
    }

    /// <summary>Refuses a request if too many of its session are waiting.</summary>
    async Task<(string Text, Session? Opened)> AnswerUnlessTooMany(HttpRequest request)
    {
        string session = ReadSessionId(request.Headers.Cookie.ToString());
        if (!await waiting.TryBegin(session))
            throw new BadHttpRequestException("Too many requests of a player are waiting.",
                StatusCodes.Status429TooManyRequests);
        try
        {
            return await ReadAndAnswer(request, session);
        }
        finally
        {
            waiting.End(session);
        }
    }

    /// <summary>Reads a request and runs its handler.</summary>
    async Task<(string Text, Session? Opened)> ReadAndAnswer(HttpRequest request, string session)
    {
        // Only long requests share the limit. Otherwise a few strangers who send slowly could keep all players out.
        long size = Math.Max(0, (request.ContentLength ?? LongestRequest) - LongestUncountedRequest);
        if (size > bodies.Free)
            throw new BadHttpRequestException("Too much is being sent at the same time.",
                StatusCodes.Status503ServiceUnavailable);
        bodies.Add(size);
        IFormCollection form;
        try
        {
            form = await Read(request);
        }
        finally
        {
            bodies.Add(-size);
        }
        if (!RequestRoutes.All.TryGetValue(request.Path.ToString(), out var route))
        {
            Interlocked.Increment(ref unknown);
            return (Refuse(ErrorCode.Unclear), null);
        }
        var aborted = request.HttpContext.RequestAborted;
        long player = LastPlayerOf(session);
        var battle = route.HasLog && form.TryGetValue("result", out var result)
            ? await logs.Read(await queue.Run(player, () => PlayerOf(session), aborted), result.ToString())
            : null;
        return await queue.Run(player, () => RunHandler(request, route, session, form, battle), aborted);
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
        catch (Exception fault)
            when (fault is (IOException and not BadHttpRequestException) or OperationCanceledException)
        {
            // Kestrel throws this for a chunk whose size is out of range, and if the server ends before it has got the
            // whole request. It isn't a fault of the server or its disk.
            throw new BadHttpRequestException("The request can't be read.", StatusCodes.Status400BadRequest, fault);
        }
    }

    public void Dispose()
    {
        runner.End();
        everyMinute.Dispose();
        TellUnknown();
    }

    /// <summary>
    /// Logs only the number of requests for unknown addresses, because strangers can send thousands of them in a
    /// second.
    /// </summary>
    void TellUnknown()
    {
        int count = Interlocked.Exchange(ref unknown, 0);
        if (count > 0) log.Write($"Requests for addresses that this server doesn't have: {count}");
    }

    /// <summary>ID of the account that plays in a session; 0 if there is none.</summary>
    long PlayerOf(string session) =>
        accounts.RunTransaction(() =>
            contexts.Sessions.Find(session, out var known) && contexts.Sessions.IsPlaying(known) ? known.Account : 0);

    /// <summary>
    /// ID of the account that has played last in a session; 0 if there is none. It may have signed in elsewhere since.
    /// </summary>
    long LastPlayerOf(string session)
    {
        lock (players) return players.TryGet(session, out long account) ? account : 0;
    }

    void SetLastPlayer(string session, long account)
    {
        lock (players)
        {
            if (players.TryGet(session, out long known) && known == account) return;
            players.Remove(session);
            players.Add(session, account);
        }
    }

    /// <summary>Runs the handler in a transaction. A repeated request gets the stored reply.</summary>
    (string Text, Session? Opened) RunHandler(HttpRequest request, RequestRoute route, string session,
        IFormCollection form, BattleLog? battle)
    {
        Session? opened = null;
        string text;
        // Before the transaction, because the form can be long.
        string number = request.Headers[Order].ToString();
        if (number.Length > LongestNumber) number = ""; // The account would store it.
        string? order = Session.HashRequest(number, request.Path, form);
        try
        {
            text = accounts.RunTransaction(() =>
            {
                if (contexts.Sessions.Find(session, out var known) && known.Account != 0)
                {
                    ConnectionLimit.Keep(request.HttpContext, known.Account);
                    SetLastPlayer(session, known.Account);
                }
                if (order != null && known?.FindReply(order) is { } before) return before;
                if (known?.IsOutdated(number) == true) throw new RequestRefusedException(ErrorCode.Unclear);
                var requestContext = contexts.Create(form, known, request.Host.Value ?? "", battle: battle,
                    client: addresses.Of(request), hasUnsentResult: request.Headers.ContainsKey(Unsent),
                    order: number,
                    unseenStarts: request.Headers[Unseen].ToString().Split(','));
                string reply;
                try
                {
                    reply = requestContext.WithAccountChanges(route.Answer(requestContext)).ToJsonString();
                }
                catch (RequestRefusedException refusal) when (order != null)
                {
                    // An attempt that arrives late must not succeed after the player was told of the refusal. The
                    // database needs no copy: when the server ends, the connections of all attempts end, too.
                    known?.StoreReply(order, Refuse(refusal.Code, refusal.About), number);
                    throw;
                }
                opened = requestContext.Opened;
                if (order != null && known != null)
                {
                    accounts.OnCommit(() => accounts.Sessions.SaveReply(known, order, reply, requestContext.Now));
                    accounts.AfterCommit(() =>
                    {
                        if (accounts.HasChanged) known.StoreReply(order, reply, number);
                    });
                }
                return reply;
            });
        }
        catch (RequestRefusedException exception)
        {
            text = Refuse(exception.Code, exception.About);
        }
        return (route.IsCompressed ? JsonSerializer.Serialize(new { zip = CompressedText.Pack(text) }) : text, opened);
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
