/*
 * Checks in the league scene that the camera keeps the fighters in the picture, and that a hero
 * who uses a skill is drawn in front. The camera tests place their units first and then call See,
 * which starts the game camera, gives it time to move, and checks where the units appear on the
 * screen. The test of the skill doesn't use See, but compares the depth bias of two figures.
 */
namespace Fablemarch.Game.Tests;

public sealed class LeagueCameraTests : BattleBed
{
    protected override GameMaster.SceneType Scene => GameMaster.SceneType.LEAGUE;

    [SetUp]
    public void OpenWindow() => Loop.View.HasWindow = true;

    [TestCase(6, 4)]
    [TestCase(2, 2)]
    [TestCase(8, 1)]
    public void League_camera_shows_all_ten_heroes(float apart, float spread)
    {
        var all = new List<SceneObject>();
        for (int i = 0; i < 5; i++)
        {
            // Puts each side on a slanting line around its centre. With a spread of 4, the offsets
            // ahead are -4, -2, 0, 2 and 4, and those aside are the reverse. For the case (2, 2),
            // blue reaches from X -4 to 0 and the other side from 0 to 4, so they meet.
            float ahead = (i - 2) * spread / 2, aside = (2 - i) * spread / 2;
            all.Add(Place(3, isBlue: true, -apart + ahead, aside));
            all.Add(Place(5, isBlue: false, apart + ahead, aside));
        }
        See(all);
    }

    [Test]
    public void League_camera_shows_a_hero_thrown_over_the_edge_on_either_side()
    {
        foreach (bool isBlue in new[] { true, false })
        {
            SceneObject[] both = [Place(3, isBlue, 11, -13), Place(5, !isBlue, 0, 4)];
            See(both);
            // Otherwise the pair of the first round would still be there in the second one, which
            // swaps the sides.
            foreach (var unit in both) unit.Active = false;
        }
    }

    [TestCase(-12)]
    [TestCase(11)]
    public void Fight_at_the_edge_of_the_arena_is_in_the_middle_of_the_picture(float x)
    {
        SceneObject[] both = [Place(3, isBlue: true, x - 1.5f, 2), Place(5, isBlue: false, x + 1.5f, 4)];
        See(both);
        // Averages the places where the two are drawn, which stand 1.5 to either side of x.
        float middle = both.Average(static unit => BattleContext.Camera.ToScreen(LastBlow.FindDrawnPlace(unit)).X);
        Assert.That(middle, Is.EqualTo(Ui.Size.X / 2).Within(150));
    }

    [Test]
    public void Hero_who_uses_a_skill_in_a_match_is_drawn_in_front_of_others()
    {
        SceneObject hero = Place(3, isBlue: true, -1, 0), friend = Place(2, isBlue: true, 1, 0),
            rival = Place(5, isBlue: false, 2, 0);
        // The skill names its target by id. The friend isn't registered, as he only serves for
        // comparison.
        BattleContext.Heroes.setHeros(hero, 0);
        BattleContext.Heroes.setHeros(rival, LineupManager.MEMBEM_MAX);
        Seconds(0.1f);
        hero.Get<StageAnimationHandler>()!.commandPlaySkill3([-1f, 0f, 0f, rival.Get<CommandName>()!.id]);
        Seconds(0.1f);
        Assert.That(hero.Get<Figure>()!.DepthBias, Is.GreaterThan(friend.Get<Figure>()!.DepthBias));
    }

    void See(IEnumerable<SceneObject> all)
    {
        BattleContext.Camera.playGameCamera();
        // The camera needs time to reach the units; the checks below hold for where it ends up.
        Seconds(4);
        foreach (var unit in all)
        {
            var on = BattleContext.Camera.ToScreen(LastBlow.FindDrawnPlace(unit));
            // Leaves a margin of 20 at the left and the right, but none at the top and the bottom.
            Assert.That((on.X > 20 && on.X < Ui.Size.X - 20, on.Y > 0 && on.Y < Ui.Size.Y), Is.EqualTo((true, true)),
                $"{unit.Transform.Position} at {on}");
        }
    }
}
