/*
 * Checks the weather of a battle through the field's environment manager: which units its values
 * affect, how its effect pieces spread over the sections, and when the rain filter runs. The tests
 * set a kind of weather or the player's setting, then read the manager, the scene's objects or the
 * filter.
 */
using static Fablemarch.Game.StageDataScript;

namespace Fablemarch.Game.Tests;

public sealed class EnvironmentTests : BattleBed
{
    EnvironmentManager Weather => Field.enviromentmanager;

    /// <summary>
    /// Collected anew at each access from the siblings of the field's object, by the start of their
    /// names.
    /// </summary>
    List<SceneObject> Pieces
    {
        get
        {
            var pieces = new List<SceneObject>();
            foreach (var thing in Field.Object.Parent!.Children)
                if (thing.Name.StartsWith("enviroment_effect", StringComparison.Ordinal)) pieces.Add(thing);
            return pieces;
        }
    }

    bool Rains => Loop.Scenes.Get<RainFilter>()!.Running;

    [Test]
    public void Weather_affects_only_heroes_and_only_if_it_is_active()
    {
        var hero = StageUnitScript.GET(3)!;
        var mob = StageUnitScript.GET_LIST().First(unit => unit.kind == Unit.KIND.MOB);
        Weather.SetEnvValue((int)ENV.HOT, 0.8f);
        // A value of 1 changes nothing: the mob gets it, and so does the hero for a kind that
        // isn't active.
        Assert.That(
            (Weather.GetEnvValue(hero, (int)ENV.HOT), Weather.GetEnvValue(hero, (int)ENV.SNOW),
                Weather.GetEnvValue(mob, (int)ENV.HOT)), Is.EqualTo((0.8f, 1f, 1f)));
        Weather.SetEnvValue((int)ENV.NONE, 0.5f);
        Seconds(FrameTime);
        Assert.That((Weather.GetEnvKind(), Weather.GetEnvValue(hero, (int)ENV.HOT), Pieces.Count),
            Is.EqualTo((0, 1f, 0)), "the next battle has no weather");
    }

    [Test]
    public void Two_weather_effects_alternate_between_the_sections()
    {
        Weather.SetEnvValue((int)ENV.SNOW, 0.8f);
        Weather.TurnEnvironmentEffect(false);
        Weather.TurnEnvironmentEffect(true);
        Assert.That(Pieces.Select(piece => piece.Active), Is.EqualTo(new[] { false, false }),
            "no section is assigned yet");

        // Three starts meet two pieces, so the third call moves the piece from 0 on to 48, and 24
        // and 48 remain.
        foreach (float start in new[] { 0f, 24, 48 }) Weather.SetEnvironmentEffectPosition(start, 15);
        Assert.That(Pieces.Select(piece => piece.Transform.LocalPosition),
            Is.EquivalentTo(new Vector3[] { new(24, 0, 15), new(48, 0, 15) }));
        Assert.That(Pieces.Select(piece => piece.Active), Is.EqualTo(new[] { true, true }));
    }

    [Test]
    public void Rain_follows_the_setting_of_the_player()
    {
        Weather.TurnEnvironmentEffect(false);
        // Rain that is set while effects are off starts once they are turned on, and another kind
        // of weather ends it.
        Weather.SetEnvValue((int)ENV.RAIN, 0.8f);
        Assert.That(Rains, Is.False);
        Weather.TurnEnvironmentEffect(true);
        Assert.That(Rains, Is.True);
        Weather.SetEnvValue((int)ENV.ALL, 0.8f);
        Assert.That(Rains, Is.False);
    }
}
