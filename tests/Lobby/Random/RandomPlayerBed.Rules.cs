using System.Globalization;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

// Rules that must hold after each step.
public abstract partial class RandomPlayerBed
{
    /// <summary>Seconds after which the game must have applied what the server has stored.</summary>
    const double Settled = 8;

    /// <summary>Longest time in seconds until the game has connected again after the line was broken.</summary>
    const double Reconnected = 30;

    /// <summary>Seconds for which a price must have been visible before the press that pays it.</summary>
    const double Readable = 0.3;

    /// <summary>Reasons that the game can't know before it asks the server.</summary>
    static readonly ErrorCode[] unforeseen =
        [ErrorCode.BadName, ErrorCode.NameTaken, ErrorCode.NobodyFound, ErrorCode.ClanNameTaken, ErrorCode.BadClanName,
            ErrorCode.JustLeft, ErrorCode.TooFast,
            ErrorCode.NoRoom, ErrorCode.WrittenToday, ErrorCode.NoAccount];

    /// <summary>Reasons that the game hears too late if another player has just done something.</summary>
    static readonly ErrorCode[] causedByFriends = [ErrorCode.NoClan, ErrorCode.NotYourOffice];

    /// <summary>
    /// Reasons that can come just after midnight, because the request was on its way when the day ended.
    /// </summary>
    static readonly ErrorCode[] causedByMidnight = [ErrorCode.Over, ErrorCode.Missing, ErrorCode.OfferChanged];

    /// <summary>Time after midnight in which requests of the last day may still arrive, also after an outage.</summary>
    static readonly TimeSpan midnight = TimeSpan.FromSeconds(90);

    /// <summary>
    /// Presses and answered questions whose numbers are remembered: replies are late, and a series of battles pays for
    /// each one.
    /// </summary>
    const int RememberedPresses = 8, RememberedAnswers = 3;

    /// <summary>Requests that also pay gold, so that the player has to subtract it from the price.</summary>
    static readonly string[] paysBack = ["ResearchReward"];

    /// <summary>Requests that begin a battle and use one of the day's tries.</summary>
    static readonly string[] battleStarts = ["StageStart", "LeagueStart", "DefenceStart", "SummonStart",
        "TombstoneStart"];

    /// <summary>Broken rules that were already reported. They don't end a course.</summary>
    protected HashSet<string> KnownFaults { get; } = [];

    readonly List<(double Time, HashSet<int> Numbers)> screens = [];
    readonly List<HashSet<int>> read = [], agreed = [];
    (string What, double Since)? difference, friendsDifference;
    Account? compared;

    /// <summary>
    /// When the device last slept. A request that was on its way then may arrive on a much later day.
    /// </summary>
    double sleptAt;

    /// <summary>When the game last waited for a reply, or its numbers last changed.</summary>
    double lastChange;

    /// <summary>
    /// Gold that the player has agreed to pay for battles and that wasn't taken yet; null if he wasn't asked.
    /// </summary>
    int? budget;

    /// <summary>Battles that the player has ordered and that the server hasn't begun yet.</summary>
    int ordered;

    /// <summary>Overclocks since the player has pressed the button.</summary>
    int overclocks;

    /// <summary>
    /// Tries that may still follow in a series of overclocks, because the player has ended it with Escape; null if he
    /// hasn't.
    /// </summary>
    int? lastOverclocks;

    /// <summary>
    /// ID of the hero of this series. A try for another one that the player has ordered before may still wait for the
    /// server.
    /// </summary>
    int lastOverclocked;

    /// <summary>Whether a course ends when it breaks a rule. Otherwise that is only printed.</summary>
    protected bool EndsAtBrokenRules { get; set; } = true;

    /// <summary>Thrown when a rule is broken.</summary>
    /// <param name="rule">The rule, and whose fault it is. Two courses with the same text have found the same
    /// fault.</param>
    protected sealed class BrokenRuleException(string rule, string details) : Exception($"{rule}: {details}")
    {
        public string Rule => rule;
    }

    bool HasDayJustEnded =>
        Loop.Clock.Utc.TimeOfDay < midnight || Loop.Clock.RealNow - sleptAt < midnight.TotalSeconds;

    void BeginRules()
    {
        touchedAt = sleptAt = double.MinValue;
        screens.Clear();
        read.Clear();
        agreed.Clear();
        difference = friendsDifference = null;
        compared = null;
        unread = null;
        budget = null;
        lastOverclocks = null;
        ordered = 0;
        SlowServer.Exchanges.Clear();
        Ui.ButtonTapped -= NotePress;
        Ui.ButtonTapped += NotePress;
        seen = ScreenReader.Controls().ToLookup(DescribeWithTexts, static control => control.At);
    }

