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

    /// <summary>When the box of the Upside-Down Day opens again, in universal time.</summary>
    public DateTime EndEventFoolsDayTimeBox { get; private set; }

    /// <summary>What runs now, in the order of the schedule.</summary>
    public IEnumerable<EVENT_KIND> Now => event_list.Select(entry => (EVENT_KIND)entry.id).Distinct().Where(CheckEventTime);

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
    public bool IsFirstEventBoardOn()
    {
        if (!isEventBoardFirst || !Now.Any()) return false;
        isEventBoardFirst = false;
        return true;
    }

    /// <summary>A hub shows Rubadub upside down while its battles count.</summary>
    public bool IsDazoKindView(EventBattle battle) => Counts(EVENT_KIND.APRIL_FOOL, event_fools_day, battle) || Counts(EVENT_KIND.JPN_DAZO_PRESENT, event_dazo_present, battle);

    public void SetAprilFoolEventBox(long seconds) => EndEventFoolsDayTimeBox = ServerTime.Now.AddSeconds(seconds);

    void Count(EventBattle battle)
    {
        event_word_completion_info?.Add(battle);
        event_play_point_completion?.Add(battle);
        event_fools_day?.Add(battle, UserRecord.Instance.DailyDefence);
        event_dazo_present?.Add(battle, UserRecord.Instance.DailyDefence);
    }

    /// <summary>The server counts each log that it accepts, and so does the game.</summary>
    static EventBattle BattleOf(HttpHandler reply) => reply.GetType().Name switch
    {
        "StageEnd" => EventBattle.World,
        "LeagueEnd" => EventBattle.League,
        "SummonEnd" => EventBattle.Summon,
        "DefenceEnd" => EventBattle.Defence,
        _ => EventBattle.None,
    };

    static DateTime ToUtc(string text) => DateTime.Parse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal);

    bool Counts(EVENT_KIND kind, EventPresent? present, EventBattle battle) => present?.IsFor(battle) == true && CheckEventTime(kind);

    void Init(TestLogin login)
    {
        event_list = login.event_list;
        (event_word_completion_info, event_play_point_completion) = (login.event_word_completion, login.event_play_point_completion);
        event_world_clear = [.. (login.event_world_clear ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(id => Cell.ToInt(id))];
        SetPresents(login.event_fools_day, login.event_dazo_present);
        isEventBoardFirst = true;
    }

    void BeginDay(TimeUpdate day)
    {
        event_word_completion_info?.BeginDay();
        event_play_point_completion?.BeginDay();
        SetPresents(day.event_fools_day, day.event_dazo_present);
    }

    void SetPresents(EventFoolsDay? foolsDay, EventPresent? dazoPresent)
    {
        (event_fools_day, event_dazo_present) = (foolsDay, dazoPresent);
        if (foolsDay != null) SetAprilFoolEventBox(foolsDay.p_t);
    }

    [Attaches]
    static void Attach()
    {
        TestLogin.RecordsFilled += login => Instance.Init(login);
        TimeUpdate.DayChanged += day => Instance.BeginDay(day);
        HttpHandler.Applied += reply =>
        {
            if (BattleOf(reply) is not EventBattle.None and var battle) Instance.Count(battle);
        };
    }
}
