using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// The mods that a hero should wear, out of those that he wears and those that the player owns. Every screen that
/// recommends mods shows this advice or a part of it, so that no two screens recommend different mods for a slot.
/// </summary>
public sealed class ModAdvice
{
    readonly HeroData hero;
    readonly ModSuitability order;

    ModAdvice(HeroData hero, IReadOnlyDictionary<int, int> owned, int copies)
    {
        (this.hero, order) = (hero, new(hero.UNIT_SCRIPT));
        var worn = hero.ModID.Select((id, place) => (Place: place, Mod: ModScript.GET(id))).ToArray();
        Array.Sort(worn, order.CompareWorn);
        int open = Enumerable.Range(0, worn.Length).Count(place => EquipmentRules.IsOpen(place, hero.Tech));
        var planned = Plan([.. worn.Take(open).Select(one => one.Mod)], owned, copies);
        Rows = [.. worn.Select((one, i) => i < open ? OpenRow(i) : new Row(one.Place, false, null, null))];

        Row OpenRow(int i)
        {
            var (place, mod) = worn[i];
            bool isUseful = planned[i] != mod || order.CanStay(mod);
            return new(place, true, mod, isUseful ? planned[i] : null);
        }
    }

    /// <summary>Advice for one mod slot.</summary>
    /// <param name="Place">Slot of the mod.</param>
    /// <param name="Better">The better mod; the current one if it should stay; null if the player has no better
    /// one.</param>
    public sealed record Row(int Place, bool IsOpen, ModScript? Now, ModScript? Better)
    {
        public bool IsChange => Better != null && Better != Now;
    }

    /// <summary>Advice for all slots: first those with mods, the most valuable first, then the empty ones.</summary>
    public IReadOnlyList<Row> Rows { get; }

    public IEnumerable<Row> Changes => Rows.Where(static row => row.IsChange);

    /// <summary>Whether one of the better mods has the effect that the hero needs most.</summary>
    public bool HasMainEffect => Changes.Any(row => order.HasMainEffect(row.Better!));

    /// <summary>
    /// Returns the advice for one of the player's heroes. Mods that the player needs for a nearly finished research
    /// stay out of it.
    /// </summary>
    /// <param name="canPay">Whether the advice may contain super mods that cost gold and chips, if the player has
    /// enough of both.</param>
    public static ModAdvice Get(HeroData hero, bool canPay = true)
    {
        var user = UserData.Instance;
        var spare = user.GetAllMods();
        foreach (var (id, count) in ResearchScript.GetReservedMods())
            if (spare.TryGetValue(id, out int owned)) spare[id] = Math.Max(0, owned - count);
        return Get(hero, spare,
            canPay ? Math.Min(user.Gold / EquipmentRules.LastSuperGold, user.Chip / EquipmentRules.LastSuperChip) : 0);
    }

    /// <param name="hero">The hero who needs advice.</param>
    /// <param name="owned">Number of copies of each mod that the player has.</param>
    /// <param name="copies">Number of super mods for which the player can pay. He pays only for the last one of a
    /// kind.</param>
    internal static ModAdvice Get(HeroData hero, IReadOnlyDictionary<int, int> owned, int copies) =>
        new(hero, owned, copies);

    /// <summary>
    /// Returns a set of five mods for the hero, in which mods that he wears or that the player could give him replace
    /// those that aren't worth more.
    /// </summary>
    public ModScript[] Complete(int[] set)
    {
        return [.. Rows.Zip(set.Select(static id => ModScript.GET(id)!), Choose)];

        ModScript Choose(Row row, ModScript recommended)
        {
            var own = row.Better ?? row.Now;
            return own != null && order.GetWorth(own) >= order.GetWorth(recommended) ? own : recommended;
        }
    }

    /// <summary>
    /// Puts the best mods into the slots that need them most. The best mod comes first, and a mod that is replaced is
    /// lost: therefore no mod of the plan would be replaced by the next advice.
    /// </summary>
    /// <param name="worn">Mods in the open slots.</param>
    ModScript?[] Plan(ModScript?[] worn, IReadOnlyDictionary<int, int> owned, int copies)
    {
        ModScript?[] planned = [.. worn];
        int supers = (hero.Tech < EquipmentRules.SecondSuperFromTech ? 1 : 2)
            - worn.Count(static mod => mod?.Rank == UIDefine.RANK.SUPER);
        foreach (var mod in order.Sort(owned))
        {
            bool isSuper = mod.Rank == UIDefine.RANK.SUPER;
            for (int left = owned[mod.ID]; left > 0 && order.AddsTo(planned, mod); left--)
            {
                bool isPaid = isSuper && left == 1;
                if ((isSuper && supers <= 0) || (isPaid && copies <= 0)) break;
                int[] places = [.. Enumerable.Range(0, worn.Length).Where(i => order.IsBetter(mod, planned[i]))];
                if (places.Length == 0) break;
                // The last of several mods of equal worth suits the hero least.
                planned[places.OrderBy(i => order.GetWorth(planned[i])).ThenBy(i => planned[i] == null ? i : -i)
                    .First()] = mod;
                if (isSuper) supers--;
                if (isPaid) copies--;
            }
        }
        return planned;
    }
}
