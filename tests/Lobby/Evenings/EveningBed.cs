using System.Collections;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Rules;
using Fablemarch.Server;
using static Fablemarch.Lobby.Tests.StateComparison;
using State = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<string, string>>;

namespace Fablemarch.Lobby.Tests;

/// <summary>Carries out the steps of a recorded evening and describes what each one changes for the player.</summary>
public abstract partial class EveningBed : RevisitBed
{
    /// <summary>Seconds of game time after each step. Most panels have opened by then.</summary>
    const float Pause = 0.8f;

    /// <summary>
    /// After this many steps with a wrong effect the test ends, because most of the later ones would differ, too.
    /// </summary>
    const int MaxWrong = 3;

    const string Game = "/Game/";

    readonly ScreenHistory screens = new();

    TimeZoneOverride? zone;
    State player = [];
    Dictionary<string, int> handlers = [];

    /// <summary>Ends when all replies have arrived that were held back.</summary>
    Task late = Task.CompletedTask;

    /// <summary>
    /// The sounds that have begun outside battles since the last step, and those that were playing in the last frame.
    /// </summary>
    readonly List<string> heard = [], playing = [];

    /// <summary>The figures that were seen last.</summary>
    string figures = "";

    /// <summary>Number of requests that were described.</summary>
    int sent;

    /// <summary>Stands between the game and its server. Null until the game connects.</summary>
    private protected FakeServer? Proxy { get; private set; }

    /// <summary>
    /// The address of the proxy, which records the requests and can hold the replies back. It opens no WebSocket,
    /// because messages would arrive at another moment in each run. Steps that begin with "message" replace them.
    /// </summary>
    protected override string Address => (Proxy ??= new() { ForwardTo = Server.Address, KeepsHost = true }).Address;

    /// <summary>While a step holds all replies back, nobody waits for them.</summary>
    protected override BadLine? Line => Proxy is { ReplyGate: null } ? Proxy.Line : null;

    /// <summary>Carries out the steps of a recording and compares their effects.</summary>
    private protected void Check(Recording recording)
    {
        recording.Check(
            recording.Steps.Zip(recording.Effects, (step, effect) => Do(step, effect).Select(line => $"    {line}")),
            MaxWrong);
        CheckSettingsAreSaved();
        CheckRecordsAreSaved();
        CheckCosts();
    }

    /// <summary>Carries out a step and returns the lines that describe its effect.</summary>
    List<string> Do(string step, IReadOnlyList<string> recorded)
    {
        if (step.Split(' ', 2) is ["see", var known])
        {
            Do(known, []);
            return [];
        }
        Watch(control => $"/{control}".EndsWith($"/{step}", StringComparison.Ordinal), () => Act(step));
        List<string> effect = [.. screens.Describe(step, ScreenReader, recorded)];
        if (!BattleContext.IsOpen) effect.AddRange(DescribeFiguresAndSounds());
        // While replies are held back, it isn't known which requests have arrived.
        if (Proxy!.ReplyGate == null)
        {
            WaitForReplies();
            effect.AddRange(Sent.Skip(sent).Select(request => $"sends {request}"));
            sent = Sent.Count;
        }
        effect.AddRange(DescribePlayer());
        return effect;
    }

    /// <summary>The requests that the server has received, in the order of their arrival.</summary>
    List<string> Sent
    {
        get
        {
            lock (Proxy!.Requests)
                return [.. Proxy.Requests.Where(request => request.StartsWith(Game, StringComparison.Ordinal))
                    .Select(request => Secret().Replace(request[Game.Length..], ""))];
        }
    }

    /// <summary>Waits for the replies to all requests, but not while a step holds them back.</summary>
    protected override void WaitForReplies()
    {
        if (Proxy?.ReplyGate != null) late = Task.WhenAll(late, Loop.TakeExpected());
        else base.WaitForReplies();
    }

    /// <summary>Signs in as a player who owns nearly everything.</summary>
    protected async Task BeginEvening()
    {
        await Begin();
        ForgetPast();
    }

    /// <summary>Signs in as a new player, up to the first words of the guide.</summary>
    protected async Task BeginFirstDay()
    {
        await StartServer(Accounts, firstDay: true, dice: new(1));
        EnterFromTitle("eng");
        ForgetPast();
    }

    /// <summary>The first step is compared with this moment.</summary>
    void ForgetPast()
    {
        _ = Address; // Creates the proxy.
        player = ReadPlayer();
        handlers = CountHandlers();
        sent = Sent.Count;
        screens.Clear();
        heard.Clear();
        figures = ScreenReader.DescribeFigures();
    }

