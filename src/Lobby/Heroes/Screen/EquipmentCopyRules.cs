using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Rules for equipping a hero with several mods at once, for example with equipment that was copied from a review.
/// </summary>
static class EquipmentCopyRules
{
    const int MostSuper = 2; // Highest number of super mods that a hero can carry.
    const int SuperRank = 70; // Rank from which a hero can carry the second super mod.

    /// <summary>Returns the copied mods by slot; 0 leaves a slot as it is.</summary>
    public static int[] Mods(RecordManager.ScanHeroData copy) => [copy.m0, copy.m1, copy.m2, copy.m3, copy.m4];

    /// <summary>
    /// Returns why the player can't use the copy, or null if he can. Possible reasons: the copy contains no equipment,
    /// he lacks a part of it, or the hero's levels are too low for two super mods.
    /// </summary>
    public static string? FaultOf(RecordManager.ScanHeroData copy, string writer)
    {
        var hero = HeroData.GET(copy.id)!;
        int[] mods = [.. Mods(copy).Where(id => id > 0)];
        if (copy.i == hero.UNIT_SCRIPT.default_item && mods.Length == 0) return Lang.MSG("SCAN_ERROR_NONE_EQUIP");
        bool hasItem = hero.Item?.ID == copy.i || Owned(copy.i, UserData.Instance.GetItemCount) > 0;
        if (!hasItem
            || Steps(copy, hero).CountBy(step => step.Mod)
                .Any(pair => Owned(pair.Key, UserData.Instance.GetModCount) < pair.Value))
        {
            return Lang.Format("SCAN_APPLY_ERROR", Lang.Escape(writer), Lang.Instance.ToHangleConsonant4(writer));
        }
        bool canHaveMost = hero.Rank >= SuperRank && hero.Tech >= EquipmentRules.SecondSuperFromTech;
        bool hasTooMany = mods.Count(IsSuper) > (canHaveMost ? MostSuper : MostSuper - 1);
        return hasTooMany ? Lang.Format("ERROR_63", Lang.Escape(writer)) : null;
    }

    /// <summary>
    /// Returns the slots that change, with their new mods. Copied mods that the hero wears already stay in their slots,
    /// because a mod that is taken off is lost. Super mods come last: the one that they replace is gone by then.
    /// </summary>
    public static List<(int Place, int Mod)> Steps(RecordManager.ScanHeroData copy, HeroData hero)
    {
        int[] mods = Mods(copy);
        var missing = mods.Where(id => id > 0).ToList();
        bool[] stays = [.. hero.ModID.Select(missing.Remove)];
        var places = Enumerable.Range(0, mods.Length).Where(place => !stays[place]).OrderBy(place => mods[place] == 0);
        return [.. places.Zip(missing).OrderBy(step => IsSuper(step.Second))];
    }

    /// <summary>
    /// Returns the super mods of which the player's last copy is needed. Equipping it costs gold and chips.
    /// </summary>
    public static List<ModScript> LastSupers(IEnumerable<int> mods)
    {
        var lastSupers = new List<ModScript>();
        foreach (var (id, needed) in mods.Where(IsSuper).CountBy(static id => id))
        {
            int owned = Owned(id, UserData.Instance.GetModCount);
            if (owned > 0 && needed >= owned) lastSupers.Add(ModScript.GET(id)!);
        }
        return lastSupers;
    }

    public static (int Gold, int Chip) PriceOf(List<ModScript> lastSupers) =>
        (lastSupers.Count * EquipmentRules.LastSuperGold, lastSupers.Count * EquipmentRules.LastSuperChip);

    /// <summary>
    /// Asks whether the player wants to pay for those super mods of which he needs the last copy. If there is none, the
    /// mods are equipped without a question. If he can't pay, a message says so.
    /// </summary>
    /// <param name="equip">Equips all the mods.</param>
    /// <param name="decline">Called if the player can't or doesn't want to pay.</param>
    public static void AskPrice(IEnumerable<int> mods, Action equip, Action? decline = null)
    {
        var last = LastSupers(mods);
        var (gold, chip) = PriceOf(last);
        if (last.Count == 0) equip();
        else if (gold > UserData.Instance.Gold || chip > UserData.Instance.Chip)
        {
            PopupMessage.NOT_ENOUGH_GOLD_CHIP(gold > UserData.Instance.Gold ? gold : 0,
                chip > UserData.Instance.Chip ? chip : 0);
            decline?.Invoke();
        }
        else
            PopupMessage.QUESTION(null, "",
                string.Join('\n', last.Select(mod => Lang.Format("MOD_EQUIP_SUPER", mod.GetNameWithColor()))), "", true,
                equip, decline);
    }

    public static bool IsValuable(HeroData hero) =>
        hero.Item is { Rank: >= UIDefine.RANK.LEGENDARY }
        || hero.ModID.Any(id => ModScript.GET(id) is { Rank: >= UIDefine.RANK.LEGENDARY });

    static bool IsSuper(int mod) => ModScript.GET(mod) is { Rank: UIDefine.RANK.SUPER };

    delegate bool Count(int id, out int count);

    static int Owned(int id, Count count) => count(id, out int owned) ? owned : 0;
}
