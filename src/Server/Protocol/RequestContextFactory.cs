using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>Creates the context for each request, message and scheduled action, and runs scheduled actions.</summary>
/// <param name="reports">Receives errors that games report.</param>
/// <param name="isDevelopment">Whether everybody can sign in by a name alone.</param>
/// <param name="hasTutorial">Whether new players begin with the tutorial.</param>
sealed class RequestContextFactory(AccountStore accounts, TransactionRunner runner, TimeProvider time, Random dice,
    NewAccounts newAccounts, LimitedLog log, LimitedLog reports, bool isDevelopment, bool hasTutorial)
{
    /// <summary>PERF: all servers of a process share the content, because reading it takes 15 to 35 ms.</summary>
    static readonly Lazy<GameContent> content = new(GameContent.Find);

    public ActiveSessions Sessions { get; } = new(accounts);

    public ClientConnections Connections { get; } = new(accounts);

    /// <param name="host">Host and port by which the game has reached this server.</param>
    /// <param name="client">Where the request comes from.</param>
    /// <param name="battle">The battle log that was sent with a request or message.</param>
    /// <param name="hasUnsentResult">See <see cref="RequestContext.HasUnsentResult"/>.</param>
    /// <param name="order">See <see cref="RequestContext.Order"/>.</param>
    /// <param name="unseenStarts">See <see cref="RequestContext.UnseenStarts"/>.</param>
    public RequestContext Create(IFormCollection form, Session? session = null, string host = "",
        ClientConnection? connection = null, BattleLog? battle = null, string client = "",
        bool hasUnsentResult = false, string order = "", string[]? unseenStarts = null) =>
        new(form, session, Sessions, accounts, content.Value, time, reports, isDevelopment)
        {
            HasTutorial = hasTutorial, Host = host, Dice = dice, Connection = connection, Log = battle,
            Connections = Connections, Schedule = Schedule,
            ServerLog = log, NewAccounts = newAccounts, ClientAddress = client, HasUnsentResult = hasUnsentResult,
            Order = order, UnseenStarts = unseenStarts ?? [],
        };

    /// <summary>Runs an action in a transaction of its own, after some time. Dispose the result to cancel it.</summary>
    ITimer Schedule(TimeSpan wait, Action<RequestContext> then)
    {
        ITimer alarm = null!;
        alarm = time.CreateTimer(_ =>
        {
            alarm.Dispose();
            runner.Run("an alarm", () => then(Create(FormCollection.Empty)));
        }, null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        alarm.Change(wait > TimeSpan.Zero ? wait : TimeSpan.Zero, Timeout.InfiniteTimeSpan);
        return alarm;
    }
}
