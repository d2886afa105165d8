using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

// Rules that must hold for screens of the lobby after each step.
public abstract partial class RandomPlayerBed
{
    /// <summary>Seconds after which an effect must be visible.</summary>
    const float Noticeable = 2;

    /// <summary>
    /// Parts of the paths of controls that may have no effect: they choose one of several things, of which the chosen
    /// one looks so, sort a table, count to the end of a range, ask for numbers that may be the same, empty a place or
    /// fill one when all are full, send an empty text, or belong to a message that is leaving by itself.
    /// </summary>
    static readonly string[] choices =
    [
        "Tab", "/Cell/", "/Notice", "HeroFace", "HeroPRT", "/Quality/", "/Languages/", "ButtonFeature", "ButtonLineup",
        "ButtonDefault", "/Bill",
        "Basket", "ModSlot", "/Actions/", "/Sorts/", "/Sort/", "/Signs/", "/Buttons/Skill", "/SkillPanel/", "/Ribbons/",
        "InfoButtons/", "/Row",
        "WorldStages/", "Minus", "Plus", "Up", "Down", "Prev", "Next", "/Corners/", "Slider", "ChattingPopupPanel/",
        "/Own/Reward",
        "/Dye", "FriendlyView/Left/", "Choice/Level", "UserDatas/", "FormationSlotList/", "MyGrade",
        "MemberView/Left/View/",
        "Sheet/Good/", "Sheet/Bad/", "/Content/Note", "/Content/Letter", "/Kinds/",
        "HistoryAllPanel/", "/SelectedMixItem", "/Source/Add",
        "/ChainAttackSet", "/ScanComment", "/Headers/", "/Category", "HeroImage", "/Carried/",
        "/RecommendPanel/", "/Cloth/", "PopupAlarm/", "RefreshCount", "/HeroesPanel/",
    ];

    /// <summary>Seconds within which the top bar counts up to a new number.</summary>
    const double CountingTime = 3;

    /// <summary>
    /// Numbers that stand in several places: the ends of the paths of their labels, and the number in the game's data.
    /// </summary>
    static readonly (string[] Labels, Func<int> Value)[] sharedNumbers =
    [
        (["Right/Gold/Label"], static () => UserData.Instance.Gold),
        (["Right/Chips/Label"], static () => UserData.Instance.Chip),
        (["Right/Balls/Label", "NormalBall/Count/Label"], static () => UserData.Instance.Ball),
        (["Right/Supers/Label", "SuperBall/Count/Label"], static () => UserData.Instance.BallSuper),
        (["League/Points/Label", "MyRank/Points"], static () => UserRecord.Instance.LeagueWP),
        (["Entrances/Defence/State", "Record/DefenceText"], static () => UserRecord.Instance.TotalDefenceRound),
    ];

    /// <summary>Seconds that the screen takes to show a reply that arrived with the end of a step.</summary>
    const float ReplySeconds = 0.3f;

    /// <summary>Views in which the player chooses nothing that another visit would forget.</summary>
    static readonly View[] hubs = [View.main, View.WarIsland, View.league, View.mission, View.relayStation];

    /// <summary>Seconds by which a countdown may be late.</summary>
    const double LateSeconds = 3;

    /// <summary>Picture of the badge for something new.</summary>
    const string Badge = "icons/mark/new";

    /// <summary>
    /// Numbers that the player has set himself and that begin anew with each visit, and what changes by itself.
    /// </summary>
    static readonly string[] changing = ["Till/AutoText", "Guest/TodayHeroPrice", "EventBannerParent/"];

    List<string> screenBefore = [];
    int[] numbersBefore = [];

    /// <summary>
    /// The popups that were open before a step, each with whether the player could press something in it.
    /// </summary>
    List<(Popup Popup, bool IsOnTop)> popupsBefore = [];
    bool wasBusy, hasActed;

    /// <summary>Whether the last step was Escape, and whether the game took that step back only later.</summary>
    bool wasEscape, wasEscapeLate;

    /// <summary>
    /// Whether the game ignores touches, signs in, or waits for the server and shows that. The first day's tutorial
    /// ignores most touches, and an explanation ignores them until its text is shown and a moment after.
    /// </summary>
    bool IsBusy => IgnoreClicks.isOn || IsLearning || Tutorial.isPlay || !IsServerIdle || PopupReward.IsOn()
        || Tutorial.tutorialCanvas is { Destroyed: false, Object.Active: true, IsReady: false }
        || IsStartScreenOpen || !GameMaster.Instance.isLoadingComplete
        || (UIViewManager.IsOpen && UIViewManager.Instance.IsChangingView());

