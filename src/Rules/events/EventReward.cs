namespace Fablemarch.Rules;

/// <summary>A part of what an event gives, see the table "event_reward".</summary>
/// <param name="Place">Which parcel, milestone or ware of the event; its words are 10 to 12.</param>
/// <param name="Kind">gold, chip, ball, ball_super, mod, item or spray.</param>
/// <param name="Thing">A certain one; 0 for any of that rank.</param>
public sealed record EventReward(EVENT_KIND Event, int Place, string Kind, int Rank, int Thing, int Count)
{
    public const int Words = 10;

    public static EventReward Read(TableReader row) =>
        new((EVENT_KIND)row.Int("event"), row.Int("place"), row.Text("kind"), row.Int("rank"), row.Int("thing"), row.Int("count"));
}
