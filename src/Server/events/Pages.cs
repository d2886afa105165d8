using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The events in the replies that begin a session and a day.</summary>
static class Pages
{
    [AddsTo("Login")]
    static object Events(Call call)
    {
        var fair = call.Account.Fair;
        return new
        {
            event_list = fair.Running.Select(run => new EventList { id = (int)run.Kind, s_t = Midnight(run.Begins, 0), e_t = Midnight(run.Ends, -1) }),
            event_word_completion = fair.Runs(EVENT_KIND.WORD) ? fair.Words : null,
            event_play_point_completion = fair.Runs(EVENT_KIND.JPN_WORD) ? fair.BlueHour : null,
            event_fools_day = UpsideDown(call),
            event_dazo_present = DrumPresent(call),
            event_world_clear = string.Join(',', fair.Told),
        };
    }

    [AddsTo("TimeUpdate")]
    static object Today(Call call) => new
    {
        event_treasure_point = call.Account.Today.TreasurePoints,
        event_fools_day = UpsideDown(call),
        event_dazo_present = DrumPresent(call),
    };

    static EventFoolsDay? UpsideDown(Call call) => call.Account.Fair.Runs(EVENT_KIND.APRIL_FOOL) ? call.Account.Fair.UpsideDown.Tell(call.Now) : null;

    static EventPresent? DrumPresent(Call call) => call.Account.Fair.Runs(EVENT_KIND.JPN_DAZO_PRESENT) ? call.Account.Fair.DrumPresent : null;

    static string Midnight(DateOnly date, int seconds) => Day.Text(date.ToDateTime(default).AddSeconds(seconds));
}
