using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Data of the running in-game events, with the player's progress in those that count battles.</summary>
public sealed class EventRecord : Singleton<EventRecord>
{
    bool isEventBoardFirst = true;

    /// <summary>The schedule of all events, as the server has sent it.</summary>
    public EventList[] event_list { get; set; } = [];

    // The following members are null while their event isn't running.
    public EventWordCompletionInfo? event_word_completion_info { get; set; }
    public EventWordCompletionInfo? event_play_point_completion { get; set; }
    public EventFoolsDay? event_fools_day { get; set; }
    public EventPresent? event_dazo_present { get; set; }

    /// <summary>IDs of the stages whose present the player has taken in the event for completed stages.</summary>
    public List<int> event_world_clear { get; set; } = [];

    /// <summary>
    /// IDs of the events in which a reward is ready. The server sends this for events whose progress the game loads
    /// only when their page is opened.
    /// </summary>
    public int[] ReadyEvents { get; set; } = [];

    /// <summary>Raised after a server reply that may have changed the event data.</summary>
    public event Action Told = delegate { };

    /// <summary>Time in UTC when the box of the April Fools' event can be opened again.</summary>
    public DateTime EndEventFoolsDayTimeBox { get; private set; }

    /// <summary>The events that are running, in the order of the schedule.</summary>
    public IEnumerable<EVENT_KIND> ActiveEvents =>
        event_list.Select(entry => (EVENT_KIND)entry.id).Distinct().Where(CheckEventTime);

    /// <summary>The running events in which a reward is ready.</summary>
    public IEnumerable<EVENT_KIND> ClaimableEvents => ActiveEvents.Where(IsClaimable);

    /// <summary>Whether the player has completed a stage whose present he hasn't taken yet.</summary>
    bool HasStagePresent => Enumerable.Range(1, WorldClearPresent.All.Count)
        .Any(stage => UserData.Instance.IsCompletedStage(stage) && !event_world_clear.Contains(stage));

    bool IsClaimable(EVENT_KIND kind) => kind switch
    {
        EVENT_KIND.JPN_WORLD_CLEAR => HasStagePresent,
        EVENT_KIND.WORD => event_word_completion_info?.HasRipe == true,
        EVENT_KIND.JPN_WORD => event_play_point_completion?.HasRipe == true,
        EVENT_KIND.APRIL_FOOL => event_fools_day?.IsReady() == true,
        EVENT_KIND.JPN_DAZO_PRESENT => event_dazo_present?.IsReady() == true,
        _ => ReadyEvents.Contains((int)kind),
    };

    /// <summary>
    /// Seconds until an event ends. Negative if it isn't running. If the schedule contains an event several times, the
    /// last entry counts.
    /// </summary>
    public double TimeLeft(EVENT_KIND kind)
    {
        // Marks on the world map call this in each frame. A loop allocates no memory.
        for (int i = event_list.Length - 1; i >= 0; i--)
            if (event_list[i].id == (int)kind)
                return event_list[i].e_t == "" ? -1 : (ToUtc(event_list[i].e_t) - ServerTime.Now).TotalSeconds;
        return -1;
    }

    /// <summary>
    /// Whether an event is running. Its start isn't checked, because the server lists only events that have started.
    /// </summary>
    public bool CheckEventTime(EVENT_KIND kind) => TimeLeft(kind) >= 0;

    /// <summary>
    /// Whether the event board should open by itself. True once after each login, if an event is running.
    /// </summary>
    [FixedName] public bool IsFirstEventBoardOn()
    {
        if (!isEventBoardFirst || !ActiveEvents.Any()) return false;
        isEventBoardFirst = false;
        return true;
    }

    /// <summary>
    /// Whether battles of this kind count for a running event of the character Rubadub (Dazo in the code).
    /// </summary>
    public bool IsDazoKindView(EventBattleKind battle) =>
        Counts(EVENT_KIND.APRIL_FOOL, event_fools_day, battle)
        || Counts(EVENT_KIND.JPN_DAZO_PRESENT, event_dazo_present, battle);

    public void SetAprilFoolEventBox(long seconds) => EndEventFoolsDayTimeBox = ServerTime.Now.AddSeconds(seconds);

    static DateTime ToUtc(string text) =>
        DateTime.Parse(text, CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal);

    /// <summary>Whether a battle counts for a present.</summary>
    bool Counts(EVENT_KIND kind, EventPresent? present, EventBattleKind battle) =>
        present?.IsFor(battle) == true && CheckEventTime(kind);

    void Init(TestLogin login)
    {
        event_list = login.event_list;
        event_word_completion_info = login.event_word_completion;
        event_play_point_completion = login.event_play_point_completion;
        event_world_clear = ParseStages(login.event_world_clear ?? "");
        event_dazo_present = login.event_dazo_present;
        ReadyEvents = login.event_ripe;
        SetFoolsDay(login.event_fools_day);
        isEventBoardFirst = true;
    }

    /// <summary>Reads all event data from a server reply.</summary>
    void Apply(HttpHandler reply)
    {
        event_list = reply.ReadOr("event_list", event_list);
        event_word_completion_info = reply.ReadOr("event_word_completion", event_word_completion_info);
        event_play_point_completion = reply.ReadOr("event_play_point_completion", event_play_point_completion);
        if (reply.ReadOr<string?>("event_world_clear", null) is { } stages) event_world_clear = ParseStages(stages);
        var foolsDay = reply.ReadOr("event_fools_day", event_fools_day);
        if (foolsDay != event_fools_day) SetFoolsDay(foolsDay);
        event_dazo_present = reply.ReadOr("event_dazo_present", event_dazo_present);
        ReadyEvents = reply.ReadOr("event_ripe", ReadyEvents);
        Told();
        NotificationBadges.Refresh("AprilFoolButton");
    }

    void SetFoolsDay(EventFoolsDay? day)
    {
        event_fools_day = day;
        if (day != null) SetAprilFoolEventBox(day.BoxSeconds);
    }

    static List<int> ParseStages(string text) =>
        [.. text.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(id => Cell.ToInt(id))];

    internal static void Register()
    {
        TestLogin.RecordsFilled += login => Instance.Init(login);
        HttpHandler.Applied += reply => Instance.Apply(reply);
    }
}
