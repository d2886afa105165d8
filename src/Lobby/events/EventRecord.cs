using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>What the game knows of the events: which run, and how far the player is in those that count battles.</summary>
public sealed class EventRecord : Singleton<EventRecord>
{
    bool isEventBoardFirst = true;

    /// <summary>As the server tells it at the login.</summary>
    public EventList[] event_list { get; set; } = [];

    // None while its event does not run.
    public EventWordCompletionInfo? event_word_completion_info { get; set; }
    public EventWordCompletionInfo? event_play_point_completion { get; set; }
    public EventFoolsDay? event_fools_day { get; set; }
    public EventPresent? event_dazo_present { get; set; }

    /// <summary>The tales that have given their present.</summary>
    public List<int> event_world_clear { get; set; } = [];

    /// <summary>Where something can be taken, as the server says: of these pages the game knows nothing until they are opened.</summary>
    public int[] event_ripe { get; set; } = [];

    /// <summary>A reply may have told something new.</summary>
    public event Action Told = delegate { };

    /// <summary>When the box of the Upside-Down Day opens again, in universal time.</summary>
    public DateTime EndEventFoolsDayTimeBox { get; private set; }

    /// <summary>What runs now, in the order of the schedule.</summary>
    public IEnumerable<EVENT_KIND> ActiveEvents => event_list.Select(entry => (EVENT_KIND)entry.id).Distinct().Where(CheckEventTime);

    /// <summary>What runs and has something ready to be taken.</summary>
    public IEnumerable<EVENT_KIND> ClaimableEvents => ActiveEvents.Where(kind => kind switch
    {
        EVENT_KIND.JPN_WORLD_CLEAR =>
            Enumerable.Range(1, WorldClearPresent.All.Count).Any(stage => UserData.Instance.IsCompletedStage(stage) && !event_world_clear.Contains(stage)),
        EVENT_KIND.WORD => event_word_completion_info?.HasRipe == true,
        EVENT_KIND.JPN_WORD => event_play_point_completion?.HasRipe == true,
        EVENT_KIND.APRIL_FOOL => event_fools_day?.IsReady() == true,
        EVENT_KIND.JPN_DAZO_PRESENT => event_dazo_present?.IsReady() == true,
        _ => event_ripe.Contains((int)kind),
    });

    /// <summary>Seconds until it is over; below 0 when it is. The last entry of a kind holds.</summary>
    public double TimeLeft(EVENT_KIND kind)
    {
        for (int i = event_list.Length - 1; i >= 0; i--) // The flags of the map ask in each frame: nothing is left behind.
            if (event_list[i].id == (int)kind) return event_list[i].e_t == "" ? -1 : (ToUtc(event_list[i].e_t) - ServerTime.Now).TotalSeconds;
        return -1;
    }

    /// <summary>Its start is not asked: the server lists what runs.</summary>
    public bool CheckEventTime(EVENT_KIND kind) => TimeLeft(kind) >= 0;

    /// <summary>Once a login: the board has something to show that nobody has opened yet.</summary>
    [FixedName] public bool IsFirstEventBoardOn()
    {
        if (!isEventBoardFirst || !ActiveEvents.Any()) return false;
        isEventBoardFirst = false;
        return true;
    }

    /// <summary>A hub shows Rubadub upside down while its battles count.</summary>
    public bool IsDazoKindView(EventBattleKind battle) =>
        Counts(EVENT_KIND.APRIL_FOOL, event_fools_day, battle) || Counts(EVENT_KIND.JPN_DAZO_PRESENT, event_dazo_present, battle);

    public void SetAprilFoolEventBox(long seconds) => EndEventFoolsDayTimeBox = ServerTime.Now.AddSeconds(seconds);

    static DateTime ToUtc(string text) => DateTime.Parse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal);

    bool Counts(EVENT_KIND kind, EventPresent? present, EventBattleKind battle) => present?.IsFor(battle) == true && CheckEventTime(kind);

    void Init(TestLogin login)
    {
        event_list = login.event_list;
        (event_word_completion_info, event_play_point_completion) = (login.event_word_completion, login.event_play_point_completion);
        event_world_clear = Tales(login.event_world_clear ?? "");
        event_dazo_present = login.event_dazo_present;
        event_ripe = login.event_ripe;
        SetFoolsDay(login.event_fools_day);
        isEventBoardFirst = true;
    }

    /// <summary>Whatever a reply says of the events holds from then on.</summary>
    void Hear(HttpHandler reply)
    {
        event_list = reply.ReadOr("event_list", event_list);
        event_word_completion_info = reply.ReadOr("event_word_completion", event_word_completion_info);
        event_play_point_completion = reply.ReadOr("event_play_point_completion", event_play_point_completion);
        if (reply.ReadOr<string?>("event_world_clear", null) is { } stages) event_world_clear = Tales(stages);
        if (reply.ReadOr("event_fools_day", event_fools_day) is var day && day != event_fools_day) SetFoolsDay(day);
        event_dazo_present = reply.ReadOr("event_dazo_present", event_dazo_present);
        event_ripe = reply.ReadOr("event_ripe", event_ripe);
        Told();
        NotificationBadges.Refresh("Event");
    }

    void SetFoolsDay(EventFoolsDay? day)
    {
        event_fools_day = day;
        if (day != null) SetAprilFoolEventBox(day.BoxSeconds);
    }

    static List<int> Tales(string text) => [.. text.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(id => Cell.ToInt(id))];

    internal static void Register()
    {
        TestLogin.RecordsFilled += login => Instance.Init(login);
        HttpHandler.Applied += reply => Instance.Hear(reply);
    }
}
