using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Compares a hero's mods with better ones that the player owns. Each copy of a mod is recommended for only one slot.</summary>
public sealed class ModAdvice
{
    readonly HeroData hero;
    readonly IReadOnlyDictionary<int, int> owned;
    readonly List<Row> rows = [];
    readonly (int Place, ModScript? Mod)[] worn;
    readonly ModSuitability order;

    ModAdvice(HeroData hero, IReadOnlyDictionary<int, int> owned)
    {
        (this.hero, this.owned, order) = (hero, owned, new(hero.UNIT_SCRIPT));
        worn = [.. hero.ModID.Select((id, place) => (place, ModScript.GET(id)))];
        Array.Sort(worn, order.CompareWorn);
    }

    /// <summary>Advice for one mod slot.</summary>
    /// <param name="Place">Slot of the mod.</param>
    /// <param name="Better">The better mod; the current one if it belongs to the recommended set; null if the player has no better one.</param>
    public sealed record Row(int Place, bool IsOpen, ModScript? Now, ModScript? Better)
    {
        public bool IsChange => Better != null && Better != Now;
    }

    public IReadOnlyList<Row> Rows => rows;

    public bool HasChanges => rows.Exists(row => row.IsChange);

    /// <summary>Recommends the best mods out of those that the player owns.</summary>
    public static ModAdvice Choose(HeroData hero, IReadOnlyDictionary<int, int> owned)
    {
        var advice = new ModAdvice(hero, owned);
        advice.Choose();
        return advice;
    }

    /// <summary>Compares the hero's mods with a given set, which has one mod for each slot.</summary>
    public static ModAdvice Compare(HeroData hero, IReadOnlyDictionary<int, int> owned, int[] set)
    {
        var advice = new ModAdvice(hero, owned);
        advice.Compare(set);
        return advice;
    }

    /// <summary>
    /// Finds better mods. A mod that is replaced is lost, so the search is repeated until no recommended mod would be replaced by the
    /// next recommendation.
    /// </summary>
    void Choose()
    {
        int open = Enumerable.Range(0, worn.Length).Count(place => EquipmentRules.IsOpen(place, hero.Tech));
        ModScript?[] planned = [.. worn.Select(one => one.Mod)];
        var left = owned.ToDictionary();
        while (Improve(planned, open, left)) ;
        rows.AddRange(worn.Select((one, i) => new Row(one.Place, i < open, i < open ? one.Mod : null, planned[i] == one.Mod ? null : planned[i])));
    }

    /// <summary>Puts better mods into the plan, the best into the slots whose mods are worth least. Returns whether it has found any.</summary>
    /// <param name="left">Number of copies of each mod that are not in the plan.</param>
    bool Improve(ModScript?[] planned, int open, Dictionary<int, int> left)
    {
        var free = order.Suiting(left).Select(mod => (Mod: mod, Count: left[mod.ID])).ToList();
        int supers = (hero.Tech < EquipmentRules.SecondSuperFromSkill ? 1 : 2) - planned.Take(open).Count(mod => mod?.Rank == UIDefine.RANK.SUPER);
        var better = new ModScript?[planned.Length];
        int[] poorestFirst = [.. Enumerable.Range(0, open).OrderBy(i => Worth(planned[i])).ThenBy(i => planned[i] == null ? i : -i)];
        foreach (int i in poorestFirst)
        {
            var now = planned[i];
            int at = free.FindIndex(one => Suits(one.Mod, now, supers) && IsBetter(one.Mod, now));
            if (at < 0) continue;
            var (mod, count) = free[at];
            // Only a super mod can replace a legendary one. It goes into a slot with a less valuable mod instead, even if another mod was planned for
            // that slot.
            int place = Worth(now) < (int)UIDefine.RANK.LEGENDARY ? i
                : poorestFirst.FirstOrDefault(other => Worth(planned[other]) < Worth(now) && better[other]?.Rank != UIDefine.RANK.SUPER, i);
            better[place] = mod;
            if (mod.Rank == UIDefine.RANK.SUPER) supers--;
            if (count > 1) free[at] = (mod, count - 1);
            else free.RemoveAt(at);
        }
        for (int i = 0; i < planned.Length; i++)
        {
            if (better[i] is not { } mod) continue;
            if (planned[i] is { } before && before != worn[i].Mod) left[before.ID]++;
            left[mod.ID]--;
            planned[i] = mod;
        }
        return Array.Exists(better, static mod => mod != null);
    }

    /// <summary>Fills in the rows with the current and the better mods.</summary>
    void Compare(int[] set)
    {
        int open = Enumerable.Range(0, worn.Length).Count(place => EquipmentRules.IsOpen(place, hero.Tech));
        var wanted = set.ToList();
        // Mods of the set that the hero wears already stay in their slots, because a mod that is taken off is lost.
        bool[] suits = [.. worn.Select((one, i) => i < open && one.Mod != null && wanted.Remove(one.Mod.ID))];
        var promised = new Dictionary<int, int>();
        for (int i = 0; i < worn.Length; i++)
        {
            var (place, mod) = worn[i];
            int id = i >= open || suits[i] ? 0 : wanted[0];
            if (id != 0) wanted.RemoveAt(0);
            bool isAtHand = id != 0 && (promised[id] = promised.GetValueOrDefault(id) + 1) <= owned.GetValueOrDefault(id);
            var better = isAtHand ? ModScript.GET(id) : null;
            if (mod != null && better?.Rank < mod.Rank) better = null; // The rarer one would be lost.
            rows.Add(new(place, i < open, i < open ? mod : null, suits[i] ? mod : better));
        }
    }

    /// <summary>
    /// Whether a mod may replace the current one. A hero who can't wear another super mod gets only other mods, and only with another effect than the
    /// current one.
    /// </summary>
    static bool Suits(ModScript mod, ModScript? now, int supers) =>
        supers > 0 || (mod.Rank != UIDefine.RANK.SUPER && (now == null || mod.GetDivision() != now.GetDivision()));

    /// <summary>
    /// Whether a mod is worth replacing the current one: because the slot is empty, the current mod doesn't help the hero, or the new one has a
    /// higher rank. Below the legendary rank, the effect matters more: it must suit the hero as well, or better if the rank is equal.
    /// </summary>
    bool IsBetter(ModScript mod, ModScript? now)
    {
        if (Worth(now) < 0) return true;
        if (mod.Rank < now!.Rank) return false;
        if (mod.Rank >= UIDefine.RANK.LEGENDARY) return mod.Rank > now.Rank;
        return order.Compare(now, mod) > 0 && (mod.Rank > now.Rank || mod.GetDivision() != now.GetDivision());
    }

    /// <summary>
    /// Returns the rank of a mod; -1 for an empty slot and for a mod that doesn't help the hero. For a super mod, always returns its
    /// rank.
    /// </summary>
    int Worth(ModScript? now) => now != null && (now.Rank == UIDefine.RANK.SUPER || now.Helps(hero.UNIT_SCRIPT.race)) ? (int)now.Rank : -1;
}