    /// <summary>
    /// Remembers the numbers that the player could read before a press. At the second press of a double click these are
    /// only numbers that were there for some time.
    /// </summary>
    /// <param name="control">The control that the player wants to press; null for the second press of a double
    /// click.</param>
    void BeforeTouch(Control? control)
    {
        double since = control == null ? Loop.Clock.RealNow - Readable : Loop.Clock.RealNow;
        NoteNumbers();
        screens.RemoveRange(0, Math.Max(0, screens.FindLastIndex(screen => screen.Time <= since)));
        HashSet<int> numbers = screens[0].Time <= since ? [.. screens[0].Numbers] : [];
        foreach (var screen in screens) numbers.IntersectWith(screen.Numbers);
        Remember(read, numbers, RememberedPresses);
    }

    /// <summary>
    /// Notes what the player orders and agrees to with a press. The game calls this only for presses that it doesn't
    /// ignore.
    /// </summary>
    void NotePress(Widget pressed)
    {
        string path = Control.PathOf(pressed.Object);
        CountOrders(path);
        if (path.Contains("/Answers/", StringComparison.Ordinal)) Agree([.. read.LastOrDefault() ?? []]);
        // A battle that he has agreed to may still be requested.
        else if ((!BattleContext.IsOpen || path.StartsWith("ResultUI/Buttons/", StringComparison.Ordinal))
            && IsServerIdle && CountStarts() == 0)
        {
            budget = null;
        }
    }

    /// <summary>Notes how many battles the player wants to begin with a press. The screen shows their number.</summary>
    void CountOrders(string path)
    {
        // The player has been asked whether the game should go on sending, which can happen at any time.
        if (path.StartsWith("TopCanvas/PopupPanelMsg/", StringComparison.Ordinal)) return;
        // The player has confirmed to leave the battle, or has refused to start one.
        if (path.EndsWith(BattleContext.IsOpen && !IsResultShown ? "/Answers/Yes" : "/Answers/No",
            StringComparison.Ordinal))
        {
            CancelOrders();
        }
        // The player has agreed to start the number of battles that the question has named.
        else if (path.EndsWith("/Answers/Yes", StringComparison.Ordinal))
            ordered = Math.Max(ordered, GameMaster.Instance.GetRetryCount() + 1);
        if (path.EndsWith("BattlePanel/BattleButton", StringComparison.Ordinal))
            ordered = Math.Max(1, ScreenReader.Number("BattlePanel/BattleCountText"));
        // The lineup screen doesn't show the number.
        else if (path.EndsWith("/BattleStartButton", StringComparison.Ordinal)) ordered = int.MaxValue;
        else if (path is "ResultUI/Buttons/Exit" or "ResultUI/Buttons/Home") CancelOrders();
        else if (path.StartsWith("ResultUI/", StringComparison.Ordinal)
            && path.Contains("Buttons/", StringComparison.Ordinal))
        {
            ordered = Math.Max(ordered, ReadNumbers([ScreenReader.Text($"{path}/Label")]).FirstOrDefault(1));
        }
        if (path.EndsWith("UpgradePanel/Buttons/Apply", StringComparison.Ordinal))
            (overclocks, lastOverclocks) = (0, null);
    }

    /// <summary>
    /// The player wants no further battle. The server may have begun some that the rules haven't counted yet.
    /// </summary>
    void CancelOrders() => ordered = CountStarts();

    /// <summary>Returns how many battles the server has begun that the rules haven't checked yet.</summary>
    int CountStarts() => SlowServer.Exchanges.Count(static sent => battleStarts.Contains(sent.Name));

    /// <summary>
    /// Forgets older numbers only when all requests and messages of their presses are answered and checked.
    /// </summary>
    void Remember(List<HashSet<int>> all, HashSet<int> next, int most)
    {
        bool isDone = IsServerIdle && SlowServer.Exchanges.IsEmpty
            && (friends == null || !Nets.CONQUEST.GetDelayed().Any());
        if (all.Count >= most && isDone) all.RemoveRange(0, all.Count - most + 1);
        all.Add(next);
    }

    /// <summary>On the way to the main view, the player also answers questions with a price.</summary>
    protected override bool HandleInterruption()
    {
        if (Loop.Scenes.Get<PopupMessage>() is { Destroyed: false })
        {
            Agree(ReadNumbers(ScreenReader.Texts()));
            if (!BattleContext.IsOpen) ordered = Math.Max(ordered, GameMaster.Instance.GetRetryCount() + 1);
        }
        // A lesson may lead to a button that shows a price.
        else if (CanTouch) Remember(agreed, ReadNumbers(ScreenReader.Texts()), RememberedAnswers);
        return base.HandleInterruption();
    }

