namespace Fablemarch.Rules;

/// <summary>Row of the table "event_reward": one part of an event's reward.</summary>
/// <param name="Place">Which reward of the event it belongs to. Those of the word event begin with
/// <see cref="FirstOfWordEvent"/>.</param>
/// <param name="Kind">"gold", "chip", "ball", "ball_super", "mod", "item" or "spray".</param>
/// <param name="Thing">Id of the mod, item or spray. 0 for any of that rank.</param>
public sealed record EventReward(EVENT_KIND Event, int Place, string Kind, int Rank, int Thing, int Count)
{
    public const int FirstOfWordEvent = 10; // Number of the first reward of the word event.

    public static EventReward Read(TableReader row) =>
        new((EVENT_KIND)row.Int("event"), row.Int("place"), row.Text("kind"), row.Int("rank"), row.Int("thing"),
            row.Int("count"));
}
