using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>
/// Everything that a handler needs for one request or message: its fields, the sender's account, the content tables and
/// the server's services.
/// </summary>
sealed class RequestContext(IFormCollection form, Session? session, ActiveSessions sessions, AccountStore accounts,
    GameContent content, TimeProvider time, LimitedLog reports,
    bool development)
{
    /// <summary>
    /// JSON settings that refuse missing or null parameters, which would otherwise cause a null reference in a handler.
    /// </summary>
    static readonly JsonSerializerOptions complete =
        new() { RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    Account? account;
    AccountChanges? accountChanges;

    /// <summary>Current time in UTC.</summary>
    public DateTime Now { get; } = time.GetUtcNow().UtcDateTime;

    /// <summary>The server's clock, also for its local time.</summary>
    public TimeProvider Time => time;

    public GameContent Content => content;
    public ActiveSessions Sessions => sessions;

    /// <summary>All accounts. Changes to accounts that a handler reads here are saved with the request.</summary>
    public AccountStore Accounts => accounts;

    /// <summary>Whether this server is for developers, who sign in by a name alone.</summary>
    public bool IsDevelopment => development;

    /// <summary>Whether new players begin with the tutorial. Otherwise they have five heroes at once.</summary>
    public bool HasTutorial { get; init; }

    /// <summary>Host and port by which the game has reached this server.</summary>
    public string Host { get; init; } = "";

    /// <summary>Where the request comes from, see <see cref="ClientAddresses.Of"/>.</summary>
    public string ClientAddress { get; init; } = "";

    /// <summary>
    /// Whether the player's last battle must not be counted as left, because the game has its log and sends it later.
    /// </summary>
    public bool HasUnsentResult { get; init; }

    /// <summary>Number that the game has given the request; empty for none.</summary>
    public string Order { get; init; } = "";

    /// <summary>
    /// At a login, requests that should have started a battle and got no reply, see <see cref="BattleStartId"/>. The
    /// player hasn't seen these battles.
    /// </summary>
    public string[] UnseenStarts { get; init; } = [];

    /// <summary>Random numbers. Requests are handled one after the other, so they can share one generator.</summary>
    public required Random Dice { get; init; }

    public required LimitedLog ServerLog { get; init; }

    public required NewAccounts NewAccounts { get; init; }

    /// <summary>The open connections, to send messages to other players.</summary>
    public required ClientConnections Connections { get; init; }

    /// <summary>
    /// The battle log that was sent with the request. It is parsed before the transaction begins, so that other
    /// requests don't wait for it.
    /// </summary>
    public BattleLog? Log { get; init; }

    /// <summary>The connection by which a message came; null for a request.</summary>
    public ClientConnection? Connection { get; init; }

    /// <summary>
    /// Schedules an action as a transaction of its own. Dispose the result to cancel it.
    /// <code>
    /// context.Schedule(TimeSpan.FromSeconds(8), later => later.Accounts.Get(id).Earn(gold: 500));
    /// </code>
    /// </summary>
    public required Func<TimeSpan, Action<RequestContext>, IDisposable> Schedule { get; init; }

    public Session Session => session ?? throw new RequestRefusedException(ErrorCode.SessionLost);

    /// <summary>The session that this request has created. Its cookie is sent with the reply.</summary>
    public Session? Opened { get; private set; }

    /// <summary>The sender's account. Changes are saved if the handler succeeds.</summary>
    public Account Account
    {
        get
        {
            if (account != null) return account;
            if (Connection == null) sessions.CheckPlays(Session);
            account = accounts.Get(Connection?.Account ?? Session.Account);
            accountChanges = new(this, account);
            var lastDay = account.Today.Date;
            account.BeginDay(Now, content);
            accounts.StoreLetters(account); // This request may list them.
            // Old mail is deleted only when a single day has passed. After a longer jump the clock may be wrong.
            if (account.Today.Date == lastDay.AddDays(1)) accounts.DeleteOldLetters(account);
            WaitLimits.Check(account, Now, content);
            if (account.Events.Runs(EVENT_KIND.MONITORING_ROBOT))
                account.Events.MonitoringRobot.CountTime(Now, account.LastLogin);
            return account;
        }
    }

    /// <summary>The account in the form in which the rules shared with the game read it.</summary>
    public AccountRulesAdapter RulesAdapter => new(Account, content);

    /// <summary>Number of letters in the player's mail, with those that this request has written.</summary>
    public int LetterCount => accounts.Letters.Count(Account.Id) + Account.NewLetters.Count;

    /// <summary>Finds a player or bot by nickname; null if there is none.</summary>
    public Account? Find(string nickname) => accounts.ByNickname(nickname) ?? content.Bots.Find(nickname);

    /// <summary>Returns a field of the request.</summary>
    /// <param name="longest">The longest text that is accepted. Whatever is stored is read again with each
    /// request.</param>
    public string Text(string field, int longest = 4000) =>
        form.TryGetValue(field, out var value) && value.ToString() is var text && text.Length <= longest ? text
        : throw new RequestRefusedException(ErrorCode.Unclear);

    public int Int(string field) => Parse(Text(field));

    public bool HasField(string field) => form.ContainsKey(field);

    public bool Flag(string field) =>
        bool.TryParse(Text(field), out bool value) ? value : throw new RequestRefusedException(ErrorCode.Unclear);

    /// <summary>
    /// Reads a field with a given number of integers, separated by commas. Refuses the request if it has another form.
    /// </summary>
    public int[] Ints(string field, int count) => Numbers(Text(field), count);

    public static int[] Numbers(string text, int count)
    {
        int[] numbers = [.. text.Split(',').Select(Parse)];
        return numbers.Length == count ? numbers : throw new RequestRefusedException(ErrorCode.Unclear);
    }

    /// <summary>Decrypts the field "bin" and deserializes its JSON as a record of parameters.</summary>
    public T Parameters<T>()
    {
        try
        {
            return JsonSerializer.Deserialize<T>(FieldCipher.Decipher(Text("bin"), Session.Key), complete)
                ?? throw new RequestRefusedException(ErrorCode.Unclear);
        }
        catch (Exception fault) when (fault is FormatException or JsonException
            or System.Security.Cryptography.CryptographicException)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
    }

    /// <summary>Encrypts a named value for this session.</summary>
    public string Encipher(string name, string value) => FieldCipher.Encipher(WriteMap(name, value), Session.Key);

    /// <summary>
    /// Writes a name and a value as compact JSON, for the key exchange, whose encryption has room for only 53 bytes.
    /// </summary>
    public static string WriteMap(string name, string value) =>
        JsonSerializer.Serialize(new { map = new Dictionary<string, string> { [name] = value } });

    /// <summary>
    /// Adds the account's totals of gold, chips, Balls and BallSupers to a reply. They always come together, because
    /// the game replaces all four.
    /// </summary>
    public JsonObject WithTotals(object? reply = null)
    {
        var all = JsonSerializer.SerializeToNode(reply ?? new { })!.AsObject();
        AddTotals(all);
        return all;
    }

    public void AddTotals(JsonObject reply)
    {
        reply["t_gold"] = Account.Gold;
        reply["t_chip"] = Account.Chip;
        reply["t_ball"] = Account.Ball;
        reply["t_ball_super"] = Account.BallSuper;
    }

    /// <summary>
    /// Adds to a reply all account values that have changed since the last call, or since the account was read.
    /// </summary>
    public JsonNode WithAccountChanges(object reply)
    {
        var all = JsonSerializer.SerializeToNode(reply)!;
        if (all is JsonObject members) accountChanges?.AddTo(members);
        return all;
    }

    /// <summary>
    /// Lets the reply contain all values of the account that the game caches, because it may not know changes from
    /// before this request.
    /// </summary>
    /// <param name="withTotals">Whether it contains the player's resources, too. A reply over another connection may
    /// already have told newer ones.</param>
    public void TellAll(bool withTotals) => accountChanges?.TellAll(withTotals);

    /// <summary>
    /// Counts a change of which others are notified, see <see cref="ClientConnections.TryCountChange"/>.
    /// </summary>
    /// <exception cref="RequestRefusedException">The player has made too many.</exception>
    public void CountChange()
    {
        if (!Connections.TryCountChange(Account.Id, Now)) throw new RequestRefusedException(ErrorCode.TooFast);
    }

    public Session Open() => Opened = sessions.Open();

    /// <summary>Deletes an account, and signs its player out.</summary>
    public void DeleteAccount(long id)
    {
        accounts.Delete(id);
        Clans.RemoveDeleted(this, id);
        Connections.CloseAll(id);
        sessions.Forget(id);
    }

    /// <summary>
    /// Writes to the server's log what the player reports. The entry begins with the nickname: "Aladdin reports an
    /// error: …".
    /// </summary>
    public void Report(string report) => reports.Write(Account.Nickname, report);

    /// <summary>Adds a mod, item or spray to the account, or sends it by mail if there is no room.</summary>
    /// <returns>Whether it was sent by mail. Replies call that "_message".</returns>
    public bool Give(string kind, int id, RewardSource from, int count = 1)
    {
        var (stock, rank) = kind switch
        {
            "mod" => (Account.Mods, content.ModRanks[id]),
            "item" => (Account.Items, content.Items[id].Rank),
            "spray" => (Account.Sprays, content.SprayRanks[id]),
            _ => throw new ArgumentException($"there is no stock for {kind}", nameof(kind)),
        };
        if (stock.Put(id, count)) return false;
        Account.AddLetter(from, Now).Attach(kind, rank, id, count);
        return true;
    }

    static int Parse(string text) =>
        int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number) ? number
        : throw new RequestRefusedException(ErrorCode.Unclear);
}
