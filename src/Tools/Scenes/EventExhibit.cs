/*
 * Opens the page of one event with sample progress in a chosen state. Open prepares the popups'
 * parent and the settings, and Show does the rest: it fills the shared EventRecord and the won
 * stages, opens the page, and then passes data to whichever event manager is present. The record
 * must be filled before SetEvent. Managers are fetched after it, when the page exists.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Tools;

public sealed class EventExhibit : Exhibit
{
    /// <summary>How far the player is in the event that is shown.</summary>
    public enum State { fresh, half, ripe, taken, over }

    /// <summary>Every event that has a page.</summary>
    public static IReadOnlyList<EVENT_KIND> Kinds =>
        [.. Enum.GetValues<EVENT_KIND>().Where(kind => kind != EVENT_KIND.NONE)];

    public override string About => "the page of an event: event=12, state=fresh, half, ripe, taken or over";

    public override float Moment => 2.5f;

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        OpenPopups();
        var kind = (EVENT_KIND)(int)settings.Number("event", 3);
        // A number that is no event with a page falls back to the first kind.
        Show(loop, Kinds.Contains(kind) ? kind : Kinds[0],
            settings.Choice("state", State.half));
        ScriptedTaps.Follow(loop, settings);
    }

    /// <summary>Creates the lobby's parent object for popups.</summary>
    internal static void OpenPopups()
    {
        GameMaster.Instance.LoadedScene = GameMaster.SceneType.UIFLOW;
        // Copies the parent when there is none yet, so repeated calls don't stack a second one.
        if (UIPopupManager.GET_TRANSFORM() == null)
            Resources.Load<SceneObject>("lobby/ui/popups")!.Copy().Active = true;
    }

    /// <summary>Opens the page of an event, with two other events beside it.</summary>
    public static void Show(Loop loop, EVENT_KIND kind, State state)
    {
        var events = EventRecord.Instance;
        var now = loop.Clock.Utc;
        string Text(double days) =>
            now.AddDays(days).ToString("yyyy-MM-dd HH:mm:ss", System.Globalization.CultureInfo.InvariantCulture);
        EVENT_KIND[] others = [EVENT_KIND.MONITORING_ROBOT, EVENT_KIND.JPN_WORLD_CLEAR, EVENT_KIND.BINGO];
        // Puts the shown event first. Three candidates are enough for two neighbours even if one
        // of them is the shown event: BINGO gets the robot and the world clear beside it.
        events.event_list = [.. others.Where(other => other != kind).Take(2).Prepend(kind).Select(Describe)];
        EventList Describe(EVENT_KIND one)
        {
            // In the state over, the shown event ended a day ago, while its neighbours still have
            // 4.3 days.
            double daysLeft = one == kind && state == State.over ? -1 : 4.3;
            return new() { id = (int)one, s_t = Text(-2), e_t = Text(daysLeft) };
        }
        // taken and over share the last case.
        var words = state switch
        {
            State.fresh => new EventWordCompletionInfo(),
            State.half =>
                new() { Points = 2, Parcels = 11, Rewarded = [0], WorldToday = 5, LeagueToday = 3, DefenceToday = 3 },
            State.ripe =>
                new() { Points = 9, Parcels = 20, WorldToday = 5, LeagueToday = 5, DefenceToday = 3, SummonToday = 3 },
            _ => new() { Parcels = 23, Rewarded = [0, 1, 2], WorldToday = 6 },
        };
        (events.event_word_completion_info, events.event_play_point_completion) = (words, words);
        // The states from ripe on have the full number of plays; what tells taken apart from ripe
        // is the flag below.
        var plays = state switch { State.fresh => 0, State.half => 3, _ => EventPresent.PLAYS };
        var taken = state == State.taken;
        events.event_fools_day = new() { Kind = (int)EventBattleKind.League, Played = plays, IsTaken = taken };
        events.event_dazo_present = new() { Kind = (int)EventBattleKind.World, Played = plays, IsTaken = taken };
        // Lists the rewards already collected. For ripe it stays empty although the stages are
        // won, so that rewards are there to collect.
        events.event_world_clear = state switch
        {
            State.taken => [.. Enumerable.Range(1, WorldClearPresent.All.Count)],
            State.half => [1, 2],
            _ => [],
        };
        events.ReadyEvents = state == State.ripe ? [(int)kind] : [];
        // For fresh the loop below doesn't run. half wins four stages but lists two rewards as
        // collected, so it shows both kinds.
        int won = state switch { State.fresh => 0, State.half => 4, _ => WorldClearPresent.All.Count };
        for (int stage = 1; stage <= won; stage++) UserData.Instance.SetStageNow(stage, 4);

        EventPopupManager.SetEvent(kind);
        // Uses the order of State as a number from fresh = 0 to over = 4, so reordering its
        // members changes the sample values below. half gives the trade 1,450 points, and ripe
        // gives the treasure hunt 1,080.
        int step = (int)state;
        // Each of these managers may be absent, as the opened page belongs to one event; the null
        // checks skip the others.
        loop.Scenes.Get<JoeTradeEventManager>()?.Show(new JoesDealMain
        {
            point = step * 1450, idx4 = state == State.taken ? 20 : step, idx5 = step * 5, idx6 = 0
        });
        loop.Scenes.Get<TreasureHuntEventManager>()?.Show(new TreasureHuntMain
        {
            point = step * 540, reward1 = step is 1 or 3, reward2 = step == 3, reward3 = step == 3
        });
        loop.Scenes.Get<MonitoringRobotEventManager>()?.Show(new EventSurveillanceRobot
        {
            time = step * 34 * 60, reward = step switch { 1 => 2, 3 => 6, _ => 0 }
        });
        // The used points match the cells at two for each Y: five give 10 and nine give 18. Keep
        // them in step when changing the cells.
        var (used, cells, lines) = state switch
        {
            State.half => (10, "Y,N,Y,Y,Y,Y,N,N,N", "5"),
            State.taken => (18, "Y,Y,Y,Y,Y,Y,Y,Y,Y", "1,2,3,4,5,6"),
            _ => (0, "N,N,N,N,N,N,N,N,N", "0"),
        };
        loop.Scenes.Get<BingoEventManager>()?.Show(new EventBingoMain
        {
            point = 5 + step * 9,
            use_point = used,
            blank = cells,
            blank_reward_kind = "g,c,g,c,g,c,g,c,g",
            blank_reward_value = "2000,15,3000,20,5000,20,3000,15,2000",
            line_reward = "1,2,3,4,5,6",
            complete = lines,
        });
    }
}
