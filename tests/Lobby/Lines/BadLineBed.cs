using System.Globalization;
using System.Text.RegularExpressions;
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using Fablemarch.Server;
using NUnit.Framework.Internal;
using static Fablemarch.Lobby.Tests.StateComparison;
using State = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<string, string>>;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Plays the steps of a recorded evening over a line that disturbs single requests. The player presses what the game
/// shows. After each disturbed request, the stored accounts and the screen are compared with an undisturbed course.
/// </summary>
public abstract partial class BadLineBed : EveningBed
{
    /// <summary>Longest time in seconds for which the controls may be locked.</summary>
    const float LongestLock = 30;

    const float LongestWait = 100; // Seconds until the game must wait for the player again.

    /// <summary>Seconds without a request after which the game waits for the player.</summary>
    const float Calm = 1.5f;

    /// <summary>
    /// Seconds between two looks at the undisturbed screen. What changes by itself meanwhile isn't compared.
    /// </summary>
    const float BetweenLooks = 13;

    const string FirstPage = "first page";

    const int LongestComplaint = 300; // Letters of each part of a complaint.

    /// <summary>Parts of the paths of objects that change by themselves during a long wait.</summary>
    static readonly string[] restless = ["/Doze/", "/Shine", "/EventPopup/", "/BallDirectingGroup/", "Countdown"];

    /// <summary>Name of the request that is disturbed next. Null after that.</summary>
    volatile string? due;

    LineFault fault;
    float locked, longestLock;

    /// <summary>
    /// Plays the steps of a request, of which the last one sends it, disturbs it, and returns what the player has and
    /// sees afterwards.
    /// </summary>
    /// <param name="usual">
    /// Result of this method without a fault, or null to record it. The player closes message boxes that it lacks.
    /// </param>
    private protected async Task<Moment> Play(SentRequest request, LineFault fault, Moment? usual = null)
    {
        await Begin(request.IsFirstDay);
        foreach (string step in request.Steps[..^1]) Act(step);
        longestLock = 0;
        (this.fault, due) = (fault, request.Name);
        var messages = new HashSet<string>();
        try
        {
            using var unrecorded = new TestExecutionContext.IsolatedContext();
            Act(request.Steps[^1]);
        }
        catch (Exception why) when (usual != null && (why is InvalidOperationException or AssertionException))
        {
            if (!IsStartScreen) messages.Add($"stuck: {why.Message.ReplaceLineEndings(" ")}");
        }
        WaitUntilCalm(messages, usual?.Messages);
        Assert.That(due, Is.Null, "the request was sent");
        if (longestLock > LongestLock)
            messages.Add(string.Create(CultureInfo.InvariantCulture, $"locked for {longestLock:0} s"));
        var first = ReadMoment(messages);
        Seconds(BetweenLooks);
        var then = ReadMoment(messages);
        return then with
        {
            Steady = [.. first.Steady.Intersect(then.Steady)],
            Seen = [.. first.Seen.Union(then.Seen)],
        };
    }

    /// <summary>
    /// Signs in as a new player, and again after the game was closed. Disturbs one of the requests for it, and returns
    /// the messages that the player gets, and what is stored afterwards.
    /// </summary>
    private protected async Task<(string Messages, Dictionary<string, object> Stored)> SignIn(string request,
        LineFault fault)
    {
        await CloseProxy();
        Start();
        Look();
        await StartServer(Accounts, firstDay: true, dice: new(1));
        ContentManager.SET_GAME_SERVER_URL(Address);
        Proxy!.Line = new(ChooseFault);
        (this.fault, due) = (fault, request);
        var messages = new HashSet<string>();
        EnterFromTitle("eng");
        WaitForGuide();
        StartAgain();
        Look();
        ContentManager.SET_GAME_SERVER_URL(Address);
        Gallery.Open("gamestart");
        Until(() => Ui.Reaches("SelectServerUI"), "the title screen waits for a touch");
        Ui.Click("SelectServerUI");
        WaitForGuide();
        Assert.That(due, Is.Null, "the request was sent");
        return (string.Join("; ", messages), ReadStored());

        void WaitForGuide() => Until(() =>
        {
            if (MessageText is { } text && text != Lang.MSG("NetworkSlow")) messages.Add(text);
            return CanTouch;
        }, "the guide speaks");
    }

    /// <summary>Describes what a fault has changed for the player.</summary>
    private protected static IEnumerable<string> Compare(Moment usual, Moment now)
    {
        foreach (string message in now.Messages.Except(usual.Messages)) yield return Shorten(message);
        string stored = StoredValues.DescribeChanges(usual.Stored, now.Stored, "Ada", Loop.Current.Clock.Utc);
        if (stored != "") yield return Shorten($"account: {stored}");
        if (now.Messages.Contains(FirstPage)) yield break;
        var (gone, come) = (usual.Steady.Except(now.Seen).ToList(), now.Steady.Except(usual.Seen).ToList());
        if (gone.Count > 0) yield return Shorten($"not on the screen: {string.Join("; ", gone)}");
        if (come.Count > 0) yield return Shorten($"only now on the screen: {string.Join("; ", come)}");
        string data = string.Join("; ", Differences(usual.Player, now.Player));
        if (data != "") yield return Shorten($"in the game: {data}");
    }

