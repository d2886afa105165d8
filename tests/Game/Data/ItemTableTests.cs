/*
 * Checks how the item, mod, skin and spray tables are loaded and turned into lists, bonuses, texts
 * and colours. A test lays small tables over the game's own with SetTable, calls the INIT of the
 * script class and reads the rows back through its static GET methods. The loaded rows are static
 * state that the next INIT replaces, so the order of SetTable, INIT and GET matters. Where INIT
 * returns false, TakeFaults supplies the reason. Tests of a single item skip the tables and fill a
 * blank row instead.
 */
namespace Fablemarch.Game.Tests;

public sealed class ItemTableTests : TableBed
{
    /// <summary>One item of each kind, beginning with kind 1.</summary>
    static IEnumerable<string> OneOfEach(int kinds = 10) =>
        Enumerable.Range(1, kinds).Select(kind => Row(34, (0, kind), (3, kind)));

    [Test]
    public void Items_are_grouped_into_ten_sorted_divisions()
    {
        // Column 0 is the id and column 3 the kind. Kinds 1 to 10 fill divisions 0 to 9, and kinds
        // 27 and 28 join kind 10 in division 9. Column 24 is 0, 1 and 2 for ids 10, 27 and 28, so
        // the sorted order below is the reverse of the table order.
        SetTable("item", [.. OneOfEach(), Row(33, (0, 27), (3, 27), (24, 1)), Row(33, (0, 28), (3, 28), (24, 2))]);
        Assert.That(ItemScript.INIT());
        Assert.That(
            (ItemScript.GET(3)!.GetDivision(), ItemScript.GET(10)!.GetDivision(), ItemScript.GET(27)!.GetDivision()),
            Is.EqualTo((2, 9, 9)));
        Assert.That(ItemScript.GET_DIVISIONS(9, sort: false), Is.EqualTo(new[] { 10, 27, 28 }));
        Assert.That(ItemScript.GET_DIVISIONS(9, sort: true), Is.EqualTo(new[] { 28, 27, 10 }));
        // Sorting outlasts the call: the same unsorted request that gave 10, 27, 28 before now
        // gives the sorted order. The three requests must therefore stay in this sequence.
        Assert.That(ItemScript.GET_DIVISIONS(9, sort: false), Is.EqualTo(new[] { 28, 27, 10 }));

        // Kind 5 is the only one in division 4, so removing its row leaves that division empty and
        // INIT refuses the whole table.
        SetTable("item", [.. OneOfEach().Where(row => !row.StartsWith("5,"))]);
        Assert.That(ItemScript.INIT(), Is.False);
        Assert.That((ItemScript.IS_INIT(), TakeFaults()),
            Is.EqualTo((false, "FormatException: item: division 4 has no items")));
    }

    [Test]
    public void Item_bonuses_grow_with_the_tech_level_and_only_existing_ones_are_listed()
    {
        var item = new ItemScript(Cells.Blank)
        {
            Atk = 12.5f, AtkValue = 0.5f, Def = -2, Critical = 5, CriticalValue = 0.004f, CriticalDamage = 0.5f,
            CriticalDamageValue = 0.01f
        };
        // Each value is the base plus ten times its growth: 12.5 + 10 × 0.5 = 17.5, 5 + 10 × 0.004
        // = 5.04 and 0.5 + 10 × 0.01 = 0.6. Defence has no growth and stays at -2.
        Assert.That(item.GetAbility(10), Is.EqualTo(new[] { 0, 17.5f, -2, 0, 0, 5.04f, 0.6f, 0, 0, 0 }).Within(1e-5));
        // The text leaves out zero bonuses and also the negative defence. Critical damage is shown
        // on top of the normal 100%, so 0.5 becomes +150%, while its growth of 0.01 becomes 1%.
        // The critical rate shows no growth although it has one.
        Assert.That(item.GetAbilityText(separation: true),
            Is.EqualTo(
                $"- {Lang.MSG("Attack")} +12.5 (0.5)\n- {Lang.MSG("CriticalRate")} +5.00%\n- {Lang.MSG("CriticalDamage")} +150% (1%)"));
        Assert.That(
            (item.GetAbilityText(separation: false).Split('\n')[0],
                new ItemScript(Cells.Blank).GetAbilityText(separation: false)),
                Is.EqualTo(($"{Lang.MSG("Attack")} +12.5 (0.5)", "")));
        Assert.That(new ItemScript(Cells.Blank) { Def = 3 }.GetExplainedAbility(),
            Is.EqualTo($"{Lang.MSG("Defence")} +3"), "where nothing grows, no brackets are explained");
    }

