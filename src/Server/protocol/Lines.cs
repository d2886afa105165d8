using System.Security.Cryptography;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Everybody who listens. It is only used in turns of <see cref="AccountStore.Together"/>, and what is told in one goes out once it is kept.</summary>
sealed class Lines(AccountStore accounts)
{
    readonly List<Line> open = [];

    /// <summary>Lets somebody in by a new way, which only he knows. His older lines end.</summary>
    public string Invite(Account account)
    {
        string key = RandomNumberGenerator.GetHexString(32, lowercase: true);
        account.LineKey = Checksum.Of(key);
        End(account.Id);
        return $"{account.Id}-{key}";
    }

    /// <summary>Nobody listens for that account any more.</summary>
    public void End(long account)
    {
        Line[] old = [.. open.Where(line => line.Account == account)];
        accounts.WhenKept(() => Array.ForEach(old, line => line.Socket.Close()));
    }

    /// <returns>Whose way in it is, or 0.</returns>
    public long Admit(string way) =>
        way.Split('-') is [var id, var key] && long.TryParse(id, out long account) && accounts.Find(account)?.LineKey == Checksum.Of(key) ? account : 0;

    /// <summary>All players who listen there, each once.</summary>
    public IEnumerable<long> Listeners(Circle circle) => In(circle).Select(line => line.Account).Distinct();

    public IEnumerable<Line> In(Circle circle) => open.Where(line => line.Circle == circle && !line.Socket.IsClosed);

    /// <summary>Says something to those of them who listen: <c>call.Lines.Tell(Circle.Party,
    /// "ConquestReady", new { nickname, ready }, room.Members)</c></summary>
    public void Tell(Circle circle, string message, object payload, params IEnumerable<long> to)
    {
        string text = Envelope(message, payload);
        var all = to.ToHashSet();
        foreach (var line in In(circle))
            if (all.Contains(line.Account)) accounts.WhenKept(() => line.Socket.Send(text));
    }

    /// <summary>The payload travels as text.</summary>
    public static string Envelope(string message, object payload) => Wire.Write(new { H = message, C = Wire.Write(payload) });

    public static string Refusal(string message, ErrorCode code) => Wire.Write(new { H = message, E = $"{(int)code}" });

    public void Add(Line line) => open.Add(line);

    /// <summary>Whoever comes back takes the place of himself.</summary>
    public void Seat(Line line, Circle circle)
    {
        line.Circle = circle;
        foreach (var other in open)
            if (other != line && Same(other, line)) other.Socket.Close();
    }

    /// <returns>Whether he has no other there.</returns>
    public bool Remove(Line line) => open.Remove(line) && line.Circle != null && !open.Exists(other => Same(other, line));

    static bool Same(Line one, Line other) => one.Circle == other.Circle && one.Account == other.Account;
}
