/*
 * Shows a browsable list of effects on the left and camera filters on the right. Two cameras share
 * one view: the first draws the world and takes the filters, the second draws the spotlight's
 * layer over it. Choose swaps the running effect for the chosen row, which may be an effect class,
 * an effect template or a timed sample for FxSamplePlayer. ShowFilters changes the world camera
 * alone.
 */
namespace Fablemarch.Tools;

public sealed class EffectsExhibit : Exhibit
{
    static Vector3 Chest => new(0, 1, -0.5f);

    public override string About => "all effects and timed animations, and the filters of cameras";

    public override void Open(Loop loop, Settings settings)
    {
        new SceneObject("Stage").Add<StageView>().Stage = loop.Assets.Load<Stage>("desert");
        var world = NewCamera("Camera", order: 0);
        // The second camera draws only the spotlight's layer, over what the first has drawn and changed.
        var over = NewCamera("Spotlight", order: 1);
        int spotlight = loop.Layers.Mask("spotlight");
        over.Layers = spotlight;
        over.Clears = false;
        // The complement leaves the hero out of the filtered picture. He is drawn afterwards by
        // the second camera, so with the grey filter the world fades and he keeps his colours.
        world.Layers = ~spotlight;

        var hero = new SceneObject("Hero") { Layer = loop.Layers["spotlight"] };
        hero.Transform.Euler = new(0, 160, 0);
        hero.Add<Figure>().Model = loop.Assets.Load<Model>("joan");
        hero.Add<ClipPlayer>().Play("idle");

        // Templates are found by the prefix fx_ and listed without their extension, so a new file
        // with that prefix appears here by itself.
        string[] named = [.. from file in loop.Assets.Files.In("templates") where file.StartsWith("fx_")
            select Path.GetFileNameWithoutExtension(file)];
        // Finds the effect classes by reflection. Abstract ones are left out, as they can't be
        // created from a template.
        Type[] effects = [.. from type in Gallery.Floors.SelectMany(floor => floor.GetTypes())
            where type.IsSubclassOf(typeof(Effect)) && !type.IsAbstract
            orderby type.Name
            select type];
        var screen = SelectionScreen.Open(loop, "Effects and filters", before: true);
        var steps = screen.Object.Add<FxSamplePlayer>();
        SceneObject? shown = null;
        (string Name, string About)[] rows = [.. effects.Select(type => (type.Name.Replace("Effect", ""), "")),
            .. named.Select(name => (name, "")),
            .. FxSample.All.Select(step => (step.Name, step.About))];
        // Matches the start of a row's name without regard to case; names of classes have lost
        // "Effect" by now, so "heal" finds HealEffect. No match gives -1, which becomes the first
        // row.
        int first = Math.Max(0,
            Array.FindIndex(rows,
                row => row.Name.StartsWith(settings.Text("effect", "Heal"), StringComparison.OrdinalIgnoreCase)));
        screen.ShowLeft(rows, Choose, first);
        Choose(first);
        ShowFilters(screen, world, settings);

        // The rows are three lists in a line, and the index tells which one is meant. With 10
        // classes and 4 templates, row 12 has step -2 and is template 2, while row 14 has step 0
        // and is the first sample.
        void Choose(int chosen)
        {
            shown.OrNull()?.Destroy();
            int step = chosen - effects.Length - named.Length;
            // Timed samples play without the hero, so he is hidden for them and returns with the
            // next effect.
            hero.Active = step < 0;
            if (step >= 0) shown = null;
            else if (chosen < effects.Length) shown = Play(loop, effects[chosen]);
            else shown = Play(named[chosen - effects.Length]);
            // Null for an effect row tells the sample player that no sample is chosen, which ends
            // the influence of the former row.
            steps.Show(step < 0 ? null : FxSample.All[step]);
        }
    }

    /// <summary>Lists the filters of a camera, and shows the world through the chosen one.</summary>
    static void ShowFilters(SelectionScreen screen, Camera world, Settings settings)
    {
        (string Name, string About, float Grey, float Blur, float Twirl)[] filters =
        [
            ("plain", "", 0, 0, 0),
            ("grey", "the world fades, the hero stays", 1, 0, 0),
            ("blur", "", 0, 0.6f, 0),
            ("twirl", "", 0, 0, 160),
            ("all", "", 0.7f, 0.3f, -120),
        ];
        // An unknown filter name falls back to "plain", the first entry.
        int filter = Math.Max(0, Array.FindIndex(filters, one => one.Name == settings.Text("filter", "plain")));
        screen.ShowRight([.. filters.Select(one => (one.Name, one.About))], Use, filter);
        Use(filter);

        void Use(int chosen)
        {
            world.Grey = filters[chosen].Grey;
            world.Blur = filters[chosen].Blur;
            world.Twirl = filters[chosen].Twirl;
        }
    }

    /// <summary>
    /// Both cameras get the same position and target, because their pictures are laid over each
    /// other and would otherwise not match.
    /// </summary>
    static Camera NewCamera(string name, int order)
    {
        var camera = new SceneObject(name).Add<Camera>();
        camera.Order = order;
        camera.Transform.Position = new(0, 2.6f, -7);
        camera.LookAt(new(0, 1.1f, 0));
        return camera;
    }

    /// <summary>Creates and plays an effect by the name that battles and buffs use.</summary>
    static SceneObject Play(string name)
    {
        var shown = Resources.Load<SceneObject>(name)!.Copy();
        // An effect meant for the chest is raised there; others, and objects without FxEffect,
        // stay at the origin.
        shown.Transform.Position = shown.Get<FxEffect>()?._node is ActorNode.Type.ModelChest ? Chest : default;
        shown.Active = true;
        return shown;
    }

    static SceneObject Play(Loop loop, Type type)
    {
        // Builds a one-element template from the class name, with repeats='yes' so that the effect
        // can be watched for longer than one run.
        var shown = loop.Templates.Read($"<object name='Effect' at='0 0 0'><{type.Name} repeats='yes'/></object>")
            .Copy();
        // Classes without an entry play at the origin, so an effect that belongs higher up needs
        // its own case here.
        shown.Transform.Position = type.Name switch
        {
            "SlashEffect" or "BurstEffect" or "BiteEffect" or "BoltEffect" or "ArrowEffect" => Chest,
            "StunEffect" => new(0, 1.9f, 0),
            "GlowEffect" => new(0.8f, 0.3f, -0.5f),
            _ => default,
        };
        shown.Transform.Euler = new(0, 160, 0);
        // A bolt needs an end point besides its position.
        if (shown.Get<BoltEffect>() is { } bolt) bolt.Goal = new(3, 1.2f, 0);
        return shown;
    }
}
