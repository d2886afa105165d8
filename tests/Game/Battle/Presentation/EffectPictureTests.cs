/*
 * Turns what effects and a chain attack film show into lines of text and compares these with the
 * recorded effects.txt and film.txt. Draw builds a fresh loop for one effect, sets it up while it
 * is inactive and lets Summary describe it at three moments. The film test instead steps the bed's
 * own loop and adds the camera and the figures to each summary. Numbers are formatted with the
 * invariant culture and the effects are sorted by ordinal name, so that the lines don't depend on
 * the machine.
 */
using System.Globalization;
using System.Reflection;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Compares what effects and the film of a chain attack show with recorded summaries. After an intended change, record
/// them again:
/// <code>GOLDEN=new dotnet test tests/Game --filter EffectPicture</code>
/// </summary>
public sealed class EffectPictureTests : GameBed
{
    /// <summary>
    /// One buffer that Summary has the view fill for each picture. Its content has to be read
    /// before the next call.
    /// </summary>
    readonly Quads quads = new();

    /// <summary>
    /// Draws each effect with its default values, and with each other value of its switches and of what is usually 0.
    /// </summary>
    [Test]
    public void Effects_look_as_recorded()
    {
        var seen = new List<string>();
        var types = typeof(ReactionPose).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Effect)));
        foreach (var type in types.OrderBy(type => type.Name, StringComparer.Ordinal))
        {
            seen.Add($"{type.Name}{Draw(type, _ => { })}");
            // An instance without any setup tells the default values, against which the variants
            // are chosen below.
            var usual = Activator.CreateInstance(type);
            foreach (var property in type.GetProperties(
                BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly).Where(one => one.CanWrite))
            {
                // A switch offers both values, a float whose default is 0 offers 1, and an enum
                // other than EffectSprite offers all its values. Anything else offers none, so a
                // float with the default 0.5 adds no line.
                object[] values = property.PropertyType == typeof(bool) ? [false, true]
                    : property.GetValue(usual) is 0f ? [1f]
                    : property.PropertyType.IsEnum && property.PropertyType != typeof(EffectSprite)
                        ? [.. Enum.GetValues(property.PropertyType)]
                        : [];
                // The default was already drawn above, so it is left out: a switch that is false
                // by default adds just the line for true.
                foreach (object value in values.Where(value => !value.Equals(property.GetValue(usual))))
                    seen.Add(
                        $"{type.Name} {property.Name}={value}{Draw(type, effect => property.SetValue(effect, value))}");
            }
        }
        // Only a missile that flies has a tail.
        foreach (var shape in (ProjectileShape[])[ProjectileShape.Light, ProjectileShape.Arrow])
            seen.Add(
                $"{shape} in flight{Draw(typeof(ProjectileEffect), missile => Throw((ProjectileEffect)missile, shape))}");
        RecordedLines.Compare("effects.txt", seen);

        // Runs as the prepare step of Draw, so the missile has its shape and its start before its
        // object becomes active.
        static void Throw(ProjectileEffect missile, ProjectileShape shape)
        {
            missile.Kind = shape;
            missile.Object.Add<FxThrow>().startPos = new(-4, 2, 1);
        }
    }

    [Test]
    public void Film_of_a_chain_attack_looks_as_recorded()
    {
        const float Every = 0.3f;
        Gallery.Open("chainattackfilm");
        Loop.View.HasWindow = true;
        var seen = new List<string>();
        // Pictures are taken after each step of 0.3 s and before the end: a film of 1 s would give
        // 0.3, 0.6 and 0.9.
        for (int picture = 1; picture * Every < ChainAttackFilm.LengthFor(heroes: 3); picture++)
        {
            Seconds(Every);
            var camera = Loop.View.Cameras[0];
            string figures = string.Concat(
                Loop.View.Figures.ToArray().Select(figure => string.Create(CultureInfo.InvariantCulture,
                    $" {figure.Object.Name} {figure.Transform.Position:0.0} {figure.Transform.Euler.Y:0} {figure.Material.Flash.A}")));
            seen.Add(
                string.Create(CultureInfo.InvariantCulture,
                    $"{picture * Every:0.0} s: camera {camera.Transform.Position:0.00}{figures}{Summary(camera)}"));
        }
        RecordedLines.Compare("film.txt", seen);
    }

    /// <summary>Returns summaries of three moments.</summary>
    string Draw(Type type, Action<object> prepare)
    {
        const int Moments = 3;
        // A new one each time, because the number of an effect's object decides how its sparks fly.
        var loop = new Loop();
        loop.View.HasWindow = true;
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new(0, 1, -12);
        // Stays inactive until prepare has set the properties, so the effect is first active with
        // the values under test.
        var thing = new SceneObject("Effect") { Active = false };
        (thing.Transform.LocalPosition, thing.Transform.LocalEuler) = (new(0, 1, 0), new(20, 60, 0));
        // The type is known only at run time, so the overload of Add with one type parameter and
        // no arguments is found and closed by reflection.
        var effect = (Effect)typeof(SceneObject).GetMethod(nameof(SceneObject.Add), 1, [])!.MakeGenericMethod(type)
            .Invoke(thing, [])!;
        prepare(effect);
        thing.Active = true;
        string seen = "";
        for (int i = 0; i < Moments; i++)
        {
            // Divides the length by four, so the moments lie at 1/4, 2/4 and 3/4 of it and the end
            // isn't drawn. An effect without a positive length is treated as if it lasted 1 s.
            loop.Advance((effect.Length > 0 ? effect.Length : 1) / (Moments + 1));
            seen += Summary(camera);
        }
        return seen;
    }

    /// <summary>Number of quads that the camera sees, their size, middle and average colour.</summary>
    string Summary(Camera camera)
    {
        camera.Object.Loop.View.Fill(quads, camera, 16 / 9f);
        // Returns before the averages, which would divide by zero corners.
        if (quads.Count == 0) return " | nothing";
        // The extremes are swapped on purpose, so that the first corner replaces both.
        Vector3 least = new(float.MaxValue), most = new(float.MinValue), sum = default;
        Vector4 color = default;
        foreach (var corner in quads.Vertices)
        {
            least = Vector3.Min(least, corner.Pos);
            most = Vector3.Max(most, corner.Pos);
            sum += corner.Pos;
            // Takes the packed colour apart from its lowest byte upwards: 0x40302010 gives (16,
            // 32, 48, 64).
            color +=
                new Vector4(corner.Color & 255, corner.Color >> 8 & 255, corner.Color >> 16 & 255, corner.Color >> 24);
        }
        int corners = quads.Vertices.Length;
        return string.Create(CultureInfo.InvariantCulture,
            $" | {quads.Count} quads {most - least:0.00} at {sum / corners:0.00} {color / corners:0}");
    }
}
