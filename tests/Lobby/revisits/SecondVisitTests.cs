using System.Reflection;
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using static Fablemarch.Game.UIPopupManager;
using static Fablemarch.Lobby.Tests.StateComparison;
using State = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<string, string>>;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A screen that was used shows and remembers the same as before, and a game in which everything was used the same as one that was just started.
/// What differs was not reset, not updated or not unsubscribed. <see cref="StateComparison"/> and <see cref="choices"/> list what
/// stays on purpose.
/// </summary>
public sealed class SecondVisitTests : MonthBed
{
    /// <summary>Controls that are pressed during a visit, each among those that the one before has revealed.</summary>
    const int MaxPresses = 3;

    /// <summary>Pages that <see cref="NavigationBed.ViewPaths"/> don't open.</summary>
    static readonly NavigationBed.ViewPath[] more =
    [
        new(View.clan, ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.CLAN_LIST), "", 1),
        new(View.clan, ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.MY_CLAN), "", 1),
        new(View.clan, ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.RESEARCH), "Cloth/111", 1),
        new(View.clan, ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.MY_CLAN), "NoticeChangeButton", 1),
        new(View.book, BookView.BuildInitData(18, showCommentView: false, 0), "CommentRegisterButton", 1),
        new(View.message, null, "", 1),
        new(View.question, null, "", 1),
        new(View.question, null, "Buttons/Mine", 1),
        new(View.question, null, "Buttons/Write", 1),
        new(View.league, null, "Signs/RankList", 1),
    ];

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
        "VisibleToggle", "Speech", "Kind", "BattlePlusButton", "BattleMinusButton", "JoinConditionButton", "ChattingInput",
    ];

    /// <summary>The date in the game. It stands still while screens are compared, because many of them show it.</summary>
    DateTime? date;

    static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>All screens and popups of the lobby, with the way to open each and the object below which it is shown.</summary>
    IEnumerable<(string Name, Action Open, Func<SceneObject> Top)> Places =>
    [
        .. from way in NavigationBed.ViewPaths.Concat(more)
           let data = way.Data ?? way.View switch
           {
               // Without data, these screens show what they have shown last.
               View.hero => HeroBookView.BuildInitData(18, LineupManager.KIND.MAX, main_to_hero: false),
               View.weekly_reward => WeeklyRewardView.BuildInitData(0, 0, 0),
               View.clan => ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.CLAN_LIST),
               _ => null,
           }
           select ($"{way}", (Action)(() => Open(way with { Data = data })), (Func<SceneObject>)(() => Loop.Scenes.Current)),
        ("the chat", ChattingPopupManager.Instance.OnChattingPanel, () => ChattingPopupManager.Instance.ChattingPopupPanel!.Object),
        .. from kind in NavigationBed.Popups.Except(filled)
           select ($"{kind}", (Action)(() => Open(kind)), (Func<SceneObject>)(() => GET_TRANSFORM()!)),
    ];

    [Test]
    public async Task Used_screen_shows_the_same_when_it_is_opened_again()
    {
        await Begin();
        var wrong = new List<string>();
        HashSet<string> bar = []; // Controls of the bar above all screens.
        foreach (var (name, open, top) in Places)
        {
            HashSet<string> pressed = [.. bar];
            for (int known = -1; pressed.Count > known;)
            {
                known = pressed.Count;
                var (way, account) = (name, ReadPlayer());
                var before = Visit(open, top);
                List<(string Control, State After)> steps = [];
                for (int i = 0; i < MaxPresses && First(pressed, top()) is { } next; i++)
                {
                    string control = $"{next}";
                    if (control.Contains("TopBar/", StringComparison.Ordinal)) bar.Add(control);
                    Use(next);
                    steps.Add((control, StateReader.Read(Loop.Scenes.Current)));
                }
                Scroll();
                Leave();
                // Where the player's data has changed, the screen may show something else.
                if (steps.Count == 0 || Differences(account, ReadPlayer()).Any()) continue;
                string use = string.Join(" > ", steps.Select(step => step.Control.Split('/')[^1]));
                Report(before, Visit(open, top), $"{name}, after {use}");
                foreach (var (control, state) in steps)
                {
                    way += $" > {control.Split('/')[^1]}";
                    if (ScreenReader.Find(control) is not { IsUsable: true } again) break;
                    Use(again);
                    Report(state, StateReader.Read(Loop.Scenes.Current), $"{way}, after {use}");
                }
                Leave();
            }
        }
        Assert.That(wrong, Is.Empty, "what a screen showed, and after the use of these controls:\n" + string.Join('\n', wrong));

        void Report(State before, State after, string way) => wrong.AddRange(Differences(before, after).Select(line => $"{way}: {line}"));
    }

    [Test]
    public async Task Used_game_shows_the_same_as_a_new_one()
    {
        await Begin();
        foreach (var (_, open, top) in Places)
        {
            open();
            Seconds(1);
            HashSet<string> pressed = [];
            while (Next(pressed, top()) is { } next) Use(next);
            Leave();
        }
        LeaveClan("Button2");
        var used = ReadAll();
        StartAgain();
        SignInAnew(() => new GuestLoginHandler().login("", null, false));
        string[] wrong = [.. Differences(ReadAll(), used)];
        Assert.That(wrong, Is.Empty, "what the new game shows, and the used one:\n" + string.Join('\n', wrong));

        StartAgain();
        SignInAnew(() => new TestLoginHandler().login("OwlAtNoon", null, false));
        used = ReadAll();
        Start(); // On another device.
        SignInAnew(() => new TestLoginHandler().login("OwlAtNoon", null, false));
        wrong = [.. Differences(ReadAll(), used)];
        Assert.That(wrong, Is.Empty, "what another player sees on a new device, and on this one:\n" + string.Join('\n', wrong));
    }

    void SignInAnew(Action login)
    {
        ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
        ContentManager.SET_SERVER_URL("GAME1");
        Loop.Clock.Utc = date!.Value;
        Look();
        SignIn(login);
        Enter();
        SeeSeason();
    }

    /// <summary>Marks the popup for a new league season as seen. It appears once.</summary>
    static void SeeSeason() =>
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK, (int)TimeUtil.GetUnixTimestamp());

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
        Enter();
        // The player leaves one clan and founds another, which others want to join a week later.
        OpenClan(ClanView.CLAN_VIEW_TYPE.CLAN_LIST);
        Ui.Click("Content/TeaAndMaps/ShowGreeting"); // The first tap selects the clan.
        Seconds(0.2f);
        Ui.Click("Content/TeaAndMaps/Join");
        FinishClan(ClanData.State.Join);
        LeaveClan("Button1");
        PassWeek();
        OpenClan(ClanView.CLAN_VIEW_TYPE.CLAN_LIST);
        Ui.Click("Found/inputClanName");
        Ui.Type("OddSocks");
        Ui.Click("Found/ClanCreateButton");
        FinishClan(ClanData.State.Join);
        PassWeek();
        Change(account =>
        {
            var (missions, paid) = (account.Today.Missions, account.Today.MissionsPaid);
            InventoryBed.FillInventory(account);
            (account.Today.Missions, account.Today.MissionsPaid) = (missions, paid);
            foreach (var hero in account.Heroes.Skip(5)) (hero.r, hero.t) = (30, 30); // Enough for a ramble and all places for bookmarks.
            UseUp(account.Records);
            UseUp(account.Tombstone);
        });
        StartAgain();
        SignInAnew(() => new GuestLoginHandler().login("", null, false));
        PassWeek();
    }

    /// <summary>Lets a new day begin while the game runs. It is the same weekday, for which the server has the same super monster.</summary>
    void PassWeek()
    {
        date = (date ?? Loop.Clock.Utc.Date.AddHours(9.5)).AddDays(7);
        Time.Reach(date.Value);
        SecondsOnline(2);
        WaitUntilIdle(() => UserData.Instance.ValidStandardTime() && IsMainViewFree);
        ReturnToMainView();
    }

    void OpenClan(ClanView.CLAN_VIEW_TYPE page)
    {
        Lobby.PushView(View.clan, ClanView.BuildInitData(page));
        Seconds(1);
    }

    /// <summary>Confirms what the game asks and returns to the main view.</summary>
    void FinishClan(ClanData.State expected)
    {
        for (int i = 0; i < 30 && (HandleInterruption() || ClanData.Instance.state != expected); i++) Seconds(0.3f);
        Assert.That(ClanData.Instance.state, Is.EqualTo(expected));
        Leave();
    }

    void LeaveClan(string button)
    {
        OpenClan(ClanView.CLAN_VIEW_TYPE.MEMBER);
        if (!Ui.Reaches($"Content/Ada/Buttons/{button}")) Ui.Click("Content/Ada");
        Seconds(0.5f);
        Ui.Click($"Content/Ada/Buttons/{button}");
        FinishClan(ClanData.State.None);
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

    /// <summary>The newest usable control below an object that wasn't pressed yet.</summary>
    Control? Next(HashSet<string> pressed, SceneObject top) =>
        ScreenReader.Controls().FindLast(control => control.IsUsable && control.Object.IsBelow(top) && !LeavesLobby(control) && pressed.Add($"{control}"));

    /// <summary>The first usable control that wasn't pressed yet and isn't one of <see cref="choices"/>. In a list, this is the last row.</summary>
    Control? First(HashSet<string> pressed, SceneObject top) => ScreenReader.Controls().Find(control =>
        control.IsUsable && control.Object.IsBelow(top) && !LeavesLobby(control)
        && !Array.Exists(choices, name => control.Object.Name.StartsWith(name, StringComparison.Ordinal))
        && pressed.Add($"{control}")) is { } first ? ScreenReader.Find($"{first}") : null;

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
}