    /// <summary>
    /// Remembers the price in the question that is being answered. That of a series of battles is the price of all of
    /// them.
    /// </summary>
    void Agree(HashSet<int> numbers)
    {
        const int Gold = (int)PopupMessage.ResourceType.gold;
        var boxes = new List<PopupMessage>();
        Loop.Scenes.Root.CollectBelow(boxes);
        // Another box may be below the question, and the question may still be fading in when it is answered.
        if (boxes.FindLast(static box =>
            box.Resource.ElementAtOrDefault(Gold) is { ActiveInScene: true }) is { } question)
        {
            budget = ReadNumbers([question.ResourcePrice[Gold].DisplayedText]).First();
            numbers.Add(budget.Value);
        }
        Remember(agreed, numbers, RememberedAnswers);
    }

    void NoteNumbers() => screens.Add((Loop.Clock.RealNow, ReadNumbers(ScreenReader.Texts())));

    static HashSet<int> ReadNumbers(IEnumerable<string> texts)
    {
        HashSet<int> all = [];
        foreach (string text in texts)
            foreach (Match number in Number().Matches(text))
                if (int.TryParse(Separator().Replace(number.Value, ""), CultureInfo.InvariantCulture, out int value))
                    all.Add(value);
        return all;
    }

    void CheckRules()
    {
        if (Faults is [var first, ..])
        {
            Faults.Clear();
            Break($"fault in the game: {first.Text}", $"{first.Trace}");
        }
        if (ServerLog.TryDequeue(out string? fault)) Break("fault on the server", fault);
        if (unread is { } button)
        {
            unread = null;
            Break($"a second click presses {button}, which has just appeared", "");
        }
        while (SlowServer.Exchanges.TryDequeue(out var exchange)) Check(exchange);
        CheckAccount();
        if (friends != null) CheckFriends();
    }

    void Check(SlowServer.Exchange exchange)
    {
        lastChange = Loop.Clock.RealNow;
        if (!EndsAtBrokenRules) Note($"   sends {exchange.Name} {exchange.Fields}");
        if (exchange.Reply.StartsWith('{') && (string?)JsonNode.Parse(exchange.Reply)!["E"] is { } code
            // The game then signs in again, or tells that the week has ended.
            && exchange.Name is not ("SessionCheck" or "WeeklyRewardRecv"))
        {
            var reason = (ErrorCode)int.Parse(code, CultureInfo.InvariantCulture);
            if (!unforeseen.Contains(reason)
                // The copied equipment belongs to a note that was deleted meanwhile.
                && (exchange.Name, reason) != ("AnalyticsHeroReviewInfo", ErrorCode.NotThere)
                // The game was closed before it knew that the server had counted the battle.
                && !(reason == ErrorCode.BattleOver && exchange.After.Battle is { Log: not null, Reply: null })
                && !(HasDayJustEnded && causedByMidnight.Contains(reason))
                && !(friends != null && causedByFriends.Contains(reason)))
            {
                Break($"{exchange.Name} is refused", $"{reason} for {exchange.Fields}");
            }
        }
        // The tutorial begins its match by itself.
        if (battleStarts.Contains(exchange.Name) && exchange.Before.DueStep == 0 && --ordered < 0)
            Break($"{exchange.Name} begins a battle that the player hasn't ordered", "");
        if (exchange.Name == "HeroOverclock")
        {
            bool isOfSeries = exchange.Fields.StartsWith($"hero_id={lastOverclocked}&", StringComparison.Ordinal);
            if (isOfSeries && --lastOverclocks < 0) Break("a series of overclocks goes on after Escape", "");
            // The player agreed to pay for every try. After a success, the next one costs more.
            if (++overclocks > 1) return;
        }
        var (before, after) = (exchange.Before, exchange.After);
        foreach (var (what, paid) in ((string, int)[])
        [
            ("gold", before.Gold - after.Gold), ("buttons", before.Chip - after.Chip),
            ("yarn", before.Ball - after.Ball),
            ("golden yarn", before.BallSuper - after.BallSuper),
            ("points", before.Today.TreasurePoints - after.Today.TreasurePoints),
            ("points", after.Events.JoeTrade.Used - before.Events.JoeTrade.Used),
        ])
            if (paid > 1 && !IsWithinBudget(paid, exchange.Name) && !IsBelowShownPrice(paid, exchange.Fields)
                && !read.Concat(agreed).Any(numbers => IsPrice(paid, numbers, exchange.Name)))
            {
                Break($"{exchange.Name} takes {what} without telling", $"{paid}");
            }
    }