    /// <summary>
    /// All requests of the recorded evenings, each where it is sent after the fewest steps, and the unrecorded ones.
    /// </summary>
    private protected static IEnumerable<SentRequest> FindRequests() =>
        (from file in Directory.GetFiles(Recording.Find("../Evenings"), "*.txt")
         let evening = Path.GetFileNameWithoutExtension(file)
         where evening != "slow" // There, the replies are late anyway.
         from sent in ReadRequests(evening)
         group sent by sent.Name into same
         select same.MinBy(static one => one.Steps.Length)).Concat(unrecorded);

    static IEnumerable<SentRequest> ReadRequests(string evening)
    {
        const string Sends = "    sends ";
        var recording = new Recording($"../Evenings/{evening}.txt");
        string[] steps = [.. recording.Steps
            .Select(step => step.StartsWith("see ", StringComparison.Ordinal) ? step[4..] : step)];
        return from effect in recording.Effects.Index()
            from line in effect.Item
            where line.StartsWith(Sends, StringComparison.Ordinal)
            select new SentRequest(line[Sends.Length..].Split(' ')[0], steps[..(effect.Index + 1)],
                evening == "firstday");
    }

    async Task Begin(bool isFirstDay)
    {
        await CloseProxy();
        if (isFirstDay)
        {
            Start();
            Look();
            await BeginFirstDay();
        }
        else await BeginEvening();
        Proxy!.Line = new(ChooseFault);
    }

    LineFault ChooseFault(string path, string number)
    {
        if (due == null || !path.EndsWith($"/{due}", StringComparison.Ordinal)) return LineFault.None;
        due = null;
        return fault;
    }

    /// <summary>
    /// Waits until no request is open. Presses the messages that the usual course doesn't show, as the player does.
    /// </summary>
    /// <param name="messages">Gets all messages that are shown.</param>
    void WaitUntilCalm(HashSet<string> messages, HashSet<string>? usual)
    {
        const float Interval = 0.3f;
        float calm = 0;
        for (float passed = 0; calm < Calm && passed < LongestWait; passed += Interval)
        {
            calm = Loop.Scenes.Get<HttpAgent>() == null ? calm + Interval : 0;
            if (IsStartScreen)
            {
                messages.Add(FirstPage);
                return;
            }
            if (MessageText is { } text && text != Lang.MSG("NetworkSlow"))
            {
                messages.Add($"\"{text}\"");
                if (usual?.Contains($"\"{text}\"") == false)
                {
                    HandleInterruption();
                    calm = 0;
                }
            }
            Seconds(Interval);
        }
        if (calm < Calm) messages.Add("the game never waits for the player");
    }

    bool IsStartScreen => Loop.Scenes.Current.Name == "StartFlow";

    /// <summary>Reads what the player has and sees now.</summary>
    Moment ReadMoment(HashSet<string> messages)
    {
        HashSet<string> screen = [.. ScreenReader.Describe().Where(static line => !IsRestless(line))
            .Select(static line => PlaceOfReward().Replace(line, ""))];
        // In battles, the clock runs.
        var player = ReadPlayer().ToDictionary(static part => part.Key, static part =>
            part.Value.ToDictionary(static value => value.Key, static value => TimeOfEvent().Replace(value.Value, "")));
        return new(ReadStored(), screen, screen, player, messages);
    }

    Dictionary<string, object> ReadStored()
    {
        using var file = BackedUpDatabaseFile.Connect(Accounts);
        var stored = StoredValues.Read(file, Loop.Clock.Utc, hasEvents: true);
        stored.Remove("Ada.Begun"); // On a busy machine, the account begins a moment later.
        return stored;
    }

    static string Shorten(string text) => text.Length > LongestComplaint ? $"{text[..LongestComplaint]}…" : text;

    /// <summary>Whether a part of the screen changes by itself.</summary>
    static bool IsRestless(string line) => MayDiffer($"/{line}") || Array.Exists(restless, line.Contains);

    protected override void Frame()
    {
        base.Frame();
        locked = Ui.Blocks?.Invoke(Loop.Scenes.Current) == true ? locked + FrameTime : 0;
        longestLock = MathF.Max(longestLock, locked);
    }

    /// <summary>Place of a reward among three, which are shown in a random order.</summary>
    [GeneratedRegex("(?<=/RewardItem3)/[ABC]")]
    private static partial Regex PlaceOfReward();

    [GeneratedRegex(@"\d{4}-\d\d-\d\dT[\d:]+")]
    private static partial Regex TimeOfEvent();

    /// <summary>What the player has and sees after a step.</summary>
    /// <param name="Steady">What is on the screen all the time.</param>
    /// <param name="Seen">Everything that was on the screen.</param>
    /// <param name="Messages">All messages that were shown since the step.</param>
    private protected sealed record Moment(Dictionary<string, object> Stored, HashSet<string> Steady,
        HashSet<string> Seen, State Player, HashSet<string> Messages);

    /// <param name="Name">Last part of its address.</param>
    /// <param name="Steps">Steps from the beginning of an evening. The last one sends the request.</param>
    /// <param name="IsFirstDay">Whether the steps belong to the first day of a new player.</param>
    private protected readonly record struct SentRequest(string Name, string[] Steps, bool IsFirstDay = false)
    {
        public SentRequest(string name, string steps, bool IsFirstDay = false)
            : this(name, steps.Split("; "), IsFirstDay) { }
    }
}
