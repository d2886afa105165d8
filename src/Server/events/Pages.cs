using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The events in the replies that begin a session and a day.</summary>
static class Pages
{
    /// <summary>What is counted in them, by the names of the login's reply. Nothing of those that do not run.</summary>
    public static IEnumerable<(string Name, Func<Call, Account, object?> Of)> Counted { get; } =
    [
        ("event_word_completion", (_, account) => account.Fair.Runs(EVENT_KIND.WORD) ? account.Fair.Words : null),
        ("event_play_point_completion", (_, account) => account.Fair.Runs(EVENT_KIND.JPN_WORD) ? account.Fair.BlueHour : null),
        ("event_fools_day", (call, account) => account.Fair.Runs(EVENT_KIND.APRIL_FOOL) ? account.Fair.UpsideDown.Tell(call.Now) : null),
        ("event_dazo_present", (_, account) => account.Fair.Runs(EVENT_KIND.JPN_DAZO_PRESENT) ? account.Fair.DrumPresent : null),
        ("event_world_clear", (_, account) => string.Join(',', account.Fair.Told)),
        ("event_ripe", (_, account) => account.Fair.Ripe(account.Today)),
        ("event_treasure_point", (_, account) => account.Today.TreasurePoints),
    ];

    /// <summary>A day may begin while the game is open.</summary>
    [AddsTo("Login")]
    [AddsTo("TimeUpdate")]
    static JsonObject Events(Call call)
    {
        var all = new JsonObject { ["event_list"] = JsonSerializer.SerializeToNode(call.Account.Fair.Running.Select(run =>
            new EventList { id = (int)run.Kind, s_t = Midnight(run.Begins, 0), e_t = Midnight(run.Ends, -1) })) };
        foreach (var (name, of) in Counted) all[name] = JsonSerializer.SerializeToNode(of(call, call.Account));
        return all;
    }

    static string Midnight(DateOnly date, int seconds) => Day.Text(date.ToDateTime(default).AddSeconds(seconds));
}
