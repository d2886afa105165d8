/*
 * Draws a monster in front of a hero and compares pictures with the monster opaque, thin and
 * hidden, and with both hidden. Where thinning the monster changes the picture, the hero must be
 * visible behind it. This is done with and without smooth edges.
 */
using Fablemarch.Desktop;

namespace Fablemarch.Lobby.Tests;

public sealed class WorldPainterTests : GameBed
{
    [Test]
    public void Transparent_monster_shows_only_the_unit_behind_it([Values] bool smooth)
    {
        using var window = GameWindow.Open(new(320, 180), played: false);
        using var host = new GameHost(Loop, window, null) { SmoothEdges = smooth };
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new(0, 2, -12);
        Figure hero = Enter("joan", 3), monster = Enter("hrym", 0);
        byte[] whole = Picture();
        Loop.View.IsPrewarming = true;
        Assert.That(Picture(), Is.EqualTo(whole), "units are drawn only after the start");
        Assert.That(Loop.View.IsPrewarming, Is.False);
        monster.Opacity = 0.3f;
        byte[] thin = Picture();
        monster.Object.Active = false;
        byte[] alone = Picture();
        hero.Object.Active = false;
        byte[] empty = Picture();

        int[] seen = [.. Enumerable.Range(0, whole.Length).Where(at => whole[at] != thin[at])];
        Assert.That(seen, Has.Length.GreaterThan(100));
        // Bytes are taken in threes, one group per pixel: at = 7 gives 7 / 3 * 3 = 6, so bytes 6
        // to 8 are compared. A group equal with and without the hero has no hero in it.
        Assert.That(seen.Count(at => Enumerable.Range(at / 3 * 3, 3).All(part => alone[part] == empty[part])), Is.Zero, "the monster is opaque where no unit is behind it");

        byte[] Picture()
        {
            // Draws at least once, and again while the host still reports a read in progress.
            do
            {
                host.Advance(1 / 30f);
                host.Draw();
            }
            while (host.Reads);
            return host.Read();
        }
    }

    static Figure Enter(string name, float depth)
    {
        var figure = new SceneObject(name).Add<Figure>();
        (figure.Model, figure.Posing, figure.Shadow) = (Loop.Current.Assets.Load<Model>(name), true, false);
        figure.Transform.Position = new(0, 0, depth);
        return figure;
    }
}
