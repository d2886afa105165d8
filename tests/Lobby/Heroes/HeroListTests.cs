/*
 * Builds hero lists from their templates on made-up account data and checks their content, order
 * and events. SignIn prepares the heroes and a lineup before each test and records the static
 * events of the list as text in told. A test then calls Open, acts on the list and compares the
 * ids from Shown with owned, the expected default order. Data that the first display should
 * reflect has to be changed before Open.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>
/// The lists of heroes: which heroes they show, in which order, and what they report when one is selected.
/// </summary>
public sealed class HeroListTests : GameBed
{
    /// <summary>
    /// The ids are out of numerical order, so a list that shows exactly this sequence follows the
    /// places of the lineup and not its usual sorting.
    /// </summary>
    static readonly int[] five = [5, 2, 3, 1, 4];

    HeroListForPanel list = null!;
    readonly List<string> told = [];
    int[] owned = [];

    static int[] Shown(HeroListForPanel list)
    {
        var faces = new List<HeroFace>();
        list.Object.CollectBelow(faces);
        return [.. faces.Select(face => face.heroData!.ID)];
    }

    [SetUp]
    public void SignIn()
    {
        UIDataManager.Instance.Init();
        HeroData.INIT([.. Enumerable.Range(1, 50).Select(id => new HeroInfo { id = id, r = id > 10 ? 9 : 5, t = 1 })],
            new());
        // OrderBy puts false before true: ids above 10, with rank 9, come first, then those up to
        // 10 with rank 5, each group by id. So owned[^1] is a low-ranked hero, whose jump to the
        // front is easy to see.
        owned = [.. HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn).Select(hero => hero.ID).OrderBy(id => id <= 10)
            .ThenBy(id => id)];
        var lineup = new LoginLineupInfo { pos = 1, line_up = [string.Join(',', five)], formation = ["7,12,17,22,27"],
            chain_attack = ["0,0,0"] };
        LineupManager.Instance.Init(lineup, lineup, lineup, lineup, lineup, lineup, lineup, lineup);
        // NUnit by default runs the tests of a class on one instance, so entries of the previous
        // test would still be here.
        told.Clear();
        HeroListForPanel.OnChangeSelectedHeroEvent += face => told.Add($"{face.heroData!.ID}");
        HeroListForPanel.OnDoubleClickHeroEvent += () => told.Add("again");
        HeroListForPanel.OnChangeLineupEvent += kind => told.Add($"lineup {kind}");
    }

    void Open(string template)
    {
        list = Resources.Load<SceneObject>(template)!.Copy(new SceneObject("Screen").Add<Canvas>().Object)
            .Get<HeroListForPanel>()!;
        Seconds(FrameTime);
    }

    [Test]
    public void Hero_list_can_be_filtered_by_role_and_leaves_out_absent_heroes()
    {
        HeroData.SET_EXPLORATION(0, owned[0], "99999999999", 8);
        Open("lobby/march/heroes");
        Assert.That(Shown(list), Is.EqualTo(owned[1..]));
        Ui.Click("ButtonFeature1");
        // Filtering the shown ids by role must remove nothing, so one hero of another role fails
        // the check. Not.Empty keeps an empty list from passing.
        Assert.That(Shown(list),
            Is.EqualTo(Shown(list).Where(id => StageUnitScript.GET(id)!.feature == Unit.FEATURE.ATTACK)).And.Not.Empty);
        Ui.Click("ButtonFeature0");

        list.SelectHeroFromData(HeroData.GET(3));
        list.SelectHeroFromData(HeroData.GET(3));
        list.SelectHeroFromData(HeroData.GET(owned[^1]));
        Assert.That(told, Is.EqualTo((string[])["3", "again", $"{owned[^1]}"]));
        Assert.That(list.SelectedHeroFace!.Object.Find("Border")!.Active);
        // Null selects the first hero in the list and scrolls to the start. That is owned[1] here,
        // because owned[0] is exploring.
        list.SelectHeroFromData(null);
        Assert.That((told[^1], list.Object.Get<ScrollArea>("HeroFaceView")!.Offset),
            Is.EqualTo(($"{owned[1]}", Vector2.Zero)));
    }

    [Test]
    public void New_hero_is_listed_first_until_it_was_viewed()
    {
        RecordManager.Instance.SetCheckNewItem(RecordManager.Kind.Hero, owned[^1]);
        Open("lobby/hero/list");
        Assert.That(Shown(list), Is.EqualTo((int[])[owned[^1], .. owned[..^1]]));
        list.SelectHeroFromData(HeroData.GET(owned[^1]));
        var page = list.Object.Parent!;
        page.Active = false;
        page.Active = true;
        Assert.That(Shown(list), Is.EqualTo(owned));
    }

    /// <summary>The hero screen hides the list while it shows whether an overclock succeeds.</summary>
    [Test]
    public void Heroes_keep_their_places_until_the_page_is_left()
    {
        Open("lobby/hero/list");
        // Rank 40 beats the 9 of the others, but the new order appears only after the parent page,
        // not just the list, was hidden and shown.
        HeroData.GET(owned[^1])!.Rank = 40;
        list.Object.Active = false;
        list.Object.Active = true;
        Assert.That(Shown(list), Is.EqualTo(owned));
        list.Object.Parent!.Active = false;
        list.Object.Parent!.Active = true;
        Assert.That(Shown(list), Is.EqualTo((int[])[owned[^1], .. owned[..^1]]));
    }

    [Test]
    public void Hero_list_can_be_filtered_by_race_and_by_lineup()
    {
        HeroData.SET_EXPLORATION(0, 1, "99999999999", 8);
        Open("lobby/hero/list");
        Assert.That(Shown(list), Is.EqualTo(owned), "absent heroes can still be viewed");
        Ui.Click("ButtonDefault2");
        Assert.That(Shown(list),
            Is.EqualTo(Shown(list).Where(id => StageUnitScript.GET(id)!.race == Unit.RACE.MYTHOLOGY)).And.Not.Empty);
        Ui.Click("HeroList/Change");
        Assert.That(Shown(list), Is.EqualTo(five));
        Ui.Click("ButtonLineup4");
        Ui.Click("HeroList/Change");
        Assert.That(told, Is.EqualTo((string[])["lineup 1", "lineup 4", "lineup -1"]));
        // Leaving the lineup mode reports -1 and brings back the race filter, yet the list still
        // remembers the lineup chosen last.
        Assert.That((Shown(list).All(id => StageUnitScript.GET(id)!.race == Unit.RACE.MYTHOLOGY), list.GetSortLineup()),
            Is.EqualTo((true, LineupManager.KIND.SUMMON)));
        Ui.Click("ButtonDefault0");
        Seconds(FrameTime);
        list.SelectHeroFromData(HeroData.GET(owned[3]));
        Assert.That(list.Object.Get<ScrollArea>("HeroFaceView")!.Offset.X, Is.EqualTo(270));
    }
}
