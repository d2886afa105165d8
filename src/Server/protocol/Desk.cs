/*
 * Turns an HTTP request into a Call, lets the endpoint for its path answer, and writes the reply
 * as JSON. The form is read first, requests with a battle log wait for one of two places, and the
 * endpoint then runs inside accounts.Together. Replies to numbered orders are remembered, so that
 * a repeated order gets the same text without being carried out again. Exchange and the alarms
 * build their calls with the same CallOf, so they share the accounts, lines and world. A timer
 * copies the accounts regularly, and Dispose makes a last copy before closing them.
 */
using System.Security.Cryptography;
using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>Takes every request, finds who answers it, and keeps what the answer has changed.</summary>
sealed class Desk : IDisposable
{
    const string Cookie = "session=";

    /// <summary>The number of an order: a game that has had no answer asks again with the same.</summary>
    const string Order = "Order";

    static readonly TimeSpan copyAfter = TimeSpan.FromSeconds(10);

    readonly Sessions sessions;
    /// <summary>
    /// Looked up when the first call is built, not when the desk is.
    /// </summary>
    readonly Lazy<World> world = new(World.Find);
    readonly AccountStore accounts;
    readonly Lines lines;
    readonly Turns turns;
    readonly TimeProvider time;
    readonly Action<string> log, reports;
    readonly bool development, firstDay;
    readonly Random dice;
    readonly ITimer copying;
    readonly SemaphoreSlim readers = new(2);

    public Desk(AccountStore accounts, TimeProvider time, Action<string> log, Action<string> reports, bool development, bool firstDay, Random dice)
    {
        this.accounts = accounts;
        this.time = time;
        this.log = log;
        this.reports = reports;
        this.development = development;
        this.firstDay = firstDay;
        this.dice = dice;
        sessions = new Sessions(accounts);
        lines = new Lines(accounts);
        turns = new Turns(accounts, log);
        // Lets messages on a line become calls just like requests, but with a line in place of a
        // session and host.
        Exchange = new Exchange(accounts, lines, turns, (form, line, battle) => CallOf(form, line: line, log: battle));
        copying = time.CreateTimer(_ => Copy(), null, copyAfter, copyAfter);
    }

    public Exchange Exchange { get; }

    public async Task Answer(HttpContext context)
    {
        try
        {
            var (text, opened) = await Answer(context.Request);
            // Only a request that has opened a session sets the cookie.
            if (opened != null) context.Response.Headers.SetCookie = $"{Cookie}{opened.Id}; Path=/";
            context.Response.ContentType = "application/json";
            context.Response.Headers.Date = time.GetUtcNow().ToString("R"); // The game counts its days by it.
            await context.Response.WriteAsync(text);
        }
        catch (Exception fault) when (!context.RequestAborted.IsCancellationRequested)
        {
            log($"{context.Request.Path}: {fault}");
            // Refusals never get here, since they are ordinary replies. What does is a fault, and
            // storage that cannot be written has its own status.
            context.Response.StatusCode = Sql.IsUnwritable(fault) ? StatusCodes.Status507InsufficientStorage : StatusCodes.Status500InternalServerError;
        }
    }

    /// <summary>The log of a battle takes much room while it is read: only a few are at a time.</summary>
    async Task<(string Text, Session? Opened)> Answer(HttpRequest request)
    {
        var form = await Read(request);
        if (!form.ContainsKey("result")) return Answer(request, form);
        // This stands before the try: a wait that is cancelled has taken no place and must not
        // release one.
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

    /// <summary>One that is broken says nothing.</summary>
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

    /// <summary>
    /// The order matters: turns and timer stop first, then the last copy is made while the accounts
    /// are still open.
    /// </summary>
    public void Dispose()
    {
        turns.End();
        copying.Dispose();
        Copy();
        accounts.Dispose();
        readers.Dispose();
    }

    /// <summary>
    /// Runs on the timer and once from Dispose. A failed copy is only logged, so it neither escapes
    /// from the timer nor keeps Dispose from closing the rest; the next ring tries again.
    /// </summary>
    void Copy()
    {
        try
        {
            accounts.Copy();
        }
        // The last: it rang while everything was closed.
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or InvalidDataException or SqliteException
            or InvalidOperationException)
        {
            log($"The accounts have no new second copy: {fault.Message}");
        }
    }