    [TearDown]
    public async Task CloseProxy()
    {
        if (Proxy != null) await Proxy.DisposeAsync();
        Proxy = null;
        zone?.Dispose();
        zone = null;
    }

    /// <summary>
    /// Carries out one of these steps. All others are names of controls to tap.
    /// <code>
    /// back                   presses the back key
    /// home                   presses the back key until the main view is open
    /// hold NAME              keeps the pointer pressed on an object for three seconds
    /// swipe -400 NAME        swipes over an object, to the left if the number is negative
    /// type TEXT              writes into the selected field
    /// aside                  taps the left edge of the screen, beside everything that is open
    /// move hero 3 7          drags a hero from one cell of the formation to another
    /// wheel -3               turns the mouse wheel over the middle of the screen, to scroll a list or the map
    /// wheel -3 NAME          turns it over a control, to scroll the list around it
    /// wait 3 s               lets the time pass. Between other steps the clock stands still, so the game refuses what
    /// can't be repeated at once. until Mon 00:01        lets the time pass until the next Monday, or with "next" until
    /// the next day zone Asia/Tokyo        the clock of the player's device shows the time in Tokyo
    /// letter 700             a letter with 700 gold arrives
    /// clan helps             the other members complete the mission of the clan, and all but one answer of its
    /// roll-call
    /// clan applicant         a member of the clan has left it, and wants to join it again
    /// account Ball 7         the player has seven balls. The game learns it at the next start.
    /// see STEP               carries out a step without describing it. Later screens are compared with what it shows.
    /// years pass             the player gets a long past. The game learns it at the next start.
    /// rewards arrive         the history contains a reward from each source
    /// receipt                shows the receipt of the Yarn House for all kinds of things
    /// restart                closes the game and starts it again
    /// platform lu            the device has a platform, at which the player has the token "lu"
    /// open VIEW DATA TAPS    opens a view or popup as <see cref="RevisitBed.Places"/> does
    /// message JSON           the server sends a message, such as a line of the chat
    /// news 1 Uta Ada         the clan hears news of this kind about two players or things
    /// replies wait           the server's replies are late until the step "replies come"
    /// chat opens             the connections for messages open. What the server would send comes with the step
    /// "message". server fails           requests fail until the step "server works"
    /// battle ends            waits for the result of a battle, or for the choice before the next round
    /// guide                  waits until the guide of the first day waits for the player, also through a battle, and
    /// touches what he shows
    /// </code>
    /// </summary>
    private protected void Act(string step)
    {
        switch (step.Split(' '))
        {
            case ["back"]: Ui.Press(Key.Back); break;
            case ["home"]: ReturnToMainView(); break;
            case ["hold", var name]: Press(name, 0, 3); break;
            case ["swipe", var distance, var name]:
                Press(name, float.Parse(distance, CultureInfo.InvariantCulture), 0.1f);
                break;
            case ["type", .. var text]: Ui.Type(string.Join(' ', text)); break;
            case ["move", "hero", var from, var to]:
                DragHero(int.Parse(from, CultureInfo.InvariantCulture), int.Parse(to, CultureInfo.InvariantCulture));
                break;
            case ["wheel", var notches, .. var list]:
                Ui.Pointer.Move(list is [var row] ? FindPlace(row) : Ui.Size / 2);
                Ui.Pointer.Wheel(float.Parse(notches, CultureInfo.InvariantCulture));
                break;
            case ["aside"]: Tap(Ui.Size * new Vector2(0.02f, 0.5f)); break;
            case ["wait", var seconds, "s"]:
                float length = float.Parse(seconds, CultureInfo.InvariantCulture);
                Seconds(length);
                Reach(Loop.Clock.Utc.AddSeconds(length));
                break;
            case ["until", var day, var time]: Reach(Next(day, TimeSpan.Parse(time, CultureInfo.InvariantCulture)));
                Seconds(3);
                break;
            case ["clan", "helps"]: ChangeClan(HelpClan); break;
            case ["clan", "applicant"]: ChangeClan(RemoveToWaiting); return;
            case ["account", var value, var number]: SetNumber(value, int.Parse(number, CultureInfo.InvariantCulture));
                return;
            case ["years", "pass"]: AddPast(); return;
            case ["rewards", "arrive"]: CollectRewards(); return;
            case ["receipt"]: ShowReceipt(); break;
            case ["restart"]: StartAgain(); SignInAnew(); break;
            case ["platform", var token]: OfferPlatform(token); return;
            case ["open", .. var place]:
                Places.First(one => one.Name.Split(' ', StringSplitOptions.RemoveEmptyEntries).SequenceEqual(place))
                    .Open();
                break;
            case ["zone", var place]: zone = new(place); return;
            case ["letter", var gold]: Write(int.Parse(gold, CultureInfo.InvariantCulture)); break;
            case ["message", .. var text]: Receive(string.Join(' ', text)); break;
            case ["news", var kind, var first, var second]: TellClan(new { kind, value1 = first, value2 = second });
                break;
            case ["replies", "wait"]: Proxy!.ReplyGate = new(); return;
            case ["replies", "come"]: Release(); break;
            case ["chat", "opens"]: OpenConnections(); return;
            case ["server", "fails"]: Proxy!.AbortsRequests = true; return;
            case ["server", "works"]: Proxy!.AbortsRequests = false; return;
            case ["battle", "ends"]:
                Until(() => IsResultShown || Ui.Reaches("BuffCardSelect/Next"), "the battle has ended", 20, step: 0.5f);
                Seconds(4);
                break;
            case ["guide"]: FollowGuide(); return;
            default: Touch(step); break;
        }
        Settle();
    }

