using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>What a hero wears, and what would be better, out of what the player owns. No copy is promised to two places.</summary>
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

    /// <param name="Place">Where it is worn.</param>
    /// <param name="Better">None where nothing better is at hand; the same where it suits.</param>
    public sealed record Row(int Place, bool IsOpen, ModScript? Now, ModScript? Better)
    {
        public bool IsChange => Better != null && Better != Now;
    }

    public IReadOnlyList<Row> Rows => rows;

    public bool HasChanges => rows.Exists(row => row.IsChange);

    /// <summary>The adviser's own choice.</summary>
    public static ModAdvice Choose(HeroData hero, IReadOnlyDictionary<int, int> owned)
    {
        var advice = new ModAdvice(hero, owned);
        advice.Choose();
        return advice;
    }

    /// <summary>A set by hand: one bookmark for each place.</summary>
    public static ModAdvice Compare(HeroData hero, IReadOnlyDictionary<int, int> owned, int[] set)
    {
        var advice = new ModAdvice(hero, owned);
        advice.Compare(set);
        return advice;
    }

    /// <summary>What comes off is spent: the best goes where least is lost.</summary>
    void Choose()
    {
        var left = order.Suiting(owned).Select(mod => (Mod: mod, Count: owned[mod.ID])).ToList();
        int open = Enumerable.Range(0, worn.Length).Count(place => EquipmentRules.IsOpen(place, hero.Tech));
        int supers = (hero.Tech < EquipmentRules.SecondSuperFromSkill ? 1 : 2) - worn.Take(open).Count(one => one.Mod?.Rank == UIDefine.RANK.SUPER);
        var better = new ModScript?[worn.Length];
        int[] poorestFirst = [.. Enumerable.Range(0, open).OrderBy(i => Worth(worn[i].Mod)).ThenBy(i => worn[i].Mod == null ? i : -i)];
        foreach (int i in poorestFirst)
        {
            var now = worn[i].Mod;
            int at = left.FindIndex(one => Suits(one.Mod, now, supers) && IsBetter(one.Mod, now));
            if (at < 0) continue;
            var (mod, count) = left[at];
            // Only a super one could stand here: it takes the place of something poorer, whatever was meant for that.
            int place = Worth(now) < (int)UIDefine.RANK.LEGENDARY ? i
                : poorestFirst.FirstOrDefault(other => Worth(worn[other].Mod) < Worth(now) && better[other]?.Rank != UIDefine.RANK.SUPER, i);
            better[place] = mod;
            if (mod.Rank == UIDefine.RANK.SUPER) supers--;
            if (count > 1) left[at] = (mod, count - 1);
            else left.RemoveAt(at);
        }
        rows.AddRange(worn.Select((one, i) => new Row(one.Place, i < open, i < open ? one.Mod : null, better[i])));
    }

    void Compare(int[] set)
    {
        int open = Enumerable.Range(0, worn.Length).Count(place => EquipmentRules.IsOpen(place, hero.Tech));
        var wanted = set.ToList();
        // He keeps it where it is: taken off it would be spent.
        bool[] suits = [.. worn.Select((one, i) => i < open && one.Mod != null && wanted.Remove(one.Mod.ID))];
        var promised = new Dictionary<int, int>();
        for (int i = 0; i < worn.Length; i++)
        {
            var (place, now) = worn[i];
            int id = i >= open || suits[i] ? 0 : wanted[0];
            if (id != 0) wanted.RemoveAt(0);
            bool isAtHand = id != 0 && (promised[id] = promised.GetValueOrDefault(id) + 1) <= owned.GetValueOrDefault(id);
            rows.Add(new(place, i < open, i < open ? now : null, suits[i] ? now : isAtHand ? ModScript.GET(id) : null));
        }
    }

    /// <summary>Once he may have no further super one, he gets what does something else than that which he wears there.</summary>
    static bool Suits(ModScript mod, ModScript? now, int supers) =>
        supers > 0 || (mod.Rank != UIDefine.RANK.SUPER && (now == null || mod.GetDivision() != now.GetDivision()));

    /// <summary>Nobody gives a legendary one for another, or any for its like, unless it does nothing for him. Nothing is better than a super one.</summary>
    bool IsBetter(ModScript mod, ModScript? now) =>
        Worth(now) < 0 || mod.Rank > now!.Rank
        || (mod.Rank == now.Rank && now.Rank < UIDefine.RANK.LEGENDARY && mod.GetDivision() != now.GetDivision() && order.Compare(now, mod) > 0);

    /// <summary>Below 0 for an empty place, and for what does nothing for him; a super one stays all the same.</summary>
    int Worth(ModScript? now) => now != null && (now.Rank == UIDefine.RANK.SUPER || now.Helps(hero.UNIT_SCRIPT.race)) ? (int)now.Rank : -1;
}