    void BeforeStep()
    {
        screenBefore = BattleContext.IsOpen ? [] : ScreenReader.Describe();
        wasEscapeLate = wasEscape && wasBusy;
        wasBusy = IsBusy;
        hasActed = false;
        var controls = ScreenReader.Controls();
        popupsBefore = [.. OpenPopups()
            .Select(popup => (popup, controls.Exists(control => control.Object.IsBelow(popup.Object))))];
    }

    /// <summary>Returns the popups that are open, without those that are disappearing.</summary>
    List<Popup> OpenPopups()
    {
        var popups = new List<Popup>();
        Loop.Scenes.Root.CollectBelow(popups);
        return popups.FindAll(static popup => !popup.IsLeaving);
    }

    /// <summary>Escape must close the popup that the player sees, not one that another popup covers.</summary>
    void CheckEscape(PlayerStep step)
    {
        wasEscape = step.Act == PlayerAct.Escape;
        if (step.Act != PlayerAct.Escape || step.Pause < Noticeable || wasBusy || !hasActed) return;
        var open = OpenPopups();
        var closed = popupsBefore.FindAll(before => !open.Contains(before.Popup));
        if (closed is [{ IsOnTop: false, Popup: var hidden }]
            && popupsBefore.Find(before => before.IsOnTop && open.Contains(before.Popup)).Popup.OrNull() is { } seen)
        {
            Break($"Escape closes {hidden.Object} behind {seen.Object}", "");
        }
    }

    /// <summary>
    /// A tap on a control that looks usable must change something visible, or show a reason. Escape must always change
    /// something.
    /// </summary>
    void CheckEffect(PlayerStep step)
    {
        if (step.Act is not (PlayerAct.Tap or PlayerAct.Escape) || step.Pause < Noticeable) return;
        if (step.Act == PlayerAct.Escape && wasEscapeLate) return; // The game takes both for a double press.
        if (!hasActed || wasBusy || IsBusy || IsCutOff || BattleContext.IsOpen || screenBefore.Count == 0) return;
        if (Array.Exists(choices, step.On.Contains) || IsShownAlready(step.On)
            || !ScreenReader.Describe().SequenceEqual(screenBefore))
        {
            return;
        }
        Seconds(ReplySeconds);
        if (!ScreenReader.Describe().SequenceEqual(screenBefore)) return;
        Break($"nothing happens at {(step.Act == PlayerAct.Tap ? step.On.Split('[')[0] : "Escape")}", "");
    }

    /// <summary>Whether a button opens the window that is open already, or says a phrase again.</summary>
    bool IsShownAlready(string button)
    {
        bool IsShown(string window) =>
            screenBefore.Exists(line => line.StartsWith(window, StringComparison.Ordinal));
        if (button.EndsWith("Right/Chat", StringComparison.Ordinal)) return IsShown("ChattingPopupPanel/");
        if (screenBefore.Find(line => line.StartsWith($"{button}/Label: ", StringComparison.Ordinal)) is { } label
            && screenBefore.Exists(line => line.Contains("/MacroText", StringComparison.Ordinal)
                && line.EndsWith(label[$"{button}/Label".Length..], StringComparison.Ordinal)))
        {
            return true;
        }
        return button.StartsWith("View/Members/", StringComparison.Ordinal)
            && (IsShown("View/MemberInfoPanel/")
                || Loop.Scenes.Get<ConquestRightPanel>() is { InvitePanel.Object.ActiveInScene: true });
    }

    /// <summary>A number that stands in several places must be the same everywhere, and in the game's data.</summary>
    void CheckNumbers()
    {
        // Messages change them, too.
        int[] now = [.. sharedNumbers.Select(static number => number.Value())];
        if (!now.SequenceEqual(numbersBefore)) lastChange = Loop.Clock.RealNow;
        numbersBefore = now;
        if (IsBusy || BattleContext.IsOpen || Loop.Clock.RealNow - lastChange < CountingTime) return;
        foreach (string line in ScreenReader.Describe())
            foreach (var (labels, value) in sharedNumbers)
                if (line.Split(": ", 2) is [var path, var text] && Array.Exists(labels, path.EndsWith)
                    && ReadNumbers([text]) is { Count: > 0 } shown && !shown.Contains(value()))
                {
                    Break($"wrong number at {path}", $"{text} for {value()}");
                }
    }

