/*
 * Caps the end times stored in an account at the current time plus the longest wait that the rules
 * grant, and leaves earlier ones as they are. Dates go through the local function Within, while
 * explorations and mod decryptions are compared as Unix seconds. The account is changed in place,
 * so a second call at the same moment alters nothing more.
 */
using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Shortens stored waiting times that are longer than the rules allow. They were saved while the machine's clock was
/// ahead.
/// </summary>
static class WaitLimits
{
    public static void Check(Account account, DateTime now, GameContent content)
    {
        var work = account.Work;
        var ship = account.TreasureShip;
        var treasureShipContent = content.Events.ship;
        account.NextTimeBox = Within(account.NextTimeBox, TimeSpan.FromHours(content.Economy.time_box.hours));
        account.Events.FoolsDay.BoxAt =
            Within(account.Events.FoolsDay.BoxAt, TimeSpan.FromHours(content.Events.box_hours));
        ship.NetEnds = Within(ship.NetEnds, TimeSpan.FromDays(treasureShipContent.hold_days));
        ship.DealEnds = Within(ship.DealEnds, TimeSpan.FromDays(treasureShipContent.trade_days));
        // Without a second argument the limit is zero: these moments may not lie in the future,
        // and one that does becomes now.
        account.LeftClan = Within(account.LeftClan);
        account.LastHeroReview = Within(account.LastHeroReview);
        account.LastLineupReview = Within(account.LastLineupReview);
        if (account.Conquest is { End: { } end } conquest)
            conquest.End = Within(end, TimeSpan.FromSeconds(ConquestRanks.Length));
        long unix = new DateTimeOffset(now).ToUnixTimeSeconds();
        // The end is stored as text in Unix seconds. At 1,000 with a 2-hour exploration the limit
        // is 8,200, so 9,000 becomes 8,200.
        for (int slot = 0; slot < work.exploration_time.Length; slot++)
            if (unix + work.exploration_hour[slot] * 3600 is var longest
                && long.Parse(work.exploration_time[slot], CultureInfo.InvariantCulture) > longest)
            {
                work.exploration_time[slot] = longest.ToString(CultureInfo.InvariantCulture);
            }
        var slots = new ModDecryptionSlots(account.Tombstone);
        // Only the ready time is replaced; the mod stays in its slot.
        foreach (int rank in (ReadOnlySpan<int>)[Rarity.Legendary, Rarity.Super])
            if (slots[rank] is var (mod, ready) && ready > unix + ModDecryption.Time(rank))
                slots[rank] = (mod, unix + ModDecryption.Time(rank));

        DateTime Within(DateTime end, TimeSpan longest = default) => end > now + longest ? now + longest : end;
    }
}