    protected override void Frame()
    {
        base.Frame();
        if (BattleContext.IsOpen) return;
        var before = playing.ToList();
        playing.Clear();
        foreach (var sound in Loop.Sounds.Playing)
        {
            string name = Path.GetFileNameWithoutExtension(sound.File);
            playing.Add(name);
            if (!before.Remove(name)) heard.Add(name);
        }
    }

    /// <summary>Sends news to the clan as the server does.</summary>
    static void TellClan(object news)
    {
        string data = Convert.ToBase64String(Encoding.UTF8.GetBytes(MessageJson.Write(news)));
        Receive(MessageJson.Write(new { H = nameof(ClanEventChat), C = new { nickname = "Uta", data } }));
    }

    static void Receive(string message) => MessageJson.Read<WebSocketHandler>(message)!.handle(() => { });

    void OpenConnections()
    {
        Proxy!.OpensSockets = true;
        foreach (var connection in (WebSocketAgent[])[Nets.GAME_CHATTING, Nets.CLAN_CHATTING, Nets.CONQUEST])
        {
            Until(() =>
            {
                connection.Open();
                Loop.Advance(0);
                return connection.IsOpen;
            }, "a connection has opened", step: 0);
        }
    }

    static void OfferPlatform(string token)
    {
        var options = new Settings();
        options.Add($"platform={token}");
        PlatformService.ReadOptions(options);
    }

    void FollowGuide()
    {
        if (IsRewardShown) Ui.Click("Again/Ok");
        else if (CanTouch) Touch();
        Seconds(Pause);
        Until(() => IsRewardShown || CanTouch || IsOver, "the guide waits for the player", step: 0.2f);
    }

    /// <summary>The next time of day on a weekday such as "Mon", or on any day if that is "next".</summary>
    DateTime Next(string day, TimeSpan time)
    {
        var at = Loop.Clock.Utc.Date + time;
        while (at <= Loop.Clock.Utc
            || (day != "next" && !at.DayOfWeek.ToString().StartsWith(day, StringComparison.Ordinal)))
            at = at.AddDays(1);
        return at;
    }

    /// <summary>Puts a letter with gold into the player's mailbox on the server.</summary>
    void Write(int gold) => AccountBed.Change(UserData.Instance.Nickname!, account =>
    {
        var letter = account.AddLetter(new((RewardPlace)RewardPlace.StageRandomBall), Loop.Clock.Utc);
        account.NewLetters[^1] =
            new MessageData { gold = gold, seq = letter.seq, kind = letter.kind, delete_date = letter.delete_date };
    });

    /// <summary>Sets a number in the account on the server.</summary>
    /// <param name="path">Properties, and numbers of lists, such as "Heroes.0.r".</param>
    static void SetNumber(string path, int number) => AccountBed.Change(UserData.Instance.Nickname!, account =>
    {
        string[] names = path.Split('.');
        object at = account;
        foreach (string name in names.SkipLast(1))
            at = at is IList list
                ? list[int.Parse(name, CultureInfo.InvariantCulture)]!
                : at.GetType().GetProperty(name)!.GetValue(at)!;
        if (at is Dictionary<int, int> numbers) numbers[int.Parse(names[^1], CultureInfo.InvariantCulture)] = number;
        else
        {
            var property = at.GetType().GetProperty(names[^1])!;
            property.SetValue(at, Convert.ChangeType(number, property.PropertyType, CultureInfo.InvariantCulture));
        }
    });

