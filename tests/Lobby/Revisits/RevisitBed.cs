using System.Reflection;
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using Fablemarch.Server;
using Fablemarch.Server.Tests;
using static Fablemarch.Game.UIPopupManager;
using static Fablemarch.Lobby.Tests.StateComparison;
using State = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<string, string>>;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Base of tests that open screens of the lobby more than once and compare what they show. The player owns nearly
/// everything. <see cref="StateComparison"/> and <see cref="choices"/> list what stays on purpose.
/// </summary>
[InTimeZone("UTC")]
public abstract partial class RevisitBed : MonthBed
{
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

    /// <summary>
    /// Popups that show what a screen has given them. They are opened by the controls of these screens.
    /// </summary>
    static readonly POP_UP_KIND[] filled =
    [
        POP_UP_KIND.DAZO_RECOMMEND, POP_UP_KIND.LEAGUE_BEFORE_RANK, POP_UP_KIND.BOOK_COMMENT_REGIST,
        POP_UP_KIND.BOOK_COMMENT_DETAIL,
        POP_UP_KIND.CLAN_DONATION, POP_UP_KIND.WEEKLY_REWARD_RECEIVE, POP_UP_KIND.TUTORIAL_SKIP,
    ];

    /// <summary>
    /// Beginnings of the names of controls whose effect stays: filters of lists, selected heroes, settings, votes and
    /// an unfinished text.
    /// </summary>
    static readonly string[] choices =
    [
        "ButtonDefault", "ButtonFeature", "ButtonLineup", "Change", "HeroFace", "HeroPRT", "Bill", "Switch", "Slider",
        "Vote", "inputClanName",
        "VisibleToggle", "Speech", "Kind", "BattlePlusButton", "BattleMinusButton", "JoinConditionButton",
        "ChattingInput", "Subject", "Contents", "Button1", "Button2", "Level", "Grade", "User",
    ];

    /// <summary>
    /// The files of the prepared player with his device. All tests of this process use copies of them.
    /// </summary>
    static (string Device, DateTime Date, Dictionary<string, byte[]> Files)? prepared;

    /// <summary>
    /// The date in the game. It stands still while screens are compared, because many of them show it.
    /// </summary>
    DateTime? date;

    protected const string Popups = "popups", Chat = "the chat", Belongings = "equipment and progress";

    /// <param name="Group">The view, or <see cref="Popups"/>.</param>
    /// <param name="Open">Opens the screen or popup.</param>
    /// <param name="Top">Returns the object below which it is shown.</param>
    protected sealed record Place(string Group, string Name, Action Open, Func<SceneObject> Top);

    /// <summary>The address at which the game reaches the server.</summary>
    protected virtual string Address => Server.Address.AbsoluteUri;