    /// <summary>
    /// Whether the player has agreed to pay this for battles, and takes it from what he has agreed to.
    /// </summary>
    bool IsWithinBudget(int paid, string request)
    {
        if (!request.EndsWith("Start", StringComparison.Ordinal) || budget is not { } left) return false;
        if (paid > left) Break($"{request} costs more than its question has said", $"{paid}, when {left} were left");
        budget = left - paid;
        return true;
    }

    /// <summary>Whether an event that began after the press has made it cheaper.</summary>
    static bool IsBelowShownPrice(int paid, string fields) =>
        Array.Find(fields.Split('&'), static one => one.StartsWith("c_gold=", StringComparison.Ordinal)) is { } shown
            && paid < int.Parse(shown.Split('=')[1], CultureInfo.InvariantCulture);

    static bool IsPrice(int paid, HashSet<int> numbers, string request) =>
        numbers.Contains(paid) || (paysBack.Contains(request) && numbers.Any(price => numbers.Contains(price - paid)));

    /// <summary>Compares the game's data with the account on the server, as soon as all replies have arrived.</summary>
    void CheckAccount()
    {
        if (IsCutOff) difference = null;
        // The game begins a new day when the player returns to the main view.
        if (!IsServerIdle || !UserData.Instance.ValidStandardTime() || IsCutOff) return;
        var account = SlowServer.ReadAccount();
        // The server begins it with the first request.
        if (account.Today.Date < DateOnly.FromDateTime(Loop.Clock.Utc)) return;
        if (ReferenceEquals(account, compared) && difference == null) return;
        compared = account;
        string? what = AccountComparison.Differences(account).FirstOrDefault()
            ?? CompareLetters(SlowServer.ReadLetterKinds());
        CheckDifference(ref difference, what, friends == null ? Settled : Reconnected);
    }

    /// <summary>Reports a difference between game and server that has lasted for too many seconds.</summary>
    void CheckDifference(ref (string What, double Since)? last, string? what, double longest)
    {
        if (what == null) last = null;
        else if (last?.What != what) last = (what, Loop.Clock.RealNow);
        else if (Loop.Clock.RealNow - last.Value.Since > longest)
            Break($"game and server disagree about {what.Split(':')[0]}", what);
    }

    /// <summary>
    /// Compares what the player sees of his clan and his party with what the server has stored. While his line is
    /// broken, or before he has signed in again, he can't know it.
    /// </summary>
    void CheckFriends()
    {
        if (IsCutOff || SlowServer.IsAway || !UserData.Instance.ValidStandardTime()) friendsDifference = null;
        else CheckDifference(ref friendsDifference, FindDifference(), Reconnected);

        string? FindDifference()
        {
            long id = SlowServer.ReadAccount().Id;
            string clan = SlowServer.ReadShared<Clan>("company").Find(one => one.Find(id) != null)?.Name ?? "",
                shownClan = ClanData.Instance.GetJoinedClanName();
            if (clan != shownClan) return $"the clan: {clan} on the server, {shownClan} in the game";
            var party = SlowServer.ReadShared<ConquestParty>("party").Find(one => one.Find(id) != null);
            int members = party?.Members.Count ?? 0, shown = ConquestPartyManager.Instance.UserList.Count;
            bool isOver = ConquestPartyManager.Instance.NowState == ConquestPartyManager.State.Game
                && ConquestGameManager.Instance.IsOver;
            if (members != shown && !isOver) return $"the party: {members} on the server, {shown} in the game";
            return ChattingPopupManager.GetUnsent(toClan: false).Concat(ChattingPopupManager.GetUnsent(toClan: true))
                .Any()
                ? "what was said: not everything has arrived"
                : null;
        }
    }

    /// <summary>
    /// Describes a wrong number of letters. Those of the clan can come at any time, and the game hears of them later.
    /// </summary>
    /// <param name="letters">The kind of each letter on the server.</param>
    static string? CompareLetters(List<RewardPlace> letters)
    {
        int here = UIDataManager.Instance.messageCount, there = letters.Count,
            sure = letters.Count(static kind => kind is not (RewardPlace.ClanMission or RewardPlace.ClanAttendance));
        return here >= sure && here <= there ? null : $"letters: {there} on the server, {here} in the game";
    }

    void Break(string rule, string details)
    {
        if (KnownFaults.Contains(rule)) return;
        if (EndsAtBrokenRules) throw new BrokenRuleException(rule, details);
        Note($"! {rule}: {details}");
    }

    [GeneratedRegex(@"\d+([,.\s]\d{3})*")]
    private static partial Regex Number();

    [GeneratedRegex(@"\D")]
    private static partial Regex Separator();
}
