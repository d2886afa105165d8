using Fablemarch.Rules;
using static Fablemarch.Rules.MixRules;

namespace Fablemarch.Lobby;

/// <summary>
/// Name and picture of a mod, an item or a hero that can be combined. Static methods find what the player can combine.
/// </summary>
readonly record struct MixCandidate(string Name, Sprite? Picture)
{
    public static MixCandidate Of(Kind kind, int id)
    {
        switch (kind)
        {
            case Kind.Mod:
                var mod = ModScript.GET(id)!;
                return new(mod.GetNameWithColor(), mod.GetImage());
            case Kind.Item:
                var item = ItemScript.GET(id)!;
                return new(item.GetNameWithGrade(), item.GetImage());
            default:
                var hero = StageUnitScript.GET(id)!;
                return new(hero.name, HeroFace.GET_FACE_SPRITE(hero.template));
        }
    }

    /// <summary>
    /// Returns the mods, items or heroes that the player can combine. Locked equipment is left out, and so are heroes
    /// who are exploring or in a lineup.
    /// </summary>
    public static List<SelectedStack> Offered(Kind kind)
    {
        var offered = kind switch { Kind.Mod => OfferedMods(), Kind.Item => OfferedItems(), _ => OfferedHeroes() };
        return [.. offered];
    }

    static IEnumerable<SelectedStack> OfferedMods() =>
        from pair in UserData.Instance.GetAllMods()
        let mod = ModScript.GET(pair.Key)!
        where Takes(Kind.Mod, (int)mod.Rank) && !RecordManager.Instance.IsLockItem(RecordManager.Kind.Mod, mod.ID)
        orderby pair.Value descending, mod.name
        select new SelectedStack(mod.ID, (int)mod.Rank, pair.Value);

    static IEnumerable<SelectedStack> OfferedItems() =>
        from pair in UserData.Instance.GetAllItems()
        let item = ItemScript.GET(pair.Key)!
        where Takes(Kind.Item, (int)item.Rank) && !RecordManager.Instance.IsLockItem(RecordManager.Kind.Item, item.ID)
        orderby item.Rank descending, item.Grade, pair.Value descending, item.name
        select new SelectedStack(item.ID, (int)item.Rank, pair.Value);

    static IEnumerable<SelectedStack> OfferedHeroes() =>
        from hero in HeroData.HEROES_LIST
        where IsSpare(hero)
        orderby hero.UNIT_SCRIPT.name
        select new SelectedStack(hero.ID, 0, 1);

    /// <summary>Whether the player can give a hero away: one who is in no lineup and not away.</summary>
    static bool IsSpare(HeroData hero) =>
        hero.IsOwn && hero.UNIT_SCRIPT.special_drop == 0 && !hero.IsWork()
        && !LineupManager.Instance.IsLineup(hero.ID, useSlot: true);

    /// <summary>Returns the IDs of what can come out if four mods, items or heroes are combined.</summary>
    public static List<int> Outcomes(Kind kind, IEnumerable<int> four)
    {
        switch (kind)
        {
            case Kind.Mod:
                return Mods(ModScript.GET_LIST().Select(mod =>
                    new DropCandidate(mod.ID, (int)mod.Rank, 0, mod.Drop!.Cells)));
            case Kind.Item:
                var used = four.Select(id => Weapon(ItemScript.GET(id)!));
                return Items([.. ItemScript.GET_LIST().Select(Weapon)], [.. used]);
            default:
                var heroes = HeroData.HEROES_LIST.Where(hero => hero.UNIT_SCRIPT.special_drop == 0);
                return Heroes(heroes.Select(hero => hero.ID), id => HeroData.GET(id)!.IsOwn, [.. four]);
        }
    }

    /// <summary>
    /// Returns the first kind (mods, items or heroes) of which the player has enough to combine four; null if there is
    /// none.
    /// </summary>
    public static Kind? Possible()
    {
        foreach (var kind in Enum.GetValues<Kind>())
        {
            int[] four = [.. Offered(kind)
                .SelectMany(stack => Enumerable.Repeat(stack.Id, Math.Min(stack.Count, ThingsPerMix)))
                .Take(ThingsPerMix)];
            if (four.Length == ThingsPerMix && Outcomes(kind, four).Count > 0) return kind;
        }
        return null;
    }

    static Weapon Weapon(ItemScript item) => new(item.ID, item.ImageID, (int)item.Rank, item.Grade, item.Drop!.Cells);
}
