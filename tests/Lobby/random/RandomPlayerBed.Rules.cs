using System.Globalization;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

// What must always hold.
public abstract partial class RandomPlayerBed
{
    /// <summary>Seconds after which the game must have applied what the server has stored.</summary>
    const double Settled = 8;

    /// <summary>Seconds for which a price must have been visible before the press that pays it.</summary>
    const double Readable = 0.3;

    /// <summary>Reasons that the game can't know before it asks the server.</summary>
    static readonly ErrorCode[] unforeseen =
        [ErrorCode.BadName, ErrorCode.NameTaken, ErrorCode.NobodyFound, ErrorCode.ClanNameTaken, ErrorCode.BadClanName, ErrorCode.JustLeft, ErrorCode.TooFast,
            ErrorCode.NoRoom];

    /// <summary>Presses and answered questions whose numbers are remembered: replies are late, and a series of battles pays for each one.</summary>
    const int RememberedPresses = 8, RememberedAnswers = 3;

    /// <summary>Requests that also pay gold, so that the player has to subtract it from the price.</summary>
    static readonly string[] paysBack = ["ResearchReward"];

    /// <summary>Broken rules that are still to be mended. They don't end a course.</summary>
    static readonly string[] knownFaults = ["MessageRecv is refused", "StageReward is refused", "game and server disagree about records"];

    readonly List<(double Time, HashSet<int> Numbers)> screens = [];
    readonly List<HashSet<int>> read = [], agreed = [];
    (string What, double Since)? difference;
    Account? compared;

    /// <summary>Thrown when a rule is broken.</summary>
    /// <param name="rule">The rule, and whose fault it is. Two courses with the same text have found the same fault.</param>
    protected sealed class BrokenRuleException(string rule, string details) : Exception($"{rule}: {details}")
    {
        public string Rule => rule;
    }

    void BeginRules()
    {
        screens.Clear();
        read.Clear();
        agreed.Clear();
        (difference, compared) = (null, null);
        SlowServer.Exchanges.Clear();
    }

    /// <summary>
    /// Remembers the numbers that the player could read before a press. At the second press of a double click these are only numbers that were there
    /// for some time.
    /// </summary>
    /// <param name="control">The control that the player wants to press; null for the second press of a double click.</param>
    void BeforeTouch(Control? control)
    {
        double since = control == null ? Loop.Clock.RealNow - Readable : Loop.Clock.RealNow;
        NoteNumbers();
        screens.RemoveRange(0, Math.Max(0, screens.FindLastIndex(screen => screen.Time <= since)));
        HashSet<int> numbers = screens[0].Time <= since ? [.. screens[0].Numbers] : [];
        foreach (var screen in screens) numbers.IntersectWith(screen.Numbers);
        Remember(read, numbers, RememberedPresses);
        if ($"{control}".Contains("/Answers/", StringComparison.Ordinal)) Remember(agreed, numbers, RememberedAnswers);

        static void Remember(List<HashSet<int>> all, HashSet<int> next, int most)
        {
            if (all.Count == most) all.RemoveAt(0);
            all.Add(next);
        }
    }

    void NoteNumbers() => screens.Add((Loop.Clock.RealNow, ReadNumbers()));

    HashSet<int> ReadNumbers()
    {
        HashSet<int> all = [];
        foreach (string text in ScreenReader.Texts())
            foreach (Match number in Number().Matches(text))
                if (int.TryParse(Separator().Replace(number.Value, ""), CultureInfo.InvariantCulture, out int value)) all.Add(value);
        return all;
    }

    void CheckRules()
    {
        if (Faults.Count > 0) Break($"fault in the game: {Faults[0].Text}", $"{Faults[0].Trace}");
        if (ServerLog.TryDequeue(out string? fault)) Break("fault on the server", fault);
        while (SlowServer.Exchanges.TryDequeue(out var exchange)) Check(exchange);
        CheckAccount();
    }

    void Check(SlowServer.Exchange exchange)
    {
        if (exchange.Reply.StartsWith('{') && (string?)JsonNode.Parse(exchange.Reply)!["E"] is { } code
            && !unforeseen.Contains((ErrorCode)int.Parse(code, CultureInfo.InvariantCulture)))
            Break($"{exchange.Name} is refused", $"{(ErrorCode)int.Parse(code, CultureInfo.InvariantCulture)} for {exchange.Fields}");
        var (before, after) = (exchange.Before, exchange.After);
        foreach (var (what, paid) in ((string, int)[])[("gold", before.Gold - after.Gold), ("buttons", before.Chip - after.Chip), ("yarn", before.Ball - after.Ball),
            ("golden yarn", before.BallSuper - after.BallSuper)])
            if (paid > 1 && !read.Concat(agreed).Any(numbers => IsPrice(paid, numbers, exchange.Name)))
                Break($"{exchange.Name} takes {what} without telling", $"{paid}");
    }

    static bool IsPrice(int paid, HashSet<int> numbers, string request) =>
        numbers.Contains(paid) || (paysBack.Contains(request) && numbers.Any(price => numbers.Contains(price - paid)));

    /// <summary>Compares the game's data with the account on the server, as soon as all replies have arrived.</summary>
    void CheckAccount()
    {
        if (!IsServerIdle) return;
        var account = SlowServer.ReadAccount();
        // The server begins a new day only with the first request, so the two sides differ until then.
        if (account.Today.Date < DateOnly.FromDateTime(Loop.Clock.Utc) || (ReferenceEquals(account, compared) && difference == null)) return;
        compared = account;
        if (AccountComparison.Differences(account).FirstOrDefault() is not { } what) difference = null;
        else if (difference?.What != what) difference = (what, Loop.Clock.RealNow);
        else if (Loop.Clock.RealNow - difference.Value.Since > Settled) Break($"game and server disagree about {what.Split(':')[0]}", what);
    }

    static void Break(string rule, string details)
    {
        if (!knownFaults.Contains(rule)) throw new BrokenRuleException(rule, details);
    }

    [GeneratedRegex(@"\d+([,.\s]\d{3})*")]
    private static partial Regex Number();

    [GeneratedRegex(@"\D")]
    private static partial Regex Separator();
}
