using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>What a hero wears, and what would be better, out of what the player owns. No copy is promised to two places.</summary>
public sealed class ModAdvice
{
    readonly HeroData hero;
    readonly IReadOnlyDictionary<int, int> owned;
    readonly List<Row> rows = [];
    readonly (int Place, ModScript? Mod)[] worn;
    readonly ModOrder order;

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

    void Choose()
    {
        var candidates = new Queue<(ModScript Mod, int Count)>(order.Suiting(owned).Select(mod => (mod, owned[mod.ID])));
        int supers = hero.Tech < Equipping.SecondSuperFromSkill ? 1 : 2, used = 0;
        for (int i = 0; i < worn.Length; i++)
        {
            var (place, now) = worn[i];
            if (!Equipping.IsOpen(i, hero.Tech))
            {
                rows.Add(new(place, false, null, null));
                continue;
            }
            if (now?.Rank == UIDefine.RANK.SUPER)
            {
                supers--;
                rows.Add(new(place, true, now, null)); // Nothing is better.
                continue;
            }
            while (candidates.TryPeek(out var next) && !Suits(next.Mod, now, supers))
            {
                candidates.Dequeue();
                used = 0;
            }
            var better = candidates.TryPeek(out var best) && IsBetter(best.Mod, now) ? best.Mod : null;
            rows.Add(new(place, true, now, better));
            if (better == null) continue;
            if (better.Rank == UIDefine.RANK.SUPER) supers--;
            if (++used < best.Count) continue;
            candidates.Dequeue();
            used = 0;
        }
    }

    void Compare(int[] set)
    {
        int open = Enumerable.Range(0, worn.Length).Count(place => Equipping.IsOpen(place, hero.Tech));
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

    /// <summary>What is taken off is spent: nobody gives a legendary one for another, unless it does nothing for him.</summary>
    bool IsBetter(ModScript mod, ModScript? now) =>
        now?.Helps(hero.UNIT_SCRIPT.race) != true || mod.Rank > now.Rank
        || (mod.Rank == now.Rank && now.Rank < UIDefine.RANK.LEGENDARY && order.Compare(now, mod) > 0);
}
