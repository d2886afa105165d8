using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>A request while it is answered: what it says, who sends it, and what there is to answer from.</summary>
sealed class RequestContext(IFormCollection form, Session? session, ActiveSessions sessions, AccountStore accounts, GameContent content, TimeProvider time,
    Action<string> reports,
    bool development)
{
    /// <summary>A parameter that is null or missing is refused here, and not found by the handler as a null reference.</summary>
    static readonly JsonSerializerOptions complete = new() { RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    Account? account;
    AccountChanges? accountChanges;

    /// <summary>In universal time.</summary>
    public DateTime Now { get; } = time.GetUtcNow().UtcDateTime;

    /// <summary>For the hour where the server stands.</summary>
    public TimeProvider Time => time;

    public GameContent Content => content;
    public ActiveSessions Sessions => sessions;

    /// <summary>Everybody's. What the answer changes in those it gets here is kept with the rest.</summary>
    public AccountStore Accounts => accounts;

    /// <summary>Whether this server is for those who build the game.</summary>
    public bool IsDevelopment => development;

    /// <summary>Whether newcomers are led through their first day; else they find five heroes at once.</summary>
    public bool HasTutorial { get; init; }

    /// <summary>As the game has called it, with its port.</summary>
    public string Host { get; init; } = "";

    /// <summary>For whatever chance decides. Turns come one after the other, so they may share them.</summary>
    public required Random Dice { get; init; }

    /// <summary>Everybody who can be told something without having asked.</summary>
    public required Lines Lines { get; init; }

    /// <summary>What the game tells of a battle. It was read before anybody had to wait for this request.</summary>
    public BattleLog? Log { get; init; }

    /// <summary>Set for a message: by what line it came.</summary>
    public ClientConnection? Connection { get; init; }

    /// <summary>Sets an alarm that is a turn of its own: <c>call.Schedule(TimeSpan.FromSeconds(8), later => later.Accounts.Get(id).Earn(gold: 500))</c></summary>
    public required Action<TimeSpan, Action<RequestContext>> Schedule { get; init; }

    public Session Session => session ?? throw new RequestRefusedException(ErrorCode.SessionLost);

    /// <summary>The session that this request has begun: its cookie goes back with the reply.</summary>
    public Session? Opened { get; private set; }

    /// <summary>Whose request it is. Changes are kept when the answer succeeds.</summary>
    public Account Account
    {
        get
        {
            if (account != null) return account;
            if (Connection == null) sessions.CheckPlays(Session);
            account = accounts.Get(Connection?.Account ?? Session.Account);
            accountChanges = new(this, account);
            account.BeginDay(Now, content);
            WaitLimits.Check(account, Now, content);
            if (account.Events.Runs(EVENT_KIND.MONITORING_ROBOT)) account.Events.MonitoringRobot.See(Now, account.LastLogin);
            return account;
        }
    }

    /// <summary>What conditions are judged by.</summary>
    public AccountRulesAdapter RulesAdapter => new(Account, content);

    /// <summary>Whoever has that name, invented or not.</summary>
    public Account? Find(string nickname) => accounts.ByNickname(nickname) ?? content.Bots.Find(nickname);

    /// <param name="longest">Whatever is kept is read again with each request.</param>
    public string Text(string field, int longest = 4000) =>
        form.TryGetValue(field, out var value) && value.ToString() is var text && text.Length <= longest ? text
        : throw new RequestRefusedException(ErrorCode.Unclear);

    public int Int(string field) => Parse(Text(field));

    public bool HasField(string field) => form.ContainsKey(field);

    public bool Flag(string field) => bool.TryParse(Text(field), out bool value) ? value : throw new RequestRefusedException(ErrorCode.Unclear);

    /// <summary>Whole numbers with commas between them.</summary>
    public int[] Ints(string field, int count) => Numbers(Text(field), count);

    public static int[] Numbers(string text, int count)
    {
        int[] numbers = [.. text.Split(',').Select(Parse)];
        return numbers.Length == count ? numbers : throw new RequestRefusedException(ErrorCode.Unclear);
    }

    /// <summary>What the field "bin" says under the session's key.</summary>
    public T Parameters<T>()
    {
        try
        {
            return JsonSerializer.Deserialize<T>(FieldCipher.Decipher(Text("bin"), Session.Key), complete) ?? throw new RequestRefusedException(ErrorCode.Unclear);
        }
        catch (Exception fault) when (fault is FormatException or JsonException or System.Security.Cryptography.CryptographicException)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
    }

    /// <summary>Texts by name as a field that only this session can read.</summary>
    public string Encipher(string name, string value) => FieldCipher.Encipher(Mapped(name, value), Session.Key);

    /// <summary>Compact: the key exchange has room for 53 bytes.</summary>
    public static string Mapped(string name, string value) => JsonSerializer.Serialize(new { map = new Dictionary<string, string> { [name] = value } });

    /// <summary>A reply that also says what the account has now. The game overwrites all four, so they always come together.</summary>
    public JsonObject WithTotals(object? reply = null)
    {
        var all = JsonSerializer.SerializeToNode(reply ?? new { })!.AsObject();
        AddTotals(all);
        return all;
    }

    public void AddTotals(JsonObject reply) =>
        (reply["t_gold"], reply["t_chip"], reply["t_ball"], reply["t_ball_super"]) = (Account.Gold, Account.Chip, Account.Ball, Account.BallSuper);

    /// <summary>A reply with all that has changed in the account since it was last told of.</summary>
    public JsonNode WithAccountChanges(object reply)
    {
        var all = JsonSerializer.SerializeToNode(reply)!;
        if (all is JsonObject said) accountChanges?.AddTo(said);
        return all;
    }

    public Session Open() => Opened = sessions.Open();

    /// <summary>Hands on a fault that happened in a game.</summary>
    public void Report(string fault) => reports(fault);

    /// <summary>Puts something on its shelf, or into a letter when there is no room.</summary>
    /// <returns>Whether it went by letter: what the replies call "_message".</returns>
    public bool Give(string kind, int id, RewardSource from, int count = 1)
    {
        var (shelf, rank) = kind switch
        {
            "mod" => (Account.Mods, content.ModRanks[id]),
            "item" => (Account.Items, content.Items[id].Rank),
            "spray" => (Account.Sprays, content.SprayRanks[id]),
            _ => throw new ArgumentException($"there is no shelf for {kind}", nameof(kind)),
        };
        if (shelf.Put(id, count)) return false;
        Account.Write(from, Now).Attach(kind, rank, id, count);
        return true;
    }

    static int Parse(string text) =>
        int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number) ? number
        : throw new RequestRefusedException(ErrorCode.Unclear);
}
