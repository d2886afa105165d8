/*
 * Caps the end times kept in an account at now plus the longest that each wait can take, and
 * writes them back in place. Earlier times, past ones included, stay as they are, so a second run
 * with the same now changes nothing. Dates go through Within; explorations and lamps are compared
 * in Unix seconds.
 */
using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What an account waits for never lasts longer than it takes: who has begun it while this
/// machine's clock ran ahead would wait until the clock is there again.</summary>
static class Waits
{
    public static void Check(Account account, DateTime now, World world)
    {
        var (work, ship, fleet) = (account.Work, account.Ship, world.Events.ship);
        account.SnackRipe = Within(account.SnackRipe, TimeSpan.FromHours(world.Economy.time_box.hours));
        account.Fair.UpsideDown.BoxAt = Within(account.Fair.UpsideDown.BoxAt, TimeSpan.FromHours(world.Events.box_hours));
        (ship.NetEnds, ship.DealEnds) = (Within(ship.NetEnds, TimeSpan.FromDays(fleet.hold_days)), Within(ship.DealEnds, TimeSpan.FromDays(fleet.trade_days)));
        (account.LeftCompany, account.WroteOfHero, account.WroteOfFive) =
            (Within(account.LeftCompany), Within(account.WroteOfHero), Within(account.WroteOfFive));
        if (account.March is { End: { } end } march) march.End = Within(end, TimeSpan.FromSeconds(MarchClasses.Length));
        long unix = new DateTimeOffset(now).ToUnixTimeSeconds();
        // An exploration of 2 hours can end at unix + 7200 at the latest. The stored text must be
        // a number, or Parse throws.
        for (int slot = 0; slot < work.exploration_time.Length; slot++)
            if (unix + work.exploration_hour[slot] * 3600 is var longest && long.Parse(work.exploration_time[slot], CultureInfo.InvariantCulture) > longest)
                work.exploration_time[slot] = longest.ToString(CultureInfo.InvariantCulture);
        // Setting a lamp writes through to the account's Tombstone.
        var lamps = new Lamps(account.Tombstone);
        foreach (int rank in (ReadOnlySpan<int>)[Rarity.Legendary, Rarity.Super])
            if (lamps[rank] is var (mod, ready) && ready > unix + Reading.Time(rank)) lamps[rank] = (mod, unix + Reading.Time(rank));

        // Without a longest wait the limit is now itself, so a moment in the future is drawn back
        // to the present.
        DateTime Within(DateTime end, TimeSpan longest = default) => end > now + longest ? now + longest : end;
    }
}
