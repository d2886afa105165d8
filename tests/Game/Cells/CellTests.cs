/*
 * Tests the lobby cells for heroes, items, mods and sprays by reading back what they show, colour
 * and let through to a click. Cell copies a template under a canvas of its own; a test then fills
 * the cell with SetData, changes the state behind it and looks again. That state lies in HeroData,
 * UserData and RecordManager, which the tests reach through static members, so what SetData reads
 * must be in place before it is called.
 */
namespace Fablemarch.Game.Tests;

public sealed class CellTests : StateBed
{
    static T Cell<T>(string template) where T : Component
    {
        var cell = Resources.Load<SceneObject>($"lobby/cells/{template}")!.Copy(
            new SceneObject("Screen").Add<Canvas>().Object);
        return cell.Get<T>()!;
    }

    [Test]
    public void Face_is_found_by_its_name()
    {
        // No name gives a placeholder sprite, but a name without a picture gives null, so the two
        // cases differ for the caller.
        Assert.That(HeroFace.GET_FACE_SPRITE(null)!.Name, Is.EqualTo("icons/face/f_0_none"));
        Assert.That((HeroFace.GET_FACE_SPRITE("joan_2") != null, HeroFace.GET_FACE_SPRITE("nobody")),
            Is.EqualTo((true, (Sprite?)null)));
        // Asking twice for one name must return the same object, not an equal copy.
        Assert.That(HeroFace.GET_FACE_SPRITE("joan"),
            Is.SameAs(HeroFace.GET_FACE_SPRITE("joan")).And.Not.SameAs(HeroFace.GET_FACE_SPRITE("joan_2")));
    }

    [Test]
    public void Portrait_shows_whether_a_hero_is_on_an_exploration_or_back()
    {
        HeroData.INIT([new HeroInfo { id = 1, r = 1, t = 1 }], new HeroWorkInfo());
        var hero = HeroData.GET(1)!;
        var face = Cell<HeroFace>("face");
        SceneObject away = face.Object.Find("Work")!, back = face.Object.Find("WorkReward")!;
        Loop.Clock.Utc = new DateTime(2026, 5, 1, 8, 0, 0, DateTimeKind.Utc);
        face.SetData(hero);
        face.RefeshHeroData();
        Assert.That((away.Active, back.Active), Is.EqualTo((false, false)));
        // 1777629600 is 10:00 UTC on the day of the clock, in Unix seconds. At 08:00 the hero is
        // therefore still away, and at 11:00 the reward mark replaces the work mark.
        HeroData.SET_EXPLORATION(0, 1, "1777629600", 2);
        face.RefeshHeroData();
        Assert.That((away.Active, back.Active), Is.EqualTo((true, false)));
        Loop.Clock.Utc = new DateTime(2026, 5, 1, 11, 0, 0, DateTimeKind.Utc);
        face.RefeshHeroData();
        Assert.That((away.Active, back.Active), Is.EqualTo((false, true)));
        face.SetFaceNone();
        // SetFaceNone hides the mark but keeps heroData, so the cell still knows its hero.
        Assert.That((back.Active, face.heroData), Is.EqualTo((false, hero)));
        int taps = 0;
        face.SetClickAction(() => taps++);
        Ui.Click("HeroFace");
        Assert.That((taps, face.Object.Find("Border")!.Active), Is.EqualTo((1, true)));
    }

    [Test]
    public void Hero_row_follows_only_its_own_hero()
    {
        var row = Cell<HeroPRT>("hero");
        row.SetData(null, withFace: true, isRest: false);
        Assert.That((row.IsEmpty(), row.Pattern!.Object.Active, row.RankText!.Text, row.TechText!.Text),
            Is.EqualTo((true, false, "", "")));

        var hero = new HeroData(1, 10, 5);
        row.SetData(hero, withFace: true, isRest: false);
        // The row does not see this change by itself: it shows 10 until UpgradeEnded arrives with
        // true for this very object. A second HeroData built from the same values is ignored, so
        // the match is by instance and not by id.
        hero.Rank = 11;
        HeroPRT.UpgradeEnded(hero, false);
        HeroPRT.UpgradeEnded(new HeroData(1, 10, 5), true);
        Assert.That(row.RankText.Text, Is.EqualTo(Lang.Format("HERO_RANK_NUMBER", 10)));
        HeroPRT.UpgradeEnded(hero, true);
        Assert.That(row.RankText.Text, Is.EqualTo(Lang.Format("HERO_RANK_NUMBER", 11)));

        // Taken before the row turns black and grey, because SetNormal and SetColor(false)
        // together must lead back to exactly this colour.
        var written = row.RankText.Color;
        row.SetColor(isBlack: true);
        row.SetBlackAndWhite();
        Assert.That((row.FaceImage!.Grey, row.RankText.Color), Is.EqualTo((true, new Color(128, 128, 128))));
        row.SetNormal();
        row.SetColor(isBlack: false);
        Assert.That((row.FaceImage.Grey, row.RankText.Color), Is.EqualTo((false, written)));

        int taps = 0;
        row.SetClickAction(() => taps++);
        Ui.Click("HeroPRT");
        // Without an action the row must also stop catching clicks, which Ui.Reaches shows.
        row.SetClickAction(null);
        Assert.That((taps, Ui.Reaches("HeroPRT")), Is.EqualTo((1, false)));
    }