    protected static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>
    /// All screens and popups of the lobby, with the way to open each and the object below which it is shown.
    /// </summary>
    protected IEnumerable<Place> Places =>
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
           select new Place($"{way.View}", $"{way}", () => Open(way with { Data = data }), () => Loop.Scenes.Current),
        new(Popups, Chat, ChattingPopupManager.Instance.OnChattingPanel,
            () => ChattingPopupManager.Instance.ChattingPopupPanel!.Object),
        .. from kind in NavigationBed.Popups.Except(filled)
            select new Place(Popups, $"{kind}", () => Open(kind), () => GET_TRANSFORM()!),
    ];

    protected void SignInAnew() => SignInAnew(() => new GuestLoginHandler().login("", null, false));

    protected void SignInAnew(Action login)
    {
        ContentManager.SET_GAME_SERVER_URL(Address);
        ContentManager.SET_SERVER_URL("GAME1");
        Loop.Clock.Utc = date!.Value;
        Look();
        SignIn(login);
        Enter();
        SeeSeason();
    }

    /// <summary>Marks the popup for a new league season as seen. It appears once.</summary>
    static void SeeSeason() =>
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK,
            (int)TimeUtil.GetUnixTimestamp());

    /// <summary>Outside battles, the date changes only when the test says so.</summary>
    protected override void Frame()
    {
        base.Frame();
        if (date is not { } today) return;
        if (BattleContext.IsOpen) date = Loop.Clock.Utc;
        else Loop.Clock.Utc = today;
    }

    /// <summary>
    /// Signs in to an account that owns nearly everything and has used everything that is limited for a day. Then a new
    /// day begins.
    /// </summary>
    protected override async Task Begin()
    {
        if (prepared == null) await Prepare();
        var (device, day, files) = prepared!.Value;
        Start();
        foreach (var (name, content) in files)
        {
            string path = Path.Combine(FileInOutput.Folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            await File.WriteAllBytesAsync(path, content);
        }
        Loop.Device.Id = device;
        date = Loop.Clock.Utc = day;
        await StartServer(Accounts);
        SignInAnew(() => new GuestLoginHandler().login("", null, false));
    }

    async Task Prepare()
    {
        await StartServer(Accounts);
        // No WebSocket opens through this proxy. While one is open, the server simulates the clans more often, and it
        // opens sooner or later in each run.
        await using var proxy = new FakeServer { ForwardTo = Server.Address, KeepsHost = true };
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
            // At these levels, heroes can go on explorations and have all mod slots.
            foreach (var hero in account.Heroes.Skip(5)) (hero.r, hero.t) = (30, 30);
            UseUp(account.Records);
            UseUp(account.Tombstone);
        });
        PassWeek();
        await StartServer(null); // Closes the file.
        Change(Vary);
        var now = Loop.Clock.Utc;
        StoredEntries.ChangeQuestions(Accounts, "ada", questions => questions.AddRange(
            [new(1, "Socks", "Where are they?", 3, "", "", "", now.AddHours(-9)),
                new(2, "Tea", "Is there any?", 7, "", "", "", now)]));
        string folder = FileInOutput.Folder;
        prepared = (Loop.Device.Id, date!.Value, Directory.GetFiles(folder, "*", SearchOption.AllDirectories)
            .ToDictionary(path => Path.GetRelativePath(folder, path), File.ReadAllBytes));
    }

    /// <summary>
    /// Lets a new day begin while the game runs. It is the same weekday, for which the server has the same super
    /// monster.
    /// </summary>
    protected void PassWeek()
    {
        Reach((date ?? Loop.Clock.Utc.Date.AddHours(9.5)).AddDays(7));
        SecondsOnline(2);
        WaitUntilIdle(() => UserData.Instance.ValidStandardTime() && IsMainViewFree);
        ReturnToMainView();
    }

    /// <summary>
    /// Sets the clocks of game and server. The server first handles the requests that were sent before.
    /// </summary>
    protected void Reach(DateTime at)
    {
        WaitForReplies();
        Time.Reach((date = at).Value);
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

    protected void LeaveClan(string button)
    {
        OpenClan(ClanView.CLAN_VIEW_TYPE.MEMBER);
        if (!Ui.Reaches($"Content/Ada/Buttons/{button}")) Ui.Click("Content/Ada");
        Seconds(0.5f);
        Ui.Click($"Content/Ada/Buttons/{button}");
        FinishClan(ClanData.State.None);
    }

    /// <summary>
    /// Gives each lineup other heroes and another number of them, and sends two heroes away.
    /// </summary>
    void Vary(Account account)
    {
        var away = account.Heroes.TakeLast(2).Select(hero => hero.id).ToArray();
        var today = new DateTimeOffset(date!.Value, TimeSpan.Zero);
        for (int i = 0; i < away.Length; i++)
        {
            account.Work.exploration_hero[i] = away[i];
            account.Work.exploration_hour[i] = 4;
            account.Work.exploration_time[i] = $"{today.AddHours(i * 4 - 2).ToUnixTimeSeconds()}";
        }
        for (int kind = 0; kind < account.Lineups.Length; kind++)
        {
            var lineup = account.Lineups[kind];
            for (int slot = 0; slot < lineup.line_up.Length; slot++)
            {
                int count = kind + slot == 1 ? 5 : 5 - (kind + slot) % 3;
                var five = account.Heroes.SkipLast(2).Skip(kind + slot).Take(count).Select(hero => hero.id);
                lineup.line_up[slot] = string.Join(',', five.Concat(new int[5 - count]));
                lineup.chain_attack[slot] = "0,0,0";
                account.OwnLineups.Add(Account.LineupNumber(kind, slot));
            }
        }
    }

    /// <summary>Gives a different number to everything that is counted for a day.</summary>
    static void UseUp(object counts)
    {
        int number = 0;
        foreach (var count in counts.GetType().GetProperties(BindingFlags.Instance | BindingFlags.Public))
            if (count.PropertyType == typeof(bool)) count.SetValue(counts, true);
            else if (count.Name.StartsWith("Daily", StringComparison.Ordinal)
                || count.Name.EndsWith("Try", StringComparison.Ordinal))
            {
                count.SetValue(counts, ++number);
            }
    }

    void Enter()
    {
        Gallery.Open("lobby");
        WaitUntilIdle(() => IsMainViewFree);
        ReturnToMainView();
    }

    /// <summary>Opens a place and reads it.</summary>
    protected State Visit(Action open, Func<SceneObject> top)
    {
        open();
        Seconds(1);
        return StateReader.Read(top());
    }

    /// <summary>The player's data. Where it changes, screens show something else.</summary>
    protected static State ReadPlayer() => new()
    {
        ["heroes"] = StateReader.Read(HeroData.HEROES_LIST),
        [Belongings] = StateReader.Read(UserData.Instance),
        ["records"] = StateReader.Read(UserRecord.Instance),
        ["lineups"] = StateReader.Read(LineupManager.Instance),
        ["clan"] = StateReader.Read(ClanData.Instance),
        ["events"] = StateReader.Read(EventRecord.Instance),
        ["history"] = StateReader.Read(RecordManager.Instance),
        ["letters and today's hero"] = StateReader.Read(UIDataManager.Instance),
    };

    /// <summary>Everything that the game shows and remembers.</summary>
    protected State ReadAll()
    {
        var all = new State();
        foreach (var (_, name, open, top) in Places)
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
    private protected Control? Next(HashSet<string> pressed, SceneObject top) =>
        ScreenReader.Controls()
            .FindLast(control =>
                control.IsUsable && control.Object.IsBelow(top) && !LeavesLobby(control) && pressed.Add($"{control}"));

    /// <summary>
    /// The first usable control that wasn't pressed yet and isn't one of <see cref="choices"/>. In a list, this is the
    /// last row.
    /// </summary>
    private protected Control? First(HashSet<string> pressed, SceneObject top) =>
        ScreenReader.Controls().Find(control =>
            control.IsUsable && control.Object.IsBelow(top) && !LeavesLobby(control)
            && !IsChoice(control)
            && pressed.Add($"{control}")) is { } first ? ScreenReader.Find($"{first}") : null;

    private protected static bool IsChoice(Control control) =>
        Array.Exists(choices, name => control.Object.Name.StartsWith(name, StringComparison.Ordinal));

    /// <summary>Whether the control starts a battle, signs out or restarts the game.</summary>
    private protected static bool LeavesLobby(Control control) =>
        control.Object.Name is "BattleButton" or "BattleStartButton"
        || control.Object.GetAbove<SettingAccount>() != null || control.Object.GetAbove<SettingLanguages>() != null
        || $"{control}".EndsWith("Mid/Panel/End", StringComparison.Ordinal);

    /// <summary>Presses a control, writes into a field, and confirms what the game asks.</summary>
    private protected void Use(Control control)
    {
        Watch(one => one.Object == control.Object, () => Tap(control), () =>
        {
            if (control.Object.Get<TextInput>() != null) Ui.Type("Wick");
            for (int i = 0; i < 60 && HandleInterruption(); i++) Seconds(0.3f);
            Seconds(0.4f);
        });
    }

    /// <summary>Turns the wheel above every list.</summary>
    protected void Scroll()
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
    protected void Leave()
    {
        Lobby.GoMain();
        Seconds(0.3f);
        for (int i = 0; i < 9 && PopupManager.Instance.ClosePopup(); i++) Seconds(0.3f);
        ReturnToMainView();
    }
}
