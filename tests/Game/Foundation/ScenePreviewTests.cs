/*
 * Checks what happens to a ScenePreview when its window is hidden. An unfinished picture must no
 * longer count as undrawn in the atlas, and the scene it has loaded must be released. Both tests
 * let a few frames pass with Open before they hide the window.
 */
namespace Fablemarch.Game.Tests;

public sealed class ScenePreviewTests : GameBed
{
    [Test]
    public void Unfinished_preview_that_was_hidden_is_not_waited_for()
    {
        Loop.View.HasWindow = true;
        var atlas = Interface.Get(Loop).PictureAtlas;
        var window = new SceneObject("Window");
        var preview = window.Add<ScenePreview>();
        preview.Rect.Size = new(100, 80);
        // With this empty handler the preview remains unfinished, so the atlas still waits for it
        // after three frames.
        preview.Preparing = _ => { };
        preview.Template = "templates/lobby/square/wood";
        Open();
        int asked = atlas.Undrawn;
        window.Active = false;
        Assert.That((asked, atlas.Undrawn), Is.EqualTo((1, 0)));

        window.Active = true;
        Open();
        // Shown again, the preview is waited for once more, and only once.
        Assert.That(atlas.Undrawn, Is.EqualTo(1));
    }

    [Test]
    public void Hidden_preview_keeps_nothing_in_memory()
    {
        const string Wood = "templates/lobby/square/wood";
        Loop.View.HasWindow = true;
        var window = new SceneObject("Window");
        var preview = window.Add<ScenePreview>();
        preview.Rect.Size = new(100, 80);
        preview.Template = Wood;
        Open();
        var place = Loop.Assets.Load<SceneObject>(Wood);
        window.Active = false;
        // A different object means that the first one was no longer kept and had to be loaded
        // again.
        Assert.That(Loop.Assets.Load<SceneObject>(Wood), Is.Not.SameAs(place));
    }

    void Open()
    {
        for (int i = 0; i < 3; i++) Loop.Advance(FrameTime); // Without a window nothing is rendered.
    }
}
