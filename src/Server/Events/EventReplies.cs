using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Adds the state of the events to the replies to the login and to a change of day.</summary>
static class EventReplies
{
    /// <summary>
    /// Functions that return the progress in the events, by the name of their field in the reply. A result of null
    /// means that the event isn't running.
    /// </summary>
    public static IEnumerable<(string Name, Func<RequestContext, Account, object?> Of)> Counted { get; } =
    [
        ("event_word_completion", (_, account) => account.Events.Runs(EVENT_KIND.WORD) ? account.Events.Words : null),
        ("event_play_point_completion",
            (_, account) => account.Events.Runs(EVENT_KIND.JPN_WORD) ? account.Events.JpnWords : null),
        ("event_fools_day",
            (context, account) =>
                account.Events.Runs(EVENT_KIND.APRIL_FOOL) ? account.Events.FoolsDay.CreateReply(context.Now) : null),
        ("event_dazo_present",
            (_, account) => account.Events.Runs(EVENT_KIND.JPN_DAZO_PRESENT) ? account.Events.DrumPresent : null),
        ("event_world_clear", (_, account) => string.Join(',', account.Events.RewardedStages)),
        ("event_ripe", (_, account) => account.Events.GetEventsWithReward(account.Today)),
        ("event_treasure_point", (_, account) => account.Today.TreasurePoints),
    ];

    /// <summary>
    /// Extends the reply with the running events. It does so for TimeUpdate, too, because a day may begin while the
    /// game is open.
    /// </summary>
    internal static JsonObject Events(RequestContext context)
    {
        var all =
            new JsonObject { ["event_list"] = JsonSerializer.SerializeToNode(
                context.Account.Events.Running.Select(run =>
                    new EventList { id = (int)run.Kind, s_t = Midnight(run.Begins, 0),
                        e_t = Midnight(run.Ends, -1) })) };
        foreach (var (name, of) in Counted) all[name] = JsonSerializer.SerializeToNode(of(context, context.Account));
        return all;
    }

    /// <summary>Formats a time that is some seconds after the start of a day.</summary>
    static string Midnight(DateOnly date, int seconds) =>
        MessageTime.Write(date.ToDateTime(default).AddSeconds(seconds));
}