    /// <summary>Changes the player's clan on the server.</summary>
    static void ChangeClan(Action<Clan> change)
    {
        using var store = new AccountStore(Accounts);
        store.RunTransaction(() =>
        {
            long me = store.ByNickname(UserData.Instance.Nickname!)!.Id;
            change(store.Clans.Find(one => one.Find(me) != null)!);
            return true;
        });
    }

    static void HelpClan(Clan clan) =>
        (clan.Attendance.Answers, clan.Mission.Done) = (ClanLimits.AttendancePage - 1, 9999);

    static void RemoveToWaiting(Clan clan)
    {
        var member = clan.Members[1];
        clan.Members.Remove(member);
        clan.Waiting.Add(member);
    }

    void Release()
    {
        Proxy!.ReplyGate!.SetResult();
        Proxy.ReplyGate = null;
        Assert.That(late.Wait(TimeSpan.FromSeconds(5)), "the replies that were held back have arrived");
    }

    /// <summary>
    /// Taps the control with this name or end of its path. If several have it, a number in brackets says which.
    /// </summary>
    void Touch(string step) => Tap(FindPlace(step));

    void Tap(Vector2 at)
    {
        Ui.Pointer.Look();
        Ui.Pointer.Down(at);
        Ui.Pointer.Up(at);
    }

    Vector2 FindPlace(string control)
    {
        var (path, number) = control.Split('[', ']') is [var before, var digits, ..]
            ? (before, int.Parse(digits, CultureInfo.InvariantCulture))
            : (control, 1);
        return FindAll(path).ElementAtOrDefault(number - 1)?.At
            ?? throw new InvalidOperationException(
                $"Nothing called '{control}' can be pressed, but {string.Join(", ", ScreenReader.Controls())}.");
    }

    /// <summary>Keeps the pointer pressed on an object and moves it to the right.</summary>
    void Press(string name, float distance, float seconds)
    {
        var at = Loop.Scenes.Find(name)!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(at);
        at.X += distance;
        if (distance != 0) Ui.Pointer.Move(at);
        Seconds(seconds);
        Ui.Pointer.Up(at);
    }

    private protected List<Control> FindAll(string path) =>
        ScreenReader.Controls().FindAll(control => $"/{control}".EndsWith($"/{path}", StringComparison.Ordinal));

    void Settle()
    {
        Seconds(Pause);
        Until(() =>
            GameMaster.Instance.isLoadingComplete && !IgnoreClicks.isOn
            && !(UIViewManager.IsOpen && UIViewManager.Instance.IsChangingView()),
            "the game waits for the player", step: 0.2f);
    }

    /// <summary>
    /// Names the figures if other ones are visible than before, and the new sounds except that of nearly every button.
    /// </summary>
    IEnumerable<string> DescribeFiguresAndSounds()
    {
        if (ScreenReader.DescribeFigures() is { Length: > 0 } seen && seen != figures)
            yield return $"figures {figures = seen}";
        heard.Remove("button_normal");
        if (heard.Count > 0) yield return $"hears {string.Join(", ", heard)}";
        heard.Clear();
    }

    /// <summary>
    /// Describes what has changed in the player's data and, in the main view, which events have more handlers than
    /// before.
    /// </summary>
    IEnumerable<string> DescribePlayer()
    {
        var (before, now) = (player, ReadPlayer());
        player = now;
        foreach (string change in Differences(before, now))
            if (!change.Contains("battleLog", StringComparison.Ordinal) && Statistics().Replace(change, "") is var told
                && !told.EndsWith(": ", StringComparison.Ordinal))
            {
                yield return $"data {told}";
            }
        if (!IsMainViewFree) yield break;
        var (few, many) = (handlers, CountHandlers());
        handlers = many;
        foreach (string growth in EventHandlers.FindGrowth(few, many)) yield return $"handlers {growth}";
    }

    Dictionary<string, int> CountHandlers()
    {
        List<Component> all = [];
        Loop.Scenes.Persistent.CollectBelow(all, hiddenToo: true);
        return EventHandlers.Count(all);
    }

    /// <summary>How often all players have used each hero. The screens that load these numbers show them.</summary>
    [GeneratedRegex(@"(, )?\w+FromServer [^,]*")]
    private static partial Regex Statistics();

    /// <summary>Fields that are encrypted or belong to this device.</summary>
    [GeneratedRegex("(?<=&| )(machine_id|model|os_info|otp|bin|result)=[^&]*&?")]
    private static partial Regex Secret();
}
