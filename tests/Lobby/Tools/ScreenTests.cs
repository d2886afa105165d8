/*
 * Opens screens in the "screens" scene of the gallery and checks what they draw, which texts they
 * show and what they leave in memory. Open passes the screen's name as a setting, and the tests
 * then advance the game with Seconds before they look at it. The names for the broadest test come
 * from the files in the content folder, so a new screen file is tested without a change here.
 */
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>Every screen with sample data.</summary>
public sealed partial class ScreenTests : GameBed
{
    static IEnumerable<string> Names =>
        from file in new FolderFiles(FolderFiles.Find("content")).In("screens")
            select Path.GetFileNameWithoutExtension(file);

    [TestCaseSource(nameof(Names))]
    public void Every_screen_opens_with_all_pictures_and_texts(string name)
    {
        Open(name);
        Seconds(1);
        Assert.That(Ui.Draw().Pieces, Is.GreaterThan(0), "the screen shows nothing");
        Assert.That(Keys(), Is.Empty, "missing texts");
        // The language and the shape change while the screen is open, so labels that are already
        // shown must update too.
        InterfaceLanguage.Get(Loop).SetLanguage("ja");
        Ui.Resize(1560, 720);
        Seconds(0.2f);
        Assert.That(Keys(), Is.Empty, "missing Japanese texts");
    }

    [TestCase("the world button", "World")]
    [TestCase("the hero button", "Heroes")]
    [TestCase("the Yarn House", "Station")]
    public void Tutorial_lights_cover_their_buttons(string light, string button)
    {
        using var file = File.OpenRead(Path.Combine(FolderFiles.Find("content"), "world", "tutorial.json"));
        var place = System.Text.Json.JsonDocument.Parse(file).RootElement.GetProperty("lights").GetProperty(light);
        float Number(string name, float otherwise) =>
            place.TryGetProperty(name, out var number) ? number.GetSingle() : otherwise;
        // Without "right" or "bottom" the middle is the point itself; with x=100 and right=200 it
        // is 150.
        var middle = new Vector2((Number("x", 0) + Number("right", Number("x", 0))) / 2,
            (Number("y", 0) + Number("bottom", Number("y", 0))) / 2);
        Open("square");
        foreach (int width in (ReadOnlySpan<int>)[1280, 1560])
        {
            Ui.Resize(width, 720);
            Seconds(0.5f);
            // The extra width moves a light by its anchor: at 1560 by 0 for LEFT, 280 for RIGHT
            // and 140 otherwise. At 1280 the shift is 0 for all of them.
            float shift = (width - 1280)
                * (TutorialScript.ANCHOR_X)Number("anchor_x", 0) switch
                {
                    TutorialScript.ANCHOR_X.LEFT => 0,
                    TutorialScript.ANCHOR_X.RIGHT => 1,
                    _ => 0.5f,
                };
            // The file's y runs against the y that Ui.At takes, hence 720 minus y. The hit object
            // may be any part below the button.
            Assert.That(Ui.At(new(middle.X + shift, 720 - middle.Y))!.IsBelow(Loop.Scenes.Find(button)!),
                $"at {width}");
        }
    }

    [Test]
    public void Language_change_is_visible_at_once()
    {
        Open("settings");
        InterfaceLanguage.Get(Loop).SetLanguage("ja");
        Assert.That(Loop.Scenes.Find("TopBar/Title")!.Get<Label>()!.DisplayedText, Is.EqualTo("設定"));
    }

    [TestCase("square")]
    [TestCase("heroes")]
    [TestCase("company_hall")]
    [TestCase("settings")]
    [TestCase("name")]
    public void Closed_screen_leaves_nothing_in_memory_and_a_steady_frame_allocates_nothing(string name)
    {
        // Only a weak reference comes back, because a strong one in this method would keep the
        // screen alive through the collections.
        var screen = OpenAndLeave(name);
        for (int i = 0; i < 3; i++) GC.Collect();
        Assert.That(screen.IsAlive, Is.False, "something holds a reference to the closed screen");
        Assert.That((Ui.Draw().Pieces, Loop.View.Figures.Length, Loop.View.Cameras.Length), Is.EqualTo((0, 0, 0)));
    }

    /// <summary>
    /// If this were inlined, its local variable could stay in the caller's frame and keep the
    /// destroyed screen reachable.
    /// </summary>
    [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
    WeakReference OpenAndLeave(string name)
    {
        Open(name);
        Seconds(6);
        Assert.That(MeasureGarbage(5), Is.Zero);
        var screen = Loop.Scenes.Find(name)!;
        screen.Destroy();
        Seconds(1);
        return new WeakReference(screen);
    }

    void Open(string name)
    {
        var settings = new Settings();
        settings.Add($"name={name}");
        Gallery.Start(Loop, settings).Open("screens");
    }

    /// <summary>Labels that show a key because the text is missing.</summary>
    IEnumerable<string> Keys()
    {
        var labels = new List<Label>();
        Loop.Scenes.Root.CollectBelow(labels);
        return from label in labels where Key().IsMatch(label.DisplayedText) select $"{label.Object.Name}: {label.DisplayedText}";
    }

    /// <summary>
    /// A key is a word with an underscore after its first letters or digits: "hero_name" matches,
    /// "Level 5" does not.
    /// </summary>
    [GeneratedRegex(@"\b[A-Za-z0-9]+_[A-Za-z0-9_]+\b")]
    private static partial Regex Key();
}