    /// <summary>
    /// Rank 2 gives -1 even at grade 9. For rank 3 the glow starts at grade 4 with index 0 and
    /// reaches 1 at grade 7 and 2 at grade 9.
    /// </summary>
    [TestCase(2, 9, -1)]
    [TestCase(3, 3, -1)]
    [TestCase(3, 4, 0)]
    [TestCase(3, 7, 1)]
    [TestCase(3, 9, 2)]
    public void Super_items_glow_by_their_grade(int rank, int grade, int glow) =>
        Assert.That(new ItemScript(Cells.Blank) { Rank = (UIDefine.RANK)rank, Grade = grade }.GetItemEffectIndex(),
            Is.EqualTo(glow));

    [Test]
    public void Item_without_a_description_gets_one_of_three()
    {
        // A description of just "x" counts as none. Any of the three texts is accepted because the
        // choice isn't fixed, and it comes without the colour tag that a real description gets.
        Assert.That(new ItemScript(Cells.Blank) { desc = "x" }.GetDesc(),
            Is.AnyOf(Enumerable.Range(0, 3).Select(i => $"\"{Lang.MSG($"ITEM_DESC_{i}")}\"").ToArray()));
        Assert.That(new ItemScript(Cells.Blank) { desc = "Old." }.GetDesc(),
            Is.EqualTo("<color='#EEEEEEFF'>\"Old.\"</color>"));
    }

    [Test]
    public void Mods_are_grouped_by_their_first_buff_and_list_all_buffs()
    {
        ScriptManager.LoadUnitScripts();
        // Takes the first buff of each division from 0 to 6, so that buffs[n] belongs to division
        // n. First throws if a division has no buff.
        int[] buffs = [.. Enumerable.Range(0, 7)
            .Select(division => BuffScript.GET_KEY_ALL().First(id => (int)BuffScript.GET(id)!.Division == division))];
        string[] plain = [.. buffs.Select((buff, i) => Row(16, (0, i + 1), (4, buff), (7, 1)))];
        // Mod 50 starts with the same buff as mod 5, but is listed only among the super mods and
        // not under SPEED. Its column 5 stays 0, which leaves a gap between its first and third
        // buff.
        SetTable("mod", [.. plain, Row(15, (0, 50), (1, 1), (4, buffs[4]), (6, buffs[1]), (7, 3))]);
        Assert.That(ModScript.INIT());
        Assert.That(ModScript.GET_DIVISIONS(BuffScript.DIVISION.SPEED, sort: true), Is.EqualTo(new[] { 5 }));
        Assert.That(ModScript.GET_SUPERS(sort: true), Is.EqualTo(new[] { 50 }));
        var super = ModScript.GET(50)!;
        // The empty second buff adds no blank line to the text.
        Assert.That(super.GetBuffStrings(),
            Is.EqualTo($"{super.GetBuff(0)!.BuffToString()}\n{super.GetBuff(2)!.BuffToString()}"));
        Assert.That((super.GetBuff(1), super.GetNameWithColor(), super.Drop!.Tombstone),
            Is.EqualTo((default(BuffScript), "<color='#EF00F2FF'></color>", true)));

        // Without mod 50 the table has no super mod left, which is enough for INIT to fail.
        SetTable("mod", plain);
        Assert.That(ModScript.INIT(), Is.False);
        Assert.That(TakeFaults(), Does.Contain("no super mods"));
    }

    [Test]
    public void Skins_and_sprays_have_their_own_appearance()
    {
        ScriptManager.LoadUnitScripts();
        SetTable("hero_skin", "3,1,2,0,1,0", "4,1,1,0,1,2");
        // Tuple elements are evaluated from left to right, so INIT has run before the rows are
        // read. Loading for the game drops skin 4, which the other mode keeps.
        Assert.That((SkinScript.INIT(isForGame: false), SkinScript.GET_LIST_FROM_HERO(1).Count), Is.EqualTo((true, 2)));
        Assert.That((SkinScript.INIT(isForGame: true), SkinScript.GET(4), SkinScript.GET(3)!.HaveSound()),
            Is.EqualTo((true, default(SkinScript), true)));
        Assert.That(SkinScript.GET(3)!.GetModelForUI(), Is.EqualTo("alexander_3_ui"));

        // Six hex digits give an opaque colour, and two more set the alpha, here 0x80 = 128. An
        // unreadable colour doesn't fail the table: the spray gets Color.None and its name is
        // written in #000000.
        SetTable("spray", Row(11, (0, 1), (2, "FF0000")), Row(11, (0, 2), (2, "FF000080")),
            Row(11, (0, 3), (2, "reddish")));
        Assert.That(SprayScript.INIT());
        Assert.That(SprayScript.GET_LIST().Select(spray => spray.NewColor),
            Is.EqualTo(new[] { new Color(255, 0, 0), new Color(255, 0, 0, 128), Color.None }));
        Assert.That(SprayScript.GET(3)!.GetNameWithColor(), Is.EqualTo($"<color=#000000>{Lang.MSG("SPRAY")}</color>"));
    }
}
