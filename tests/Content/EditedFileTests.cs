/*
 * Builds a small copy of the game's content twice, before and after edited files are written under
 * made/, and compares the two outputs. CopyTheSmallWorld fills a temporary folder and keeps the
 * first build in own, which gives tests both the valid texts to edit and the expected result. A
 * test then calls Write and after that Build, since a Builder sees only what is in the folder when
 * it is made. Usable edits have to appear in the output, unusable ones have to be listed in
 * Made.LeftOut without changing it. The last test leaves the copy aside and checks the edited
 * files of the real content.
 */
using System.Text.Json;
using Fablemarch.Content.Checks;
using Fablemarch.Content.Maps;

namespace Fablemarch.Content.Tests;

/// <summary>Files made by hand in content/made replace the built ones if a battle can use them.</summary>
public sealed class EditedFileTests
{
    /// <summary>
    /// Temporary folder of the current test, which Sweep deletes with everything in it, so edits
    /// never touch the content in the repository.
    /// </summary>
    string folder = "";
    /// <summary>
    /// Build from before the test writes its edits. Tests take valid JSON from its output and
    /// compare later builds with it.
    /// </summary>
    Builder own = null!;

    /// <summary>
    /// Files are copied as text through Write, which also creates their subfolders. The build comes
    /// last because it needs the complete copy.
    /// </summary>
    [SetUp]
    public void CopyTheSmallWorld()
    {
        folder = Directory.CreateTempSubdirectory("content").FullName;
        foreach (string path in Directory.GetFiles(ContentFolders.Small, "*", SearchOption.AllDirectories))
            Write(Path.GetRelativePath(ContentFolders.Small, path), File.ReadAllText(path));
        own = Build();
    }

    [TearDown]
    public void Sweep() => Directory.Delete(folder, recursive: true);

    [Test]
    public void Edited_map_camera_and_weapon_replace_the_built_ones()
    {
        var map = JsonSerializer.Deserialize<MapFile>(own.Output.Files["map/1-1.json"])!;
        // Moves the first unit by only 0.25, because a unit outside its section would get the map
        // left out, and replaces the list A by a single entry.
        map = map with { P = [map.P[0] with { PZ = map.P[0].PZ + 0.25f }, .. map.P.Skip(1)], A = [new(2, [3], [4])] };
        var camera =
            JsonSerializer.Deserialize<CameraPreset>(own.Output.Files["camera/camera_0.json"])! with { MaxCameraFOV =
                61 };
        // Cuts the first record out of the built table, which has a record on its first line:
        // "[{...}," becomes "{...}". The replacement then changes one number in it.
        string weapon = own.Output.Files["tables/item_transfrom.json"].Split('\n')[0].TrimStart('[').TrimEnd(',', ']')
            .Replace("\"postionY\":0", "\"postionY\":0.3");
        // The line break at the end is written on purpose: the output is compared below with the
        // same JSON without it.
        Write("made/map/1-1.json", JsonSerializer.Serialize(map) + "\n");
        Write("made/camera/camera_7.json", JsonSerializer.Serialize(camera));
        // The edited table has just this one record. The length check below shows that the other
        // records of the built table remain.
        Write("made/tables/item_transfrom.json", $"[{weapon}]");

        var built = Build();
        Assert.That(built.Faults.All.Concat(built.Made.LeftOut), Is.Empty);
        Assert.That(built.Output.Files["map/1-1.json"], Is.EqualTo(JsonSerializer.Serialize(map)));
        Assert.That(built.Output.Files["camera/camera_7.json"], Is.EqualTo(JsonSerializer.Serialize(camera)));
        Assert.That(built.Output.Files["tables/item_transfrom.json"], Does.StartWith($"[{weapon}"));
        // Changing 0 to 0.3 adds two characters, so a table that had lost or gained a record would
        // have another length.
        Assert.That(built.Output.Files["tables/item_transfrom.json"].Length,
            Is.EqualTo(own.Output.Files["tables/item_transfrom.json"].Length + 2), "nothing else has changed");
        // A file that the first build lacks, such as camera_7.json, gives null here and so counts
        // as changed. The comparison also depends on the order in which Files lists its entries.
        Assert.That(
            built.Output.Files.Where(file => own.Output.Files.GetValueOrDefault(file.Key) != file.Value)
                .Select(file => file.Key),
                Is.EqualTo(new[] { "camera/camera_7.json", "map/1-1.json", "tables/item_transfrom.json" }));
    }

    /// <summary>
    /// A text that starts with a quotation mark is one member to be changed in the built file.
    /// Other texts, including the empty one, become the whole edited file.
    /// </summary>
    [TestCase("map/1-1", "{\"S\":{\"WC\":3", "cannot be read", TestName = "Incomplete map")]
    [TestCase("map/1-1", "{\"name\":\"somebody\"}", "this file isn't a map", TestName = "File of another kind")]
    [TestCase("map/1-1", "", "cannot be read", TestName = "Empty file")]
    [TestCase("map/1-1", "\"ID\":9999999,", "there is no unit 9999999", TestName = "Unknown unit on the map")]
    [TestCase("map/1-1", "\"CT\":88,", "there is no camera 88", TestName = "Missing camera")]
    [TestCase("map/1-1", "\"PZ\":44,", "stands outside section", TestName = "Unit outside its section")]
    [TestCase("camera/camera_0", "{\"DefaultCameraFOV\":0}", "the camera has no picture", TestName = "Camera with an angle of 0")]
    [TestCase("tables/item_transfrom", "[{\"hero_id\":1,\"scaleX\":\"wide\"}]", "this record has an unknown member", TestName = "Text instead of a number")]
    [TestCase("tables/item_effect_transfrom", "[{\"item_id\":1", "cannot be read", TestName = "Incomplete table")]
    public void Unusable_edited_file_is_reported_and_left_out(string file, string text, string why)
    {
        // The name up to the colon becomes the pattern. For "PZ":44, it is "PZ":[0-9.]+, so each
        // PZ with a plain number gets the value 44. Negative numbers don't match, as the pattern
        // has no minus sign.
        if (text.StartsWith('"')) // Replaces one value of a valid map.
            text = System.Text.RegularExpressions.Regex.Replace(own.Output.Files[$"{file}.json"],
                text[..(text.IndexOf(':') + 1)] + "[0-9.]+,", text);
        Write($"made/{file}.json", text);
        var built = Build();
        Assert.That(built.Made.LeftOut, Has.Some.StartsWith($"made/{file}.json:").And.Some.Contains(why));
        // An unusable edit is reported in LeftOut only. It doesn't count as a fault of the
        // content, and the output stays that of the first build.
        Assert.That(built.Faults.All, Is.Empty);
        Assert.That(built.Output.Files, Is.EqualTo(own.Output.Files));
    }

    /// <summary>
    /// Reads the real content folder directly, so a broken edit that somebody adds to the game
    /// fails here with its message.
    /// </summary>
    [Test]
    public void All_edited_files_of_the_game_are_usable() =>
        Assert.That(new Builder(ContentFolders.Real, Assets.Of(ContentFolders.Real)).Made.LeftOut, Is.Empty);

    /// <summary>
    /// Makes a new Builder each time, so edits written since the last call are taken into account.
    /// </summary>
    Builder Build() => new(folder, Assets.Of(folder), whole: false);

    /// <summary>
    /// Takes a name relative to the temporary folder, creates missing folders and overwrites an
    /// existing file.
    /// </summary>
    void Write(string name, string text)
    {
        string path = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
