/*
 * Tests a pickup in a battle: the amount that its "used" clip shows, the effect that carries its
 * buff to a hero, and when an edge of the picture cuts it off. Both tests first place a hero and
 * an enemy and let the field set up its interaction manager. Then the placement manager creates
 * the thing, its figure gets a model, and SetInteracionEffect comes last. After that the tests
 * change health, position or attackers, advance the loop and read the result.
 */
namespace Fablemarch.Game.Tests;

public sealed class PickupTests : BuffBed
{
    const int Portal = 9370;

    [Test]
    public void Pickup_shows_how_much_is_left_and_gives_its_buff_at_the_end()
    {
        var hero = Place(Joan, true, 4, 7);
        Place(Wolf, false, 20, 7);
        Field.SetInteractionManager();
        var thing = Field.placementmanager.InitInteraction(new HeroData(Portal, 1, 0), new(12, 0, 7), 0)!;
        thing.Get<Figure>()!.Model = Loop.Assets.Load<Model>("keepsake_1");
        Field.interactionManager!.SetInteracionEffect();
        var (status, player) = (thing.Get<StageUnitStatus>()!, thing.Get<ClipPlayer>()!);
        Fight();
        Assert.That(Used(), Is.Zero);
        // Half of the health is gone, so the clip has to end at 0.5. After 0.1 s it may only have
        // come to between 0.05 and 0.3, and a jump straight to 0.5 fails.
        status.updateCurrentHP(status.GetBaseHP() / 2);
        Seconds(0.1f);
        Assert.That(Used(), Is.InRange(0.05f, 0.3f), "the amount decreases gradually");
        Seconds(1);
        // Another clip started with StopMode.All must leave the amount at 0.5 instead of letting
        // it run up from zero again.
        player.Play("damage", StopMode.All);
        Seconds(0.2f);
        Assert.That(Used(), Is.EqualTo(0.5f).Within(0.01f), "a hit doesn't increase the amount again");
        Loop.View.HasWindow = true;
        thing.Get<InteractionHandler>()!.CheckDie(null, 100_000);
        // The effect is looked for while it is still on its way. The clip is read 3 s later, when
        // it must stand at its very end.
        Seconds(0.1f);
        Assert.That(Loop.View.Effects.ToArray().OfType<PickupEffect>().Select(gift => gift.Target),
            Is.EqualTo(new[] { hero }), "the effect flies to the hero who gets the buff");
        Seconds(3);
        Assert.That(Used(), Is.EqualTo(player["used"]!.Length), "given");

        float Used() => player["used"]!.Time;
    }

    [Test]
    public void Pickup_is_hidden_only_while_an_edge_cuts_it_off()
    {
        var hero = Place(Joan, true, 10, 7);
        Place(Wolf, false, 14, 7);
        Field.SetInteractionManager();
        var thing = PlaceThing();
        Loop.View.HasWindow = true;
        var pickup = thing.Get<Pickup>()!;
        float width = Interface.Get(Loop).Size.X;
        Assert.Multiple(() =>
        {
            Assert.That(IsHiddenAt(width / 2), Is.False, "in the middle");
            Assert.That(IsHiddenAt(0), Is.True, "half of it is outside");
            Assert.That(IsHiddenAt(-width), Is.False, "completely outside, from where it may come in");
        });

        // The last check left the pickup far outside, where it isn't hidden. It has to be cut off
        // again, or the next check would prove nothing about the hero.
        IsHiddenAt(0);
        thing.Get<InteractionHandler>()!.AddInteractionAttackers(hero.Get<StageAIHandler>()!);
        Assert.That(IsHiddenAt(0), Is.False, "a hero is working on it");
        thing.Get<InteractionHandler>()!.RemoveAllInteractionAttacker();
        // The pickup bursts while it is hidden, so that the next one would show it if it took over
        // the opacity.
        IsHiddenAt(0);
        thing.Get<InteractionHandler>()!.Burst();
        var aura = new List<Effect>();
        PlaceThing().CollectBelow(aura);
        Assert.That(aura.Select(static effect => effect.Opacity), Is.Not.Empty.And.All.EqualTo(1), "the next pickup");

        SceneObject PlaceThing()
        {
            var placed = Field.placementmanager.InitInteraction(new HeroData(Portal, 1, 0), new(12, 0, 7), 0)!;
            placed.Get<Figure>()!.Model = Loop.Assets.Load<Model>("keepsake_1");
            Field.interactionManager!.SetInteracionEffect();
            return placed;
        }

        // Holds the pickup at a horizontal place of the screen for 60 frames, because the camera
        // may move meanwhile. The step is the width of one unit of the world on the screen: if
        // that is 50 and the pickup is 100 too far left, it moves by 2.
        bool IsHiddenAt(float x)
        {
            for (int i = 0; i < 60; i++)
            {
                var camera = BattleContext.Camera;
                float step = camera.ToScreen(thing.Transform.Position + Vector3.UnitX).X
                    - camera.ToScreen(thing.Transform.Position).X;
                thing.Transform.Position += new Vector3((x - camera.ToScreen(thing.Transform.Position).X) / step, 0, 0);
                Loop.Advance(1 / 60f);
            }
            return pickup.IsCutOff;
        }
    }
}
