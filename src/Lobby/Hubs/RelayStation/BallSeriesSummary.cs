using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.RecordManager;

namespace Fablemarch.Lobby;

/// <summary>The sum of all rewards from a series of balls.</summary>
sealed class BallSeriesSummary
{
    public int Balls { get; private set; }

    public AddResourceData All { get; } = new();

    /// <summary>
    /// One line of the summary: a reward, and how often the player got it. A hero who came several times has one line
    /// with his levels before the first and after the final upgrade.
    /// </summary>
    public sealed record Line(Kind Kind, int Id, int Count, BallOpen.UpgradeResult? Grown = null)
    {
        public bool IsHeroOrSkin => Kind is Kind.Hero or Kind.Hero_Upgrade or Kind.Skin;
    }

    public void Add(AddResourceData bundle, int balls)
    {
        Balls += balls;
        All.AddGold(bundle.gold).AddChip(bundle.chip).AddBall(bundle.ball).AddBallSuper(bundle.ballSuper);
        All.mod.AddRange(bundle.mod);
        All.item.AddRange(bundle.item);
        All.skin.AddRange(bundle.skin);
        All.hero.AddRange(bundle.hero);
        All.hero_upgrade.AddRange(bundle.hero_upgrade);
        All.spray.AddRange(bundle.spray);
        All.banner.AddRange(bundle.banner);
    }

    public static int CountOf(IEnumerable<int> things, Func<int, UIDefine.RANK?> rankOf, int rank) =>
        things.Count(id => (int?)rankOf(id) == rank);

    public List<Line> Mods() =>
    [
        .. from line in Counted(Kind.Mod, All.mod)
           let mod = ModScript.GET(line.Id)
           orderby mod?.Rank descending, mod?.name
           select line,
    ];

    public List<Line> Items() =>
    [
        .. from line in Counted(Kind.Item, All.item)
           let item = ItemScript.GET(line.Id)
           orderby item?.Rank descending, item?.Grade descending, item?.name
           select line,
    ];

    /// <summary>
    /// Returns the name of the most valuable reward: a new hero or something of a high rank. Null if there is neither.
    /// </summary>
    public string? BestName()
    {
        if (All.hero is [var hero, ..]) return StageUnitScript.GET(hero)?.name;
        var items = Items().Select(line => ItemScript.GET(line.Id)!)
            .Select(item => (item.Rank, Name: item.GetNameWithColor()));
        var skins = All.skin.Select(id => SkinScript.GET(id)!)
            .Select(skin => (skin.Rank, Name: skin.GetNameWithColor()));
        var mods = Mods().Select(line => ModScript.GET(line.Id)!)
            .Select(mod => (mod.Rank, Name: mod.GetNameWithColor()));
        return items.Concat(skins).Concat(mods).Where(one => one.Rank >= UIDefine.RANK.LEGENDARY)
            .OrderByDescending(one => one.Rank).FirstOrDefault().Name;
    }

    /// <summary>Returns the lines for all rewards other than mods and items: heroes, then skins, then sprays.</summary>
    public List<Line> Others()
    {
        var heroes = All.hero.Select(id => new Line(Kind.Hero, id, 1)).Concat(HeroUpgrades());
        var skins = All.skin.Select(id => new Line(Kind.Skin, id, 1));
        return
        [
            .. heroes.OrderBy(line => StageUnitScript.GET(line.Id)?.name, StringComparer.CurrentCulture),
            .. skins.OrderBy(line => SkinScript.GET(line.Id)?.Name, StringComparer.CurrentCulture),
            .. Counted(Kind.Spray, All.spray).OrderBy(line => line.Id),
        ];
    }

    /// <summary>Returns the lines for all rewards, with heroes and skins first.</summary>
    public List<Line> Everything() =>
        [.. Mods().Concat(Items()).Concat(Others()).OrderBy(line => !line.IsHeroOrSkin)];

    /// <summary>
    /// Returns one line for each hero who has gained levels, with the levels before and after all of them.
    /// </summary>
    IEnumerable<Line> HeroUpgrades()
    {
        foreach (var same in All.hero_upgrade.GroupBy(grown => grown.id))
        {
            var whole = same.First() with { new_rank = same.Last().new_rank, new_tech = same.Last().new_tech };
            yield return new Line(Kind.Hero_Upgrade, same.Key, same.Count(), whole);
        }
    }

    static IEnumerable<Line> Counted(Kind kind, List<int> ids) =>
        ids.CountBy(id => id).Select(same => new Line(kind, same.Key, same.Value));
}
