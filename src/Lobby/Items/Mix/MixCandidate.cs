using Fablemarch.Rules;
using static Fablemarch.Rules.MixRules;

namespace Fablemarch.Lobby;

/// <summary>
/// Name and picture of a mod, an item or a hero that can be combined. Static methods find what the player can combine.
/// </summary>
readonly record struct MixCandidate(string Name, Sprite? Picture)
{
    public static MixCandidate Of(Kind kind, int id) => kind switch
    {
        Kind.Mod => ModScript.GET(id)! is var mod ? new(mod.GetNameWithColor(), mod.GetImage()) : default,
        Kind.Item => ItemScript.GET(id)! is var item ? new(item.GetNameWithGrade(), item.GetImage()) : default,
        _ => StageUnitScript.GET(id)! is var hero ? new(hero.name, HeroFace.GET_FACE_SPRITE(hero.template)) : default,
    };

    /// <summary>
    /// Returns the mods, items or heroes that the player can combine. Locked equipment is left out, and so are heroes
    /// who are exploring or in a lineup.
    /// </summary>
    public static List<SelectedStack> Offered(Kind kind)
    {
        return kind switch
        {
            Kind.Mod => [.. OfferedMods()],
            Kind.Item => [.. OfferedItems()],
            _ => [.. HeroData.HEROES_LIST.Where(IsSpare).OrderBy(hero => hero.UNIT_SCRIPT.name)
                .Select(hero => new SelectedStack(hero.ID, 0, 1))],
        };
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

    /// <summary>Whether the player can give a hero away: one who is in no lineup and not away.</summary>
    static bool IsSpare(HeroData hero) =>
        hero.IsOwn && hero.UNIT_SCRIPT.special_drop == 0 && !hero.IsWork()
        && !LineupManager.Instance.IsLineup(hero.ID, useSlot: true);

    public static List<int> Outcomes(Kind kind, IEnumerable<int> four) => kind switch
    {
        Kind.Mod =>
            Mods(ModScript.GET_LIST().Select(mod => new DropCandidate(mod.ID, (int)mod.Rank, 0, mod.Drop!.Cells))),
        Kind.Item =>
            Items([.. ItemScript.GET_LIST().Select(Weapon)], [.. four.Select(id => Weapon(ItemScript.GET(id)!))]),
        _ =>
            Heroes(HeroData.HEROES_LIST.Where(hero => hero.UNIT_SCRIPT.special_drop == 0).Select(hero => hero.ID),
                id => HeroData.GET(id)!.IsOwn, [.. four]),
    };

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
