/*
 * Checks where items and mods can be obtained, how that is written for the player, and which
 * sources are refused. Building a DropData is more than filling a record: it looks up the stages
 * and units it names and adds its item to the stage. The unit and stage tables are therefore
 * loaded before each test.
 */
namespace Fablemarch.Game.Tests;

public sealed class DropTests : TableBed
{
    static readonly ItemScript Item = new(Cells.Blank) { ID = 7 };

    [SetUp]
    public void Load() => ScriptManager.LoadUnitScripts();

    [Test]
    public void Sources_of_an_item_are_listed_in_order()
    {
        // Each stage in the list gets a line of its own, so "1;2" gives two of the six places. The
        // summon text starts with the unit id, 9400, and its ranks follow.
        var drop = new DropData(new ModScript(Cells.Blank) { ParentID = 1 }, 2, "1;2", 1, 0, "9400;D;C", "0", 0);
        string[] places =
        [
            Lang.MSG("TOMBSTONE_OF_THE_DEAD"), Lang.MSG("DROP_BALL_2"),
            Lang.Format("DROP_STAGE", StageDataScript.GET(1)!.Name),
            Lang.Format("DROP_STAGE", StageDataScript.GET(2)!.Name),
            Lang.MSG("DROP_LEAGUE"), Lang.Format("DROP_SUMMON", StageUnitScript.GET(9400)!.name),
        ];
        Assert.That(drop.GetObtainPath(horizontal: false),
            Is.EqualTo($"<color=green>{Lang.MSG("OBTAIN_PATH")}</color>\n{string.Join('\n', places)}"));
        Assert.That(drop.GetObtainPath(horizontal: true), Does.Contain($"</color>: {places[0]}, {places[1]}"));
        Assert.That(new DropData(Item, 0, "0", 0, 0, "0", "0", 0).GetObtainPath(horizontal: false),
            Does.EndWith($"\n{Lang.MSG("DROP_INFO_NONE")}"));
    }

    [Test]
    public void Stage_knows_its_possible_rewards()
    {
        var stage = StageDataScript.GET(2)!;
        // Counted before the constructor runs, because that call itself appends item 7 to the
        // rewards of stage 2.
        int before = stage.dropItems.Count;
        var drop = new DropData(Item, 0, "2", 0, 0, "0", "0", 0);
        Assert.That(
            (stage.dropItems.Count, stage.dropItems[^1], drop.IsDropStage(2), drop.IsDropStage(3), drop.IsWorldDrop()),
            Is.EqualTo((before + 1, 7, true, false, true)));
        // 9999 matches even 77, a number that is refused as an unknown stage when it is listed
        // itself.
        Assert.That(new DropData(Item, 0, "9999", 0, 0, "0", "0", 0).IsDropStage(77));

        // Both rows name stage 2, and a stage can give one spray only. The second row makes INIT
        // fail, yet the first stays in place, so the stage still gives spray 1.
        SetTable("spray", Row(11, (0, 1), (2, "FF0000"), (5, 2)), Row(11, (0, 2), (2, "FF0000"), (5, 2)));
        Assert.That(SprayScript.INIT(), Is.False);
        Assert.That((stage.GetDropSpray()?.ID, TakeFaults()),
            Is.EqualTo((1, "FormatException: spray RAW: 2 COLUMN: E stage 2 gives spray 1 and cannot give 2 too")));
    }

    /// <summary>
    /// The limits are rank S for a summon and 50 for defence rounds: 49 still mixes. The
    /// constructor takes defence before summon, the reverse of the order here.
    /// </summary>
    [TestCase("9400;D;C", 0, true)]
    [TestCase("9400;S", 0, false)]
    [TestCase("9999", 0, true)]
    [TestCase("0", 49, true)]
    [TestCase("0", 50, false)]
    public void Mixing_excludes_mods_from_high_summon_ranks_and_defence_rounds(string summon, int defence,
        bool mixes) =>
        Assert.That(new DropData(Item, 0, "0", 0, defence, summon, "0", 0).IsMixDropMod(), Is.EqualTo(mixes));

    /// <summary>
    /// The first case fills all six sources, one more than allowed. An empty summon text is an
    /// error, since "0" is the way to write none.
    /// </summary>
    [TestCase(1, "2", 1, 1, "9400", 1, "more than 5 places")]
    [TestCase(0, "77", 0, 0, "0", 0, "no stage 77")]
    [TestCase(0, "0", 0, 0, "8888", 0, "no colossal 8888")]
    [TestCase(0, "0", 0, 0, "", 0, "no whole number")]
    public void Invalid_drop_source_is_refused(int ball, string stages, int league, int defence, string summon,
        int research, string why) =>
        Assert.That(() => new DropData(Item, ball, stages, league, defence, summon, "0", research),
            Throws.TypeOf<FormatException>().With.Message.Contains(why));
}
