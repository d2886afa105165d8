/*
 * Turns owned sprays, mods and items into chips. The three public requests differ only in the id
 * field, the store, the rank lookup, the error code and the counters they raise, and hand these to
 * TakeApart. It checks each pair of id and count, takes it from the store and adds it up, then
 * credits the chips in one sum and passes the counts per rank to the record callback.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Server;

/// <summary>Requests to convert sprays, mods and items to chips.</summary>
static class ToChipRequests
{
    public static object SprayToChip(RequestContext context)
    {
        var counts = context.Account.School;
        return TakeApart(context, Kind.Spray, "spray_id", context.Account.Sprays,
            context.Content.SprayRanks.GetValueOrDefault, (id, c) => new() { s = id, c = c }, ErrorCode.TooFewSprays,
            byRank =>
            {
                counts.NormalSpraySplitCount += byRank[0];
                counts.RareSpraySplitCount += byRank[1];
            });
    }

    public static object ModToChip(RequestContext context)
    {
        var counts = context.Account.School;
        return TakeApart(context, Kind.Mod, "mod_id", context.Account.Mods, context.Content.ModRanks.GetValueOrDefault,
            (id, c) => new() { m = id, c = c }, ErrorCode.TooFewMods,
            byRank =>
            {
                counts.NormalModSplitCount += byRank[0];
                counts.RareModSplitCount += byRank[1];
                counts.LegendaryModSplitCount += byRank[2];
            });
    }

    /// <summary>
    /// An unknown item id gets rank 0, just as a missing key does in the lookups for sprays and
    /// mods.
    /// </summary>
    public static object ItemToChip(RequestContext context)
    {
        var counts = context.Account.School;
        return TakeApart(context, Kind.Item, "item_id", context.Account.Items,
            id => context.Content.Items.GetValueOrDefault(id)?.Rank ?? 0, (id, c) => new() { i = id, c = c },
            ErrorCode.TooFewItems, byRank =>
            {
                counts.NormalItemSplitCount += byRank[0];
                counts.RareItemSplitCount += byRank[1];
            });
    }

    static JsonObject TakeApart(RequestContext context, Kind kind, string field, ItemCounts itemCounts,
        Func<int, int> rankOf, Func<int, int, ToChipInfo> tell, ErrorCode missing,
        Action<int[]> record)
    {
        string named = context.Text(field);
        // The commas determine how many ids and counts are read: "3,7,7" has two, so three of
        // each. An id named twice is taken in two steps.
        int[] ids = RequestContext.Numbers(named, named.Count(',') + 1), counts = context.Ints("count", ids.Length),
            byRank = new int[3];
        int r_chip = 0;
        foreach (var (id, count) in ids.Zip(counts))
        {
            int rank = rankOf(id), each = ChipsFor(kind, rank);
            // This must precede Take and the sums: a count of -2 would subtract chips, and a yield
            // of 0 would take things for nothing.
            if (each == 0 || count < 1) throw new RequestRefusedException(ErrorCode.Unclear);
            itemCounts.Take(id, missing, count);
            // With a yield of 5 and a count of 3, the rank's counter rises by 3 and r_chip by 15.
            byRank[rank] += count;
            r_chip += each * count;
        }
        context.Account.Earn(chip: r_chip);
        record(byRank);
        return context.WithTotals(new { r_chip, list = ids.Zip(counts, tell) });
    }
}
