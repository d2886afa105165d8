/*
 * Checks that a Vista gives up its page and its place once its window is no longer active. Open
 * runs three frames, enough for the request to show up.
 */
namespace Fablemarch.Game.Tests;

public sealed class VistaTests : GameBed
{
    [Test]
    public void Nobody_waits_for_a_place_that_was_left_before_it_was_painted()
    {
        Loop.View.Watched = true;
        var pages = Interface.Of(Loop).Pages;
        var window = new SceneObject("Window");
        var vista = window.Add<Vista>();
        vista.Rect.Size = new(100, 80);
        vista.Opening = _ => { };
        vista.Of = "templates/lobby/square/wood";
        Open();
        // Nothing gets painted here, so the page stays undrawn and can be counted.
        int asked = pages.Undrawn;
        window.Active = false;
        Assert.That((asked, pages.Undrawn), Is.EqualTo((1, 0)));

        window.Active = true;
        Open();
        Assert.That(pages.Undrawn, Is.EqualTo(1));
    }

    [Test]
    public void A_place_that_was_left_is_kept_by_nobody()
    {
        const string Wood = "templates/lobby/square/wood";
        Loop.View.Watched = true;
        var window = new SceneObject("Window");
        var vista = window.Add<Vista>();
        vista.Rect.Size = new(100, 80);
        vista.Of = Wood;
        Open();
        var place = Loop.Assets.Load<SceneObject>(Wood);
        window.Active = false;
        // A kept place would be the same object again; another one shows that it was let go and
        // read anew.
        Assert.That(Loop.Assets.Load<SceneObject>(Wood), Is.Not.SameAs(place));
    }

    void Open()
    {
        for (int i = 0; i < 3; i++) Loop.Advance(FrameTime); // Without a window, nothing is painted.
    }
}
