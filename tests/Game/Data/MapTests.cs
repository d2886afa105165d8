/*
 * Checks that map files get default values, lose unusable units and survive reading and writing
 * without a change.
 */
namespace Fablemarch.Game.Tests;

public sealed class MapTests : TableBed
{
    [Test]
    public void Empty_map_has_default_values_and_misplaced_units_are_removed()
    {
        var map = MapJsonManager.GetSaveJsonToObject("{}");
        Assert.That((map.S.SS, map.S.ES, map.S.WT, map.S.WC, map.P.Count), Is.EqualTo((1, 5, 10, 0, 0)));
        // Reading already drops unit 5, which has no S. Unit 7 with S = 9 stays until
        // DropMisplaced is told that 3 is the last valid value.
        map = MapJsonManager.GetSaveJsonToObject("""{"S":{"WC":2},"P":[{"ID":5},{"ID":6,"S":1},{"ID":7,"S":9}]}""");
        Assert.That(map.P.Select(placed => placed.ID), Is.EqualTo(new[] { 6, 7 }));
        map.DropMisplaced(last: 3);
        Assert.That(map.P.Select(placed => placed.ID), Is.EqualTo(new[] { 6 }));
    }

    [Test]
    public void Map_file_is_read_and_written_unchanged()
    {
        string text = Loop.Assets.Text("map/3-2.json")!;
        Assert.That(System.Text.Json.JsonSerializer.Serialize(MapJsonManager.GetSaveJsonToObject(text)),
            Is.EqualTo(text));
        // A camera file that doesn't exist gives an object with a zero field of view instead of an
        // exception.
        Assert.That(
            (MapJsonManager.GetCameraJsonToFile(1).DefaultCameraFOV > 0,
                MapJsonManager.GetCameraJsonToFile(999).DefaultCameraFOV), Is.EqualTo((true, 0f)));
    }
}