    /// <summary>Each text must fit, and each button that looks enabled must have a function.</summary>
    void CheckTexts(PlayerStep step)
    {
        if (step.Pause < Noticeable || IsBusy || BattleContext.IsOpen) return;
        foreach (string fault in ScreenReader.Faults()) Break(fault, "");
    }

    /// <summary>A view that stayed open must show the same numbers and badges as one that is opened anew.</summary>
    void CheckReopened()
    {
        if (!UIViewManager.IsOpen || IsBusy || IsPopupOpen()) return;
        var views = UIViewManager.Instance;
        var view = views.NowView();
        if (!hubs.Contains(view)) return;
        var first = ReadValues();
        Seconds(1.2f);
        var before = ReadValues();
        var countdowns = ReadCountdowns();
        var time = Loop.Clock.RealNow;
        if (view == View.main)
        {
            views.PushView(View.question);
            Seconds(1.5f);
            views.GoMain();
        }
        else
        {
            string? data = DataOf(views);
            views.GoMain();
            Seconds(1.5f);
            views.PushView(view, data);
        }
        Seconds(2.5f);
        if (views.NowView() != view || IsBusy || IsPopupOpen()) return; // A new day opens popups in the main view.
        var after = ReadValues();
        foreach (var (path, value) in before)
            if (after.TryGetValue(path, out string? now) && now != value && first.GetValueOrDefault(path) == value)
                Break($"{view} shows an old value at {path}", $"{value}, and {now} when it is opened again");
        foreach (string path in after.Keys.Where(path =>
            after[path] == Badge && !before.ContainsKey(path) && !first.ContainsKey(path)))
            Break($"{view} lacks the badge {path} until it is opened again", "");
        foreach (var (path, left) in ReadCountdowns())
            if (countdowns.TryGetValue(path, out int earlier)
                && earlier - left > Loop.Clock.RealNow - time + LateSeconds)
            {
                Break($"{view} shows an old time at {path}", $"{earlier} s, and {left} s when it is opened again");
            }

        static bool IsPopupOpen() => UIPopupManager.GET_TRANSFORM()?.GetBelow<Popup>() != null;
    }

    /// <summary>
    /// Seconds that are left, by the path of their label. Longer times with other units are left out.
    /// </summary>
    Dictionary<string, int> ReadCountdowns()
    {
        var all = new Dictionary<string, int>();
        foreach (string line in ScreenReader.Describe())
            if (line.Split(": ", 2) is [var path, var text] && Duration().Matches(text) is [var only]
                && SecondsLeft().Match(only.Value) is { Success: true } seconds)
            {
                all[path] = int.Parse(seconds.Groups[1].Value, CultureInfo.InvariantCulture);
            }
        return all;
    }

    /// <summary>Texts with numbers, without times, and badges, by the path of their object.</summary>
    Dictionary<string, string> ReadValues()
    {
        var all = new Dictionary<string, string>();
        foreach (string line in ScreenReader.Describe()
            .Where(static line => !line.StartsWith("Popups/PopupAlarm", StringComparison.Ordinal)))
            if (line.Split(": ", 2) is [var path, var value] && !Array.Exists(changing, path.Contains)
                && (value.StartsWith(Badge, StringComparison.Ordinal)
                    || (value.StartsWith('"') && value.Any(char.IsDigit) && !Duration().IsMatch(value))))
            {
                all[path] = value;
            }
        return all;
    }

    /// <summary>The data with which the current view was opened.</summary>
    static string? DataOf(UIViewManager views)
    {
        object stack = Of(views, "views")!;
        object? last = ((System.Collections.IEnumerable)Of(stack, "opened")!).Cast<object>().LastOrDefault();
        return (string?)last?.GetType().GetProperty("Data")!.GetValue(last);

        static object? Of(object owner, string field) =>
            owner.GetType().GetField(field, BindingFlags.Instance | BindingFlags.NonPublic)!.GetValue(owner);
    }

    [GeneratedRegex(@"^(\d+) ?(s|秒|초)$")]
    private static partial Regex SecondsLeft();

    [GeneratedRegex(@"\d+ ?(s|m|min|h|d|days?|hours?|minutes?)\b|\d+ ?[分秒時日天小초분시일]|\d+:\d+")]
    private static partial Regex Duration();
}