    (string Text, Session? Opened) Answer(HttpRequest request, IFormCollection form)
    {
        string path = request.Path;
        if (!Endpoint.All.TryGetValue(path, out var endpoint))
        {
            log($"Nobody answers {path}.");
            return (Refuse(ErrorCode.Unclear), null);
        }
        Session? opened = null;
        string text;
        // Outside the turn: it may be long.
        string? order = Session.MarkOf(request.Headers[Order].ToString(), path, form);
        var battle = form.TryGetValue("result", out var result) ? BattleLog.Unpack(result.ToString()) : null;
        try
        {
            text = accounts.Together(() =>
            {
                sessions.Find(IdIn(request.Headers.Cookie.ToString()), out var known);
                // A game that lost the answer to a fight and sends the same order again gets the
                // earlier reply, and the fight is not counted twice. Without a known session there
                // is nothing to look up.
                if (order != null && known?.Again(order) is { } before) return before;
                var call = CallOf(form, known, request.Host.Value ?? "", log: battle);
                string reply = call.WithTidings(endpoint.Answer(call)).ToJsonString();
                // The turn returns only the text, so the new session is carried out through this
                // variable.
                opened = call.Opened;
                if (order != null && known != null)
                {
                    // The stored session gets the reply within the turn, the one in memory only
                    // when WhenKept calls back and HasChanged is true. A refusal is thrown before
                    // this point, so a repeated order that was refused is judged anew.
                    accounts.WithChange(() => accounts.Sessions.Remember(known, order, reply));
                    accounts.WhenKept(() =>
                    {
                        if (accounts.HasChanged) known.Remember(order, reply);
                    });
                }
                return reply;
            });
        }
        catch (Refusal refusal)
        {
            text = Refuse(refusal.Code, refusal.About);
        }
        catch (Exception odd) when (odd is KeyNotFoundException or FormatException or OverflowException or ArgumentException or IndexOutOfRangeException
            or JsonException or CryptographicException or InvalidOperationException)
        {
            // These exceptions are what malformed values in a request lead to, so the game gets a
            // refusal; other kinds go on to the caller and become an error status.
            log($"{path} asks for what cannot be: {odd}");
            text = Refuse(ErrorCode.Unclear);
        }
        // Packing comes after the catches, so refusals of a packed endpoint are packed as well.
        return (endpoint.Packed ? JsonSerializer.Serialize(new { zip = SmallText.Pack(text) }) : text, opened);
    }

    /// <summary>
    /// An alarm passes only an empty form, so its call has no session, line or log, and whatever it
    /// runs must do without them.
    /// </summary>
    Call CallOf(IFormCollection form, Session? session = null, string host = "", Line? line = null, BattleLog? log = null) =>
        new(form, session, sessions, accounts, world.Value, time, reports, development)
        {
            HasFirstDay = firstDay, Host = host, Dice = dice, Line = line, Log = log, Lines = lines, After = After
        };

    /// <summary>
    /// Runs something once, later, as a turn of its own with a fresh call.
    /// </summary>
    void After(TimeSpan wait, Action<Call> then)
    {
        ITimer alarm = null!;
        // The timer is created idle and set only afterwards, because its callback disposes of
        // alarm, which must be assigned by then even if the wait is zero.
        alarm = time.CreateTimer(_ =>
        {
            alarm.Dispose();
            turns.Take("an alarm", () => then(CallOf(FormCollection.Empty)));
        }, null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        // A moment already past, such as a wait of -3 seconds, rings at once, since a timer does
        // not accept negative times.
        alarm.Change(wait > TimeSpan.Zero ? wait : TimeSpan.Zero, Timeout.InfiniteTimeSpan);
    }

    /// <summary>
    /// The code is sent as text, and D is JSON inside a JSON string, so the game has to parse it a
    /// second time.
    /// </summary>
    static string Refuse(ErrorCode code, object? about = null) =>
        about == null
            ? JsonSerializer.Serialize(new { E = $"{(int)code}" })
            : JsonSerializer.Serialize(new { E = $"{(int)code}", D = JsonSerializer.Serialize(about) });

    /// <summary>
    /// From "a=1; session=ab12; b=2" this takes "ab12". Without the cookie the id is empty.
    /// </summary>
    static string IdIn(string cookies)
    {
        int at = cookies.IndexOf(Cookie, StringComparison.Ordinal);
        return at < 0 ? "" : cookies[(at + Cookie.Length)..].Split(';')[0];
    }
}
