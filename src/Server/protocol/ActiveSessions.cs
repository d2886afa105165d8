using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;

namespace Fablemarch.Server;

/// <summary>Who is here. Whoever has signed in is still known after the server was away.</summary>
sealed class ActiveSessions
{
    readonly AccountStore accounts;

    /// <summary>Each takes about 350 bytes.</summary>
    internal const int Capacity = 10_000;

    readonly RecentCache<Session> sessions;
    readonly Dictionary<long, Session> players = [];
    readonly RecentCache<(long Account, string Machine)> passwords = new(Capacity);

    public ActiveSessions(AccountStore accounts)
    {
        this.accounts = accounts;
        sessions = new(Capacity, Forget);
    }

    public Session Open()
    {
        var session = new Session();
        sessions.Add(session.Id, session);
        return session;
    }

    public bool Find(string id, [NotNullWhen(true)] out Session? session)
    {
        if (sessions.TryGet(id, out session)) return true;
        session = accounts.Sessions.Find(id, out bool isLast);
        if (session == null) return false;
        sessions.Add(id, session);
        if (isLast) players[session.Account] = session;
        return true;
    }

    /// <summary>
    /// Returns a new password that opens an account on one machine. The game uses it again when it starts afresh. It expires when the server
    /// ends, or once many newer ones were used.
    /// </summary>
    public string NewPassword(long account, string machine)
    {
        string password = RandomNumberGenerator.GetHexString(32, lowercase: true);
        passwords.Add(password, (account, machine));
        return password;
    }

    /// <summary>Lets the player in, and whoever played that account before out.</summary>
    public void SignIn(Session session, string password, string machine)
    {
        if (!passwords.TryGet(password, out var about) || about.Machine != machine) throw new RequestRefusedException(ErrorCode.SessionLost);
        Enter(session, about.Account);
    }

    /// <summary>Ends whatever opens an account, and every session that plays it.</summary>
    public void Forget(long account)
    {
        foreach (var (password, about) in passwords.Entries.ToList())
            if (about.Account == account) passwords.Remove(password);
        foreach (var (_, session) in sessions.Entries)
            if (session.Account == account) session.Account = 0;
        players.Remove(account);
        accounts.Sessions.Forget(account);
    }

    public void Enter(Session session, long account)
    {
        session.Account = account;
        if (players.TryGetValue(account, out var earlier) && earlier != session) earlier.ForgetReplies(); // It is told nothing any more.
        players[account] = session;
        accounts.Sessions.Keep(session);
    }

    /// <exception cref="RequestRefusedException">The player has not signed in, or goes on elsewhere.</exception>
    public void CheckPlays(Session session)
    {
        if (session.Account == 0) throw new RequestRefusedException(ErrorCode.SessionLost);
        if (players.GetValueOrDefault(session.Account) != session) throw new RequestRefusedException(ErrorCode.OtherDevice);
    }

    /// <summary>A session that has signed in is found again among the stored ones.</summary>
    void Forget(Session session)
    {
        if (players.GetValueOrDefault(session.Account) == session) players.Remove(session.Account);
    }
}
