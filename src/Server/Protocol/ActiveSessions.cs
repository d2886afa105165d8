using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;

namespace Fablemarch.Server;

/// <summary>
/// Sessions of signed-in players, and the temporary passwords by which games sign in again. Sessions survive a restart
/// of the server.
/// </summary>
sealed class ActiveSessions
{
    readonly AccountStore accounts;

    /// <summary>
    /// Maximum number of sessions, and of passwords, in memory. Each takes about 350 bytes. A session also keeps its
    /// last replies. That to the login takes 12 to 20 KB.
    /// </summary>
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
    /// Creates a password with which a game on one machine can sign in again without asking the player. It is valid
    /// until the server ends or many newer ones were used.
    /// </summary>
    public string NewPassword(long account, string machine)
    {
        string password = RandomNumberGenerator.GetHexString(32, lowercase: true);
        passwords.Add(password, (account, machine));
        return password;
    }

    /// <summary>Signs a session in to an account. The session that used the account before is signed out.</summary>
    public void SignIn(Session session, string password, string machine)
    {
        if (!passwords.TryGet(password, out var about) || about.Machine != machine)
            throw new RequestRefusedException(ErrorCode.SessionLost);
        Enter(session, about.Account);
    }

    /// <summary>Removes all passwords of an account, and signs out all its sessions.</summary>
    public void Forget(long account)
    {
        foreach (var (password, about) in passwords.Entries.ToList())
            if (about.Account == account) passwords.Remove(password);
        foreach (var (_, session) in sessions.Entries)
        {
            if (session.Account != account) continue;
            session.Account = 0;
            session.ForgetReplies();
        }
        players.Remove(account);
        accounts.Sessions.Delete(account);
    }

    public void Enter(Session session, long account)
    {
        session.Account = account;
        // The earlier session gets no stored replies any more.
        if (players.TryGetValue(account, out var earlier) && earlier != session) earlier.ForgetReplies();
        players[account] = session;
        accounts.Sessions.Save(session);
    }

    /// <summary>Refuses the request of a session that can no longer play.</summary>
    /// <exception cref="RequestRefusedException">The player has not signed in, or has signed in on another device
    /// since.</exception>
    public void CheckPlays(Session session)
    {
        if (session.Account == 0) throw new RequestRefusedException(ErrorCode.SessionLost);
        if (!IsPlaying(session)) throw new RequestRefusedException(ErrorCode.OtherDevice);
    }

    /// <summary>Whether the last sign-in to an account was in this session.</summary>
    public bool IsPlaying(Session session) =>
        session.Account != 0 && players.GetValueOrDefault(session.Account) == session;

    /// <summary>
    /// Called when a session is removed from memory. A signed-in session is also stored in the database and can be
    /// loaded again.
    /// </summary>
    void Forget(Session session)
    {
        if (players.GetValueOrDefault(session.Account) == session) players.Remove(session.Account);
    }
}
