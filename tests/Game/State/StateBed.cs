namespace Fablemarch.Game.Tests;

/// <summary>Starts the game with small tables: ten heroes, and some items of each kind.</summary>
public abstract class StateBed : TableBed
{
    const int UnitCells = 159;

    [SetUp]
    public void OpenWorld()
    {
        // Unit n has the template "hero_n". The races alternate, and every second hero can start a chain attack.
        SetTable("unit",
            [.. Enumerable.Range(1, 10)
                .Select(id =>
                    Row(UnitCells, (0, id), (3, id % 2 == 0 ? 0 : (int)Unit.CHAIN_KIND.FIRST), (6, (int)Unit.KIND.HERO),
                        (7, 1 + id % 3), (13, $"hero_{id}"), (14, 1),
                (20, 1000), (21, 50), (22, 20), (23, 30), (24, 10), (25, 5), (26, 50), (31, 10.5), (32, 2), (33, 1.5),
                (35, 0.1)))]);
        // The game requires a mod in each division. These are the mods from 10 on.
        SetTable("buff",
            [.. Enumerable.Range(0, 7).Select(division => Row(11, (0, 10 + division), (3, division))),
                Row(11, (0, 1), (2, (int)Unit.BUFF_KIND.BUFF_COUNT), (3, 1), (4, 1.5)),
                Row(11, (0, 2), (2, (int)Unit.BUFF_KIND.BUFF_COUNT), (3, 2), (4, 2))]);
        SetTable("item", [.. Enumerable.Range(1, 10).Select(kind => Row(33, (0, kind), (3, kind))),
            Row(33, (0, 20), (3, 1), (4, 12), (5, 7), (11, 3), (12, 1), (13, 2), (14, 1.5), (21, 0.5), (24, 3),
                (25, 9)),
            Row(33, (0, 21), (3, 1), (24, 2), (25, 8)), Row(33, (0, 22), (3, 2), (24, 2), (25, 9))]);
        SetTable("mod",
            [.. Enumerable.Range(0, 4).Select(rank => Row(16, (0, rank + 1), (4, 1), (5, 2), (7, rank))),
                .. Enumerable.Range(0, 7).Select(division => Row(16, (0, 10 + division), (4, 10 + division)))]);
        SetTable("spray", Row(11, (0, 1), (1, 1), (2, "FF0000")), Row(11, (0, 2), (1, 1), (2, "00FF00")));
        SetTable("hero_skin", "12,1,1,0,2,0", "13,1,2,0,2,0");
        SetTable("stage_data", [.. Enumerable.Range(1, 11).Select(id => Row(30, (0, id), (19, 5)))]);
        StageUnitScript.INIT();
        BuffScript.INIT();
        StageDataScript.INIT();
        ItemScript.INIT();
        ModScript.INIT();
        SprayScript.INIT();
        SkinScript.INIT(true);
    }
}
