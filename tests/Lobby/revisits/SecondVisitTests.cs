using System.Reflection;
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using static Fablemarch.Game.UIPopupManager;
using State = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<string, string>>;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A screen that was used shows and remembers the same as before, and a game in which everything was used the same as one that was just started.
/// What differs was not reset, not updated or not unsubscribed. <see cref="expected"/> and <see cref="choices"/> list what stays on purpose.
/// </summary>
public sealed class SecondVisitTests : MonthBed
{
    /// <summary>Controls that are pressed during a visit, each among those that the one before has revealed.</summary>
    const int MaxPresses = 3;

    /// <summary>Popups that show what a screen has given them. They are opened by the controls of these screens.</summary>
    static readonly POP_UP_KIND[] filled =
    [
        POP_UP_KIND.DAZO_RECOMMEND, POP_UP_KIND.LEAGUE_BEFORE_RANK, POP_UP_KIND.BOOK_COMMENT_REGIST, POP_UP_KIND.BOOK_COMMENT_DETAIL,
        POP_UP_KIND.CLAN_DONATION, POP_UP_KIND.WEEKLY_REWARD_RECEIVE, POP_UP_KIND.TUTORIAL_SKIP,
    ];

    /// <summary>Beginnings of the names of controls whose effect stays: filters of lists, selected heroes, settings, votes and an unfinished text.</summary>
    static readonly string[] choices =
    [
        "ButtonDefault", "ButtonFeature", "ButtonLineup", "Change", "HeroFace", "HeroPRT", "Bill", "Switch", "Slider", "Vote", "inputClanName",
        "VisibleToggle", "SpeechButton",
    ];

    /// <summary>Parts of the places that may differ.</summary>
    static readonly string[] expected =
    [
        // Created or loaded when it is first needed.
        "UIPopupManager.Popups", "UIViewManager.ViewList", "GameEnd.singletopnList", "Singletons.Unregister", "ChattingPopupManager.ChattingPopupPanel",
        "TutorialManager.tutorialScript", "TutorialManager.tutorialCanvas", "TutorialManager.paramList", "/TutorialCanvas", "Game.HeroUpgradeQueue",
        "ClanData.effects", "GameMaster.Series", "/Bip001 L Hand", "RevealQueue.unseen",
        // Numbers of requests and visits.
        "LeagueView.wish", "BookAnalyticsView.load", "BookHeroCommentPanel.load", "BallSeries.visit", "BallSeries.choice", "RecommendPanel.asked",
        "Hero3DViewer.cheered", "ChattingPopupManager.Version",
        // Connections and the times of logins.
        "Nets.gameChatting", "Nets.conquest", "Nets.clanChatting", "Nets.chatAddress", "Nets.conquestAddress", "ConquestPartyManager.connection",
        "HttpAgent.", "HttpTransport.", "Login.otp", "ReqKey.AuthKey", "SettingManager.settingData", "SettingManager.IsSettingData", "ClanInfoView.guests",
        "/LastLoginText", "UserData.LoginDate",
        // Effects, sounds, pictures, and texts and posters that change by themselves.
        "CurrencyBar.", "ButtonEffector.", "SoundChannel.", "SoundManager.audios", "Portraits.", "InterfaceLanguage.Texts", "/SearchTimeText",
        "LobbyStreetScene.", "MainViews/Left/Bubble", "/EventBannerParent", "/relaystationItems", "/relaystationMods", "/relaystationHeros",
        "EventPopup/Back", "Shelf/Right/Desc", "/PopupAlarm", "RewardView/View/Speech",
        // Remembered until the game is closed.
        "BookView.beforeSelectFace", "/HeroFace/Border", "/HeroInfoPanels", "HeroListForPanel.sortLineupKind", "ModView.seen", "WeeklyRewardView.greeted",
        "ChattingPopupManager.AlramOn", "PopupAlarmManager.NowShowData", "PopupAlarmManager.hasShownDuringVisit", "MoreMenu.shown", "Setting/Tabs/",
        "Setting/Division0/Quality/",
        // The server sends other lines to a player who has just signed in.
        "ChattingPopupManager.AllChatDataList", "ChattingPopupManager.NormalChatDataList", "ChattingPopupManager.SystemChatDataList",
    ];

    /// <summary>The date in the game. It stands still while screens are compared, because many of them show it.</summary>
    DateTime? date;

