/*
 * Fills one page with the cells that lists use, in their different states. Open first gives the
 * user items, mods and sprays, two of each rank, and sets a new mark and a lock. Only then does it
 * fill the layouts, whose callbacks set up each cell from its ID or row.
 */
namespace Fablemarch.Tools;

public sealed class CellsExhibit : Exhibit
{
    /// <summary>
    /// The position decides the state that ShowFace and ShowHero give a cell, so changing the order
    /// moves the states to other heroes.
    /// </summary>
    static readonly IReadOnlyList<int> heroes = [1, 2, 3, 5, 42, 53];

    public override string About => "cells of heroes, items, mods and sprays as all lists show them";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        var page = loop.Assets.Load<SceneObject>("screens/tools/cells")!.Copy();
        // The 0 in front is no hero and produces the empty cell; ShowHero treats it the same way.
        page.Part<Layout>("Faces").Show([0, .. heroes], ShowFace);
        page.Part<Layout>("Heroes").Show([0, .. heroes], ShowHero);

        var user = UserData.Instance;
        int[] items = [.. Ranks(ItemScript.GET_LIST(), item => item.Rank).Select(item => item.ID)];
        int[] mods = [.. Ranks(ModScript.GET_LIST(), mod => mod.Rank).Select(mod => mod.ID)];
        // Counts rise by one, so the first item gets 1 and the second 2. The loop stops before the
        // last item, which is also the only one shown with isForEquip.
        for (int i = 0; i < items.Length - 1; i++) user.IncItem(items[i], i + 1);
        foreach (int mod in mods) user.IncMod(mod, 12);
        foreach (var spray in Ranks(SprayScript.GET_LIST(), spray => spray.Rank)) user.IncSpray(spray.ID, 3);
        RecordManager.Instance.SetCheckNewItem(RecordManager.Kind.Item, items[1]);
        RecordManager.Instance.SetLock(RecordManager.Kind.Mod, mods[1], true);
        page.Part<Layout>("Items")
            .Show(items,
                (cell, id) =>
                    cell.Get<ItemPanel>()!.SetData(ItemPanel.TYPE.WITH_COUNT, id, isForEquip: id == items[^1]));
        page.Part<Layout>("Mods")
            .Show([0, .. mods],
                (cell, id) => cell.Get<ModPanel>()!.SetData(ModPanel.TYPE.WITH_COUNT, id, isForEquip: false));
        // The null in front gives the cell without a spray, as 0 does in the other lists.
        page.Part<Layout>("Sprays")
            .Show([null, .. Ranks(SprayScript.GET_LIST(), spray => spray.Rank)],
                (cell, spray) => cell.Get<SprayPanel>()!.SetData(spray, hidePanel: false));
    }

    /// <summary>Returns two entries of each rank, the lowest rank first.</summary>
    static IEnumerable<T> Ranks<T>(IEnumerable<T> all, Func<T, UIDefine.RANK> rank) =>
        all.GroupBy(rank).OrderBy(group => group.Key).SelectMany(group => group.Take(2));

    static void ShowFace(SceneObject cell, int hero)
    {
        var face = cell.Get<HeroFace>()!;
        if (hero == 0) face.SetFaceNone();
        else face.SetData(new HeroData(hero, 1, 1));
        // 0 isn't in the hero list, so the empty cell matches none of these three cases.
        if (hero == heroes[0]) face.OnClick();
        if (hero == heroes[1]) face.SetGrayscale(true);
        if (hero == heroes[2]) face.ShowWithTransparent();
    }

    static void ShowHero(SceneObject cell, int hero)
    {
        var row = cell.Get<HeroPRT>()!;
        // The last number differs for each hero: 8 for hero 1, 60 for hero 53. Only the fourth
        // hero in the list, 5, is shown at rest.
        row.SetData(hero == 0 ? null : new HeroData(hero, 38, 7 + hero), withFace: true, isRest: hero == heroes[3]);
        if (hero == heroes[0]) row.Selected();
        if (hero == heroes[1]) row.SetBlackAndWhite();
        if (hero == heroes[2]) row.SetColor(isBlack: true);
    }
}
