/*
 * Checks in the island defence scene which units the camera's focus leaves out, by placing heroes
 * and enemies by hand, running FightFocus over them and asking which ones get a shift.
 */
namespace Fablemarch.Game.Tests;

public sealed class DefenceCameraTests : BattleBed
{
    protected override GameMaster.SceneType Scene => GameMaster.SceneType.WARISLAND_DEFENCE;

    [Test]
    public void Camera_leaves_out_a_lone_shooter_but_shows_who_fights_a_hero()
    {
        SceneObject[] group = [Place(3, isBlue: true, -2, 9), Place(5, isBlue: true, 0, 10),
            Place(2004, isBlue: false, -1, 11), Place(2004, isBlue: false, 1, 11)];
        var away = Place(7, isBlue: true, 3, -2);
        var opponent = Place(2004, isBlue: false, 5, -4);
        var shooter = Place(2004, isBlue: false, -7, -9);
        BattleContext.Heroes.heros.Clear();
        BattleContext.Heroes.heros.AddRange([group[0], group[1], away]);
        var focus = new FightFocus { Deepest = 10 };
        // Only the state after 240 updates is judged, so FightFocus has time to settle. A shift
        // other than zero marks a unit as left out.
        for (int i = 0; i < 240; i++) focus.Update([.. group, away, opponent, shooter], FrameTime, near: 4.5f);
        Assert.That(((SceneObject[])[away, opponent, shooter]).Select(unit => focus.FindShift(unit) != Vector3.Zero),
            Is.EqualTo(new[] { false, false, true }));
    }
}
