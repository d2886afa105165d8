/*
 * Turns dyes, bookmarks and weapons into chips. The three public methods differ only in the stock,
 * the rank lookup, the error code and the counters they pass to Take, which does the work for all
 * of them. Take gathers how many were taken apart in gone, indexed by rank, and hands it to the
 * record callback, which adds it to the counters in account.School.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using static Fablemarch.Rules.Unravelling;

namespace Fablemarch.Server;

/// <summary>Things are taken apart for chips, which players call buttons.</summary>
[Answers("Game")]
static class Unravel
{
    public static object SprayToChip(Call call)
    {
        var counts = call.Account.School;
        return Take(call, Kind.Spray, "spray_id", call.Account.Sprays, call.World.SprayRanks.GetValueOrDefault, (id, c) => new() { s = id, c = c },
            ErrorCode.TooLittleDye,
            gone =>
            {
                // The index is the rank: place 0 holds the normal ones, place 1 the rare ones.
                counts.NormalSpraySplitCount += gone[0];
                counts.RareSpraySplitCount += gone[1];
            });
    }

    public static object ModToChip(Call call)
    {
        var counts = call.Account.School;
        return Take(call, Kind.Mod, "mod_id", call.Account.Mods, call.World.ModRanks.GetValueOrDefault, (id, c) => new() { m = id, c = c },
            ErrorCode.TooFewBookmarks,
            gone =>
            {
                counts.NormalModSplitCount += gone[0];
                counts.RareModSplitCount += gone[1];
                counts.LegendaryModSplitCount += gone[2];
            });
    }

    public static object ItemToChip(Call call)
    {
        var counts = call.Account.School;
        // An id without a row counts as rank 0 instead of throwing, as GetValueOrDefault does for
        // dyes and bookmarks. Whether the player has such a thing is then left to stock.Take.
        return Take(call, Kind.Item, "item_id", call.Account.Items, id => call.World.Items.GetValueOrDefault(id)?.Rank ?? 0,
            (id, c) => new() { i = id, c = c }, ErrorCode.TooFewWeapons,
            gone =>
            {
                counts.NormalItemSplitCount += gone[0];
                counts.RareItemSplitCount += gone[1];
            });
    }

    static JsonObject Take(Call call, Kind kind, string field, Stock stock, Func<int, int> rankOf, Func<int, int, UnravelledInfo> tell, ErrorCode missing,
        Action<int[]> record)
    {
        string named = call.Text(field);
        // The number of ids is the number of commas plus one, so "12,40,7" gives three. The counts
        // are read with that same length, because Zip pairs them by position and would silently
        // drop what is left over on the longer side.
        int[] ids = Call.Numbers(named, named.Count(',') + 1), counts = call.Ints("count", ids.Length), gone = new int[3];
        int r_chip = 0;
        foreach (var (id, count) in ids.Zip(counts))
        {
            int rank = rankOf(id), each = ButtonsFor(kind, rank);
            // A rank that yields no buttons is refused, and so is a count below 1. This stands
            // before stock.Take, so neither a zero nor a negative count reaches the stock or the
            // sum.
            if (each == 0 || count < 1) throw new Refusal(ErrorCode.Unclear);
            stock.Take(id, missing, count);
            gone[rank] += count;
            // Three things worth 5 and two worth 10 make 3 * 5 + 2 * 10 = 35 chips. An id that is
            // named twice is simply taken twice.
            r_chip += each * count;
        }
        // This is reached only when no pair was refused, so chips and counters stand for the whole
        // request.
        call.Account.Chip += r_chip;
        record(gone);
        return call.WithTotals(new { r_chip, list = ids.Zip(counts, tell) });
    }
}