    /// <summary>
    /// With 0 owned the image is grey at alpha 128, about half of 255; with 1 it is neither. The
    /// lock marks stay hidden in both cases because the cell is filled for equipping.
    /// </summary>
    [TestCase(0, true)]
    [TestCase(1, false)]
    public void Item_without_a_free_copy_is_pale_in_the_equipment_list(int owned, bool isPale)
    {
        UserData.Instance.IncItem(1, owned);
        var cell = Cell<ItemPanel>("item");
        cell.SetData(ItemPanel.TYPE.WITH_COUNT, 1, isForEquip: true);
        Assert.That((cell.MainImage!.Grey, cell.MainImage.Color.A == 128, cell.Lock!.Active || cell.Unlock!.Active),
            Is.EqualTo((isPale, isPale, false)));
    }

    [Test]
    public void Lock_and_new_marks_follow_the_records()
    {
        var records = RecordManager.Instance;
        UserData.Instance.IncMod(2, 3);
        records.SetCheckNewItem(RecordManager.Kind.Mod, 2);
        var cell = Cell<ModPanel>("mod");
        cell.SetData(ModPanel.TYPE.WITH_COUNT, 2, isForEquip: false);
        Assert.That((cell.New!.Active, cell.Lock!.Active, cell.Unlock!.Active), Is.EqualTo((true, false, true)));
        // ChangeLock updates both the record and the icons. The new mark takes two steps:
        // ItemCheck clears the record, then UpdateNewIcon draws it again.
        cell.ChangeLock();
        records.ItemCheck(RecordManager.Kind.Mod, 2);
        cell.UpdateNewIcon();
        Assert.That(
            (cell.New.Active, cell.Lock.Active, cell.Unlock.Active, records.IsLockItem(RecordManager.Kind.Mod, 2)),
            Is.EqualTo((false, true, false, true)));
        // Id 0 is an empty slot, so nothing of mod 2 may remain from the earlier SetData on the
        // same cell.
        cell.SetData(ModPanel.TYPE.NAME, 0, isForEquip: false);
        Assert.That((cell.NameText!.Text, cell.MainImage!.Object.Active, cell.Lock.Active, cell.ModID),
            Is.EqualTo(("--", false, false, 0)));
    }

    [Test]
    public void Rare_sprays_can_be_locked_and_better_ones_need_no_lock()
    {
        UserData.Instance.IncSpray(1, 7);
        var cell = Cell<SprayPanel>("spray");
        cell.SetData(SprayScript.GET(1), hidePanel: false);
        cell.ChangeLock();
        Assert.That((cell.Lock!.Active, cell.Object.Get<Label>("Count")!.Text), Is.EqualTo((true, "x\u00A07")));
        // For a legendary spray ChangeLock has no effect: neither icon shows and no lock is
        // recorded under id 9.
        cell.SetData(new SprayScript(Cells.Blank) { ID = 9, Rank = UIDefine.RANK.LEGENDARY }, hidePanel: false);
        cell.ChangeLock();
        Assert.That(
            (cell.Lock.Active, cell.Unlock!.Active, RecordManager.Instance.IsLockItem(RecordManager.Kind.Spray, 9)),
            Is.EqualTo((false, false, false)));
        cell.SetData(null, hidePanel: false);
        Assert.That((cell.ID, cell.Name, cell.Object.Get<Label>("Count")!.Text),
            Is.EqualTo((0, Lang.MSG("SPRAY_CLEAR"), "--")));
        // No click action was set here, so the cell turns on its border by itself.
        Ui.Click("SprayPanel");
        Assert.That(cell.Object.Find("Border")!.Active);
    }
}