    static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>All screens and popups of the lobby, with the way to open each and the object below which it is shown.</summary>
    IEnumerable<(string Name, Action Open, Func<SceneObject> Top)> Places =>
    [
        .. from way in NavigationBed.ViewPaths
           let data = way.Data ?? way.View switch
           {
               // Without data, these screens show what they have shown last.
               View.hero => HeroBookView.BuildInitData(18, LineupManager.KIND.MAX, main_to_hero: false),
               View.weekly_reward => WeeklyRewardView.BuildInitData(0, 0, 0),
               View.clan => ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.CLAN_LIST),
               _ => null,
           }
           select ($"{way}", (Action)(() => Open(way with { Data = data })), (Func<SceneObject>)(() => Loop.Scenes.Current)),
        .. from kind in NavigationBed.Popups.Except(filled)
           select ($"{kind}", (Action)(() => Open(kind)), (Func<SceneObject>)(() => GET_TRANSFORM()!)),
    ];

    [Test]
    public async Task Used_screen_shows_the_same_when_it_is_opened_again()
    {
        await Begin();
        var wrong = new List<string>();
        foreach (var (name, open, top) in Places)
        {
            HashSet<string> pressed = [];
            var (before, account) = (Visit(open, top), ReadPlayer());
            for (int known = -1; pressed.Count > known;)
            {
                known = pressed.Count;
                string way = name;
                for (int i = 0; i < MaxPresses && Next(pressed, choices) is { } next; i++)
                {
                    way += $" > {next.Object.Name}";
                    Use(next);
                }
                Scroll();
                Leave();
                var (after, now) = (Visit(open, top), ReadPlayer());
                if (!Differences(account, now).Any()) wrong.AddRange(Differences(before, after).Select(line => $"{way}: {line}"));
                (before, account) = (after, now);
            }
            Leave();
        }
        Assert.That(wrong, Is.Empty, "what a screen showed, and after the use of these controls:\n" + string.Join('\n', wrong));
    }

    [Test]
    public async Task Used_game_shows_the_same_as_a_new_one()
    {
        await Begin();
        foreach (var (_, open, _) in Places)
        {
            open();
            Seconds(1);
            HashSet<string> pressed = [];
            while (Next(pressed) is { } next) Use(next);
            Leave();
        }
        var used = ReadAll();
        StartAgain();
        ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
        ContentManager.SET_SERVER_URL("GAME1");
        Look();
        SignIn(() => new GuestLoginHandler().login("", null, false));
        Enter();
        string[] wrong = [.. Differences(ReadAll(), used)];
        Assert.That(wrong, Is.Empty, "what the new game shows, and the used one:\n" + string.Join('\n', wrong));
    }

    /// <summary>The date changes only when the test says so.</summary>
    protected override void Frame()
    {
        base.Frame();
        if (date is { } today) Loop.Clock.Utc = today;
    }

    /// <summary>Signs in to an account that owns nearly everything and has used everything that is limited for a day. Then a new day begins.</summary>
    protected override async Task Begin()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Change(account =>
        {
            var (missions, paid) = (account.Today.Missions, account.Today.MissionsPaid);
            InventoryBed.FillInventory(account);
            (account.Today.Missions, account.Today.MissionsPaid) = (missions, paid);
            UseUp(account.Records);
            UseUp(account.Tombstone);
        });
        DiscardDataAndSignIn();
        Enter();
        // On the same weekday the same super monster comes. Otherwise only a new login would bring it.
        date = Loop.Clock.Utc.Date.AddDays(7).AddHours(9);
        Time.Reach(date.Value);
        SecondsOnline(2);
        WaitUntilIdle(() => UserData.Instance.ValidStandardTime() && IsMainViewFree);
        ReturnToMainView();
        // The popup for a new league season appears once.
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK, (int)TimeUtil.GetUnixTimestamp());
    }

    /// <summary>Gives a different number to everything that is counted for a day.</summary>
    static void UseUp(object counts)
    {
        int number = 0;
        foreach (var count in counts.GetType().GetProperties(BindingFlags.Instance | BindingFlags.Public))
            if (count.PropertyType == typeof(bool)) count.SetValue(counts, true);
            else if (count.Name.StartsWith("Daily", StringComparison.Ordinal) || count.Name.EndsWith("Try", StringComparison.Ordinal)) count.SetValue(counts, ++number);
    }

    void Enter()
    {
        Gallery.Open("lobby");
        WaitUntilIdle(() => IsMainViewFree);
        ReturnToMainView();
    }

    /// <summary>Opens a place and reads it.</summary>
    State Visit(Action open, Func<SceneObject> top)
    {
        open();
        Seconds(1);
        return StateReader.Read(top());
    }

    /// <summary>The player's data. Where it changes, screens show something else.</summary>
    static State ReadPlayer() => new()
    {
        ["heroes"] = StateReader.Read(HeroData.HEROES_LIST),
        ["equipment and progress"] = StateReader.Read(UserData.Instance),
        ["records"] = StateReader.Read(UserRecord.Instance),
        ["lineups"] = StateReader.Read(LineupManager.Instance),
        ["clan"] = StateReader.Read(ClanData.Instance),
        ["events"] = StateReader.Read(EventRecord.Instance),
        ["history"] = StateReader.Read(RecordManager.Instance),
        ["letters and today's hero"] = StateReader.Read(UIDataManager.Instance),
    };

    /// <summary>Everything that the game shows and remembers.</summary>
    State ReadAll()
    {
        var all = new State();
        foreach (var (name, open, top) in Places)
        {
            foreach (var (path, values) in Visit(open, top)) all[$"{name}: {path}"] = values;
            Leave();
        }
        foreach (var (path, values) in StateReader.Read(Loop.Scenes.Persistent, hiddenToo: true)) all[path] = values;
        all["static"] = StateReader.ReadStatics();
        return all;
    }

    void Open(NavigationBed.ViewPath way)
    {
        Lobby.PushView(way.View, way.Data);
        Seconds(1);
        foreach (string button in way.Taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (ScreenReader.Find(button) is not { IsUsable: true } control) break;
            Ui.Click(control.Object);
            Seconds(0.6f);
        }
    }

    static void Open(POP_UP_KIND kind)
    {
        if (kind == POP_UP_KIND.COMBINATION_SPLIT) ToChipMixPopup.SHOW(ToChipYield.Kind.Mod);
        else if (kind == POP_UP_KIND.DROP) DropItemPopupManager.GET()!.SetBallSuperDropPopup();
        else GET_POPUP(kind)!.Active = true;
    }

    /// <summary>The newest usable control that wasn't pressed yet.</summary>
    Control? Next(HashSet<string> pressed, params string[] except) => ScreenReader.Controls().FindLast(control =>
        control.IsUsable && !LeavesLobby(control) && !Array.Exists(except, name => control.Object.Name.StartsWith(name, StringComparison.Ordinal))
        && pressed.Add($"{control}"));

    /// <summary>Whether the control starts a battle, signs out or restarts the game.</summary>
    static bool LeavesLobby(Control control) => control.Object.Name is "BattleButton" or "BattleStartButton"
        || control.Object.GetAbove<SettingAccount>() != null || control.Object.GetAbove<SettingLanguages>() != null
        || $"{control}".EndsWith("Mid/Panel/End", StringComparison.Ordinal);

    /// <summary>Presses a control, writes into a field, and confirms what the game asks.</summary>
    void Use(Control control)
    {
        Tap(control);
        if (control.Object.Get<TextInput>() != null) Ui.Type("Wick");
        for (int i = 0; i < 60 && HandleInterruption(); i++) Seconds(0.3f);
        Seconds(0.4f);
    }

    /// <summary>Turns the wheel above every list.</summary>
    void Scroll()
    {
        var lists = new List<ScrollArea>();
        Loop.Scenes.Current.CollectBelow(lists);
        foreach (var list in lists)
        {
            Ui.Pointer.Move(list.Rect.ScreenBox().Center);
            Ui.Pointer.Wheel(-2);
        }
    }

    /// <summary>Returns to the main view as links and a new day do: without closing panels and pages.</summary>
    void Leave()
    {
        Lobby.GoMain();
        Seconds(0.3f);
        for (int i = 0; i < 9 && PopupManager.Instance.ClosePopup(); i++) Seconds(0.3f);
        ReturnToMainView();
    }

    static IEnumerable<string> Differences(State before, State after)
    {
        foreach (string path in before.Keys.Union(after.Keys))
        {
            string above = path.LastIndexOf('/') is > 0 and var end ? path[..end] : path;
            if (Array.Exists(expected, path.Contains) || !before.ContainsKey(above) || !after.ContainsKey(above)) continue;
            if (!before.TryGetValue(path, out var first)) yield return $"{path} appears";
            else if (!after.TryGetValue(path, out var now)) yield return $"{path} disappears";
            else
                foreach (string member in first.Keys.Union(now.Keys))
                {
                    string there = first.GetValueOrDefault(member, ""), here = now.GetValueOrDefault(member, "");
                    if (here != there && !Array.Exists(expected, $"{path} {member}".Contains)) yield return $"{path} {member}: {Around(there, here)} | {Around(here, there)}";
                }
        }
    }

    /// <summary>The part of a text around its first difference from another.</summary>
    static string Around(string text, string other)
    {
        int at = text.Zip(other).TakeWhile(pair => pair.First == pair.Second).Count(), from = Math.Max(0, at - 30);
        return text[from..Math.Min(text.Length, at + 50)].ReplaceLineEndings(" ");
    }
}
