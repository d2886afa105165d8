/*
 * Checks how a hero is given an item: which hand bone takes it, which glow is lit, and what
 * happens to the item held before. EQUIP_ITEM hangs a copy of the item's template on the hand or,
 * for a hero's own weapon, shows the part the hero already has and adds only a glow. Placement
 * comes from the entries made with SET. Small templates written in the setup replace the real
 * ones, so that children can be counted and named exactly.
 */
namespace Fablemarch.Game.Tests;

public sealed class EquippedItemTests : TableBed
{
    [SetUp]
    public void Load()
    {
        ScriptManager.LoadUnitScripts();
        SetFile("templates/item_11.xml",
            """<object name="item_11"><object name="w001"><object name="TagItemEffectR"><object name="a"/><object name="b"/></object></object><object name="item_11"/></object>""");
        // The child c exists in this template alone, so finding it in a hand proves that the glow
        // came from here.
        SetFile("templates/fx_weapon_glow.xml",
            """<object name="fx_weapon_glow"><object name="TagItemEffectR"><object name="a"/><object name="b"/><object name="c"/></object></object>""");
        SetFile("templates/item_101.xml", """<object name="item_101"/>""");
    }

    [Test]
    public void Hero_holds_one_item_in_the_right_hand()
    {
        // The hero has two right hands, and the deeper Bip002 must win over Bip001. Finger0 is
        // there to show that equipping leaves the hand's other children alone.
        var hero = Loop.Templates.Read("""
            <object name="hero"><object name="Bip001 R Hand"/><object name="arm"><object name="Bip002 R Hand"><object name="Finger0"/></object></object></object>
            """).Copy();
        ItemTransfromScript.SET(new()
        {
            hero_id = 1, name = "alexander", part = ItemTransfromScript.Part.Right, postionX = 2, scaleX = 1,
            scaleY = 1, scaleZ = 1
        });
        var item =
            new ItemScript(Cells.Blank) { ID = 1001, ImageID = 11, KindID = 1, Rank = UIDefine.RANK.SUPER, Grade = 7 };
        SceneObject? held = null;
        // The second round must replace the item of the first, which leaves the hand with two
        // children: Finger0 and one item.
        for (int i = 0; i < 2; i++)
            held = ItemTransfromScript.EQUIP_ITEM(hero, 1, item, ItemTransfromScript.Part.Auto, IsChangeItem: true);
        Seconds(0.1f);

        var hand = hero.FindBelow("Bip002 R Hand")!;
        Assert.That((held!.Parent == hand, hand.Children.Count, held.Transform.LocalPosition.X),
            Is.EqualTo((true, 2, 2f)));
        // Of the effects under the tag only one may be lit, here b and not a.
        Assert.That((held.Find("item_11") != null, held.FindBelow("a")!.Active, held.FindBelow("b")!.Active),
            Is.EqualTo((true, false, true)));
        Assert.That(Loop.Scenes.Current.Find("item_11") == null, "the old item was destroyed");
    }

    [Test]
    public void Own_weapon_of_a_hero_is_shown_with_one_glow()
    {
        // Effect index 2 selects the third child of the glow, counted from 0, which is c.
        var own = ItemScript.GET_LIST().First(item => item.ImageID == 101 && item.GetItemEffectIndex() == 2);
        var hero =
            Loop.Templates.Read(
                $"""<object name="hero"><object name="Bip001 R Hand"/><object name="hero_weapon_101" active="no"/></object>""").Copy();
        // The weapon is part of the hero and not hung on the hand, so after two rounds the one
        // child of the hand is the glow.
        for (int i = 0; i < 2; i++)
            ItemTransfromScript.EQUIP_ITEM(hero, 1, own, ItemTransfromScript.Part.Auto, IsChangeItem: true);
        var hand = hero.FindBelow("Bip001 R Hand")!;
        Assert.That(
            (hero.Find("hero_weapon_101")!.Active, hand.Children.Count, hand.FindBelow("c")!.Active,
                hand.FindBelow("a")!.Active), Is.EqualTo((true, 1, true, false)));
    }

    [Test]
    public void Figure_hides_its_own_weapon_while_it_holds_another()
    {
        var hero = Resources.Load<SceneObject>("joan_ui")!.Copy();
        var figure = hero.Get<Figure>()!;
        hero.Get<ClipPlayer>()!.Play("idle");
        var sword = ItemTransfromScript.EQUIP_ITEM(hero, 3, ItemScript.GET_LIST().First(item => item.ImageID == 12),
            ItemTransfromScript.Part.Auto, IsChangeItem: true)!;
        Seconds(0.1f);
        var held = sword.GetBelow<Figure>()!;
        Assert.That(Vector3.Distance(held.At("hips"), figure.At("heldR")), Is.LessThan(1e-3f));
        // The hero is moved after equipping to show that the sword follows the hand and was not
        // just placed there once.
        hero.Transform.Position = new(5, 0, 0);
        Seconds(0.4f);
        // A burn set on the hero passes to the held sword, while the hero's own weapon part stays
        // at 1 instead of 0.5, which keeps it hidden.
        figure.Material = new() { Burn = 0.5f };
        Assert.That(
            (Vector3.Distance(held.At("hips"), figure.At("heldR")) < 1e-3f, held.Burns,
                figure.MaterialOf("heldR").Burn), Is.EqualTo((true, true, 1f)));

        ItemTransfromScript.EQUIP_ITEM(hero, 3, ItemScript.GET_LIST().First(item => item.ImageID == 101),
            ItemTransfromScript.Part.Auto, IsChangeItem: true);
        Seconds(0.1f);
        // Nothing assigns held again, so it equals null only because a destroyed component
        // compares that way. The own weapon part then returns to the burn of the figure, 0.5.
        Assert.That((held == null, figure.MaterialOf("heldR").Burn), Is.EqualTo((true, 0.5f)));
    }

    [Test]
    public void Units_with_the_same_template_hold_items_in_the_same_way()
    {
        // The entry belongs to id 700, but its name is the template of unit 1001, so that unit
        // finds it by template.
        ItemTransfromScript.SET(
            new() { hero_id = 700, name = StageUnitScript.GET(1001)!.template, part = ItemTransfromScript.Part.Bone,
                rotationY = 90 });
        Assert.That((ItemTransfromScript.GET_PART(1001), ItemTransfromScript.GET_ROTATION(1001).Y),
            Is.EqualTo((ItemTransfromScript.Part.Bone, 90f)));
        // Id 0 has no entry and falls back to the left hand, scale one and no offset.
        Assert.That(
            (ItemTransfromScript.GET_PART(0), ItemTransfromScript.GET_SCALE(0), ItemTransfromScript.GET_POSITION(0)),
            Is.EqualTo((ItemTransfromScript.Part.Left, Vector3.One, Vector3.Zero)));
    }
}
