/*
 * Drives the hero viewer through SetData and compares the resulting 3D model, held item, clips and
 * texts with the hero's data. Open runs before each test and leaves the viewer in a field that the
 * tests use. A change becomes visible only after some game time, so the tests let a fraction of a
 * second pass between SetData and their checks. NameOf and Held reduce models to asset names that
 * can be compared.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The 3D model of a hero in the hero view.</summary>
public sealed class HeroViewerTests : GameBed
{
    Hero3DViewer viewer = null!;

    [SetUp]
    public void Open()
    {
        Gallery.Open("hero");
        viewer = Loop.Scenes.Get<Hero3DViewer>()!;
        Seconds(1);
    }

    [Test]
    public void Every_hero_is_shown_with_every_skin_and_its_item()
    {
        // Skin 0 comes before the hero's listed skins, so a hero with two skins is shown three
        // times.
        foreach (var unit in StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.HERO))
            foreach (int skin in (int[])[0, .. SkinScript.GET_LIST_FROM_HERO(unit.id).Select(skin => skin.ID)])
            {
                var hero = new HeroData(unit.id, 38, 27);
                hero.ApplySkin(skin);
                viewer.SetData(hero);
                Seconds(0.2f);
                // Read after ApplySkin, because the face also names the model that is expected for
                // this skin.
                string who = hero.GetFace();
                var figure = viewer.HeroPlace.Model!;
                Assert.That(figure.Model!.Name, Is.EqualTo(NameOf(who)), who);
                var clips = figure.Object.Get<ClipPlayer>()!;
                Assert.That((string[])["idle", "cheer", "fail"], Has.None.Matches<string>(name => !clips.Has(name!)),
                    who);
                Assert.That(clips.IsPlaying("cheer"), who);
                // Without an active skin the comparison with LEGENDARY is null against a value,
                // which counts as different, so such a hero still holds his item if its kind is in
                // the public range.
                bool takes = hero.Item!.KindID <= ItemKindScript.PUBLIC_ITEM_KIND_ID_MAX
                    && hero.activeSkinScript?.Rank != UIDefine.RANK.LEGENDARY;
                Assert.That(Held(figure), Is.EqualTo(takes ? NameOf($"item_{hero.Item.ImageID}") : null), who);
                Assert.That(viewer.PowerText!.Text, Is.EqualTo($"{hero.Power:#,##0}"), who);
                // Text keys such as LINEUP_FOLLOWS contain underscores, so this also catches a key
                // shown in place of its text.
                Assert.That(
                    new[] { viewer.PatternName!.Text, viewer.PatternDesc!.Text, hero.GetName(), unit.hero_speech1,
                        unit.hero_speech2,
                        unit.hero_speech3 },
                    Has.None.Empty.And.None.Contains("_"), who);
            }
    }

    [Test]
    public void Quick_changes_leave_one_hero_model_that_plays_its_clips_and_speaks()
    {
        int before = Loop.View.Figures.Length;
        // No time passes between the four calls. Hero 2 must come last, since the speech below is
        // compared with his.
        foreach (int id in (int[])[3, 5, 1, 2]) viewer.SetData(new(id, 38, 27));
        Seconds(0.1f);
        Assert.That(Loop.View.Figures.Length, Is.EqualTo(before));
        var figure = viewer.HeroPlace.Model!;
        var clips = figure.Object.Get<ClipPlayer>()!;
        Assert.That(clips.IsPlaying("cheer"));
        Seconds(2.5f);
        Assert.That((clips.IsPlaying("cheer"), clips.IsPlaying("show")), Is.EqualTo((false, true)));

        float turned = figure.Transform.Euler.Y;
        Ui.Pointer.Down(new(600, 400));
        Ui.Pointer.Move(new(700, 400));
        Ui.Pointer.Up(new(700, 400));
        // A drag of 100 to the right turns him by -70 degrees, that is 0.7 for each unit.
        Assert.That(figure.Transform.Euler.Y - turned, Is.EqualTo(-70).Within(0.1f), "his front follows the pointer");

        Ui.Click("SpeechButton");
        Seconds(0.1f);
        string text = viewer.Speech!.Get<Label>("Words")!.Text;
        // Any of his three speeches will do, as the test doesn't control which one is picked.
        Assert.That(Enumerable.Range(1, 3).Select(StageUnitScript.GET(2)!.GetHeroSpeech), Has.Member(text));
        viewer.PlaySpeechSound();
        Assert.That(viewer.Speech!.Get<Label>("Words")!.Text, Is.EqualTo(text),
            "a second tap doesn't interrupt the speech");
        Seconds(8);
        Assert.That(viewer.SpeechButton!.Object.Active);
    }

    [Test]
    public void Spray_colours_the_hero_and_an_item_can_be_changed()
    {
        var hero = new HeroData(2, 38, 27) { Item = ItemScript.GET_LIST().First(item => item.ImageID == 12) };
        hero.ApplySpray(3);
        viewer.SetData(hero);
        Seconds(0.1f);
        var figure = viewer.HeroPlace.Model!;
        Assert.That((figure.Material.Dye, Held(figure)), Is.EqualTo((SprayScript.GET(3)!.NewColor, NameOf("item_12"))));
        hero.Item = ItemScript.GET_LIST().First(item => item.ImageID == 13);
        hero.ApplySpray(0);
        // Null keeps the hero set last and reads him again: the figure stays the same object but
        // takes on the new item and loses its dye.
        viewer.SetData(null);
        Seconds(0.1f);
        Assert.That((viewer.HeroPlace.Model == figure, figure.Material.Dye, Held(figure)),
            Is.EqualTo((true, default(Color), NameOf("item_13"))));
    }

    /// <summary>
    /// The cases fix the borders: 9 gives -1, 10 gives 0, 49 still gives 1, 50 gives 2 and 70 gives
    /// 3. In the first, 49 wins over 70.
    /// </summary>
    [TestCase(49, 70, 1)]
    [TestCase(70, 70, 3)]
    [TestCase(50, 69, 2)]
    [TestCase(10, 80, 0)]
    [TestCase(9, 80, -1)]
    public void Medal_depends_on_the_lower_of_two_levels(int rank, int tech, int grade) =>
    Assert.That(Hero3DViewer.GradeOf(rank, tech), Is.EqualTo(grade));

    string NameOf(string model) => Loop.Assets.Load<Model>(model)!.Name;

    /// <summary>
    /// The hero's own figure is left out. Null means that he holds nothing, and a second held
    /// figure makes SingleOrDefault throw.
    /// </summary>
    static string? Held(Figure hero)
    {
        var figures = new List<Figure>();
        hero.Object.CollectBelow(figures);
        return figures.SingleOrDefault(figure => figure != hero)?.Model?.Name;
    }
}
