/*
 * Checks what happens to the static tables when they are loaded well, badly or repeatedly. Most
 * tests replace one or two tables, load them through ScriptManager or a single INIT, and then ask
 * IS_INIT, GET and TakeFaults for the outcome. A faulty table ends up empty and takes down only
 * the tables that depend on it.
 */
namespace Fablemarch.Game.Tests;

public sealed class LoadingTests : TableBed
{
    [Test]
    public void Invalid_cell_empties_only_its_table_and_the_tables_that_need_it()
    {
        // This first load fills the tables with good rows. Without it, the empty results further
        // down wouldn't prove that a failed load removes older rows.
        ScriptManager.LoadAllScripts(isForGame: true);
        SetTable("pattern", "1,1,2,1", "2,1,x,1");
        ScriptManager.LoadAllScripts(isForGame: true);
        Assert.That(TakeFaults(), Does.Contain("pattern, row 2, column C: 'x'"));
        Assert.That(
            (PatternScript.IS_INIT(), StageUnitScript.IS_INIT(), StageDataScript.IS_INIT(), BuffScript.IS_INIT()),
            Is.EqualTo((false, false, false, true)));
        Assert.That((StageUnitScript.GET(1), StageUnitScript.GET("joan"), StageUnitScript.GET_LIST().Length),
            Is.EqualTo((default(StageUnitScript), default(StageUnitScript), 0)),
            "rows of the previous load are removed");
        Assert.That(ScriptManager.IsCoreLoaded, Is.False);
    }

    [Test]
    public void Unexpected_row_affects_no_other_table()
    {
        SetTable("buff", Row(11, (0, 1), (3, 99)));
        // Mod 1 refers to buff 1, whose column 3 holds 99. The mod table fails at that row, yet
        // the conquest and bingo tables still load.
        SetTable("mod", Row(16, (0, 1), (4, 1)));
        ScriptManager.LoadAllScripts(isForGame: true);
        Assert.That((ModScript.IS_INIT(), ConquestScript.IS_INIT(), BingoScript.IS_INIT()),
            Is.EqualTo((false, true, true)));
        // Loading the same files twice has to give the same checksum, even with a failed table
        // among them.
        string sums = Mathfx.DATA_CRC;
        ScriptManager.LoadAllScripts(isForGame: true);
        Assert.That(Mathfx.DATA_CRC, Is.EqualTo(sums).And.Not.Empty, "both players of a match compare the checksum");
        Assert.That(TakeFaults(), Does.Contain("mod, row 1"));
    }

    /// <summary>
    /// A count of -1 means that INIT refuses the table, while an empty file is a valid table
    /// without rows. Empty lines between "\n" breaks, surplus cells, a leading space and a plus
    /// sign are accepted. A blank line after "\r\n", a row that is too short and a repeated id are
    /// refused.
    /// </summary>
    [TestCase("1,0,0,0\r\n2,0,0,0\r\n", 2)]
    [TestCase("\n1,0,0,0,99,more\n\n2, +0,0,0", 2)]
    [TestCase("", 0)]
    [TestCase("1,0,0,0\r\n\r\n", -1, "")]
    [TestCase("1,0,0", -1, "ends after 3 cells")]
    [TestCase("1,0,0,0\n1,0,0,0", -1, "pattern RAW: 2 COLUMN: A ERROR: ERROR_EXIST_ID 1")]
    public void Rows_are_read_unchanged_or_refused_with_their_position(string file, int rows, string why = "")
    {
        SetTable("pattern", file);
        Assert.That(PatternScript.INIT(), Is.EqualTo(rows >= 0));
        Assert.That(PatternScript.GET_LIST(), Has.Length.EqualTo(Math.Max(0, rows)));
        if (rows < 0) Assert.That(TakeFaults(), Does.Contain(why).And.Not.Empty);
    }

    [Test]
    public void Table_values_are_masked_with_the_key_of_their_load()
    {
        Mathfx.SetXOR();
        BuffScript.INIT();
        var buff = BuffScript.GET(901)!;
        // The row was masked with the earlier key, so after this change its ID no longer reads as
        // 901. Only loading the table again makes it readable.
        Mathfx.SetXOR();
        Assert.That(buff.ID, Is.Not.EqualTo(901));
        BuffScript.INIT();
        Assert.That((BuffScript.GET(901)!.ID, BuffScript.GET_KEY_ALL()[0]), Is.EqualTo((901, 901)));
    }

    [Test]
    public void Label_can_take_its_text_from_a_table()
    {
        var label = new SceneObject("Name").Add<Label>();
        var text = label.Object.Add<ScriptTextManager>();
        text.scriptName = "unit";
        text.propertyName = "name";
        text.id = 3;
        // The label gets its text while the game runs, so some time has to pass before it is read.
        Seconds(0.1f);
        Assert.That(label.Text, Is.EqualTo(Lang.SCRIPT_MSG("unit", "name", 3)).And.Not.Empty);
    }
}
