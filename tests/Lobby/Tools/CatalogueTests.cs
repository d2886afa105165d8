/*
 * Checks the game's content in bulk, so that a broken file fails here and not in a running game.
 * Names from the gallery and the content folder, and effect classes found by reflection, become
 * test cases; maps, pictures and background builds are looped over inside one test. The case
 * sources are static because NUnit reads them before a fixture exists, so they open the content
 * folder themselves, while the tests load through Loop.Assets. A test loads or opens its item,
 * lets time pass with Seconds or Loop.Advance, and then looks at what the loop shows.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Rules for all scenes, figures with their clips, and stages.</summary>
public sealed class CatalogueTests : GameBed
{
    static IEnumerable<string> Scenes => Gallery.All.Select(exhibit => exhibit.Name);

    static FolderFiles Content => new(FolderFiles.Find("content"));

    /// <summary>
    /// The slice cuts five characters whatever the ending is, so the folder must hold nothing but
    /// .json files: "knight.json" gives "knight".
    /// </summary>
    static IEnumerable<string> Figures => from file in Content.In("figures") select file[..^".json".Length];

    /// <summary>
    /// The ending is checked first, because the slice would shorten other file names as well.
    /// </summary>
    static IEnumerable<string> Stages =>
        from file in Content.In("stages") where file.EndsWith(".json") select file[..^".json".Length];

    /// <summary>
    /// A new effect class in one of these assemblies is tested without being listed here. Abstract
    /// ones are left out because no object can be made of them.
    /// </summary>
    static IEnumerable<Type> Components =>
        Gallery.Floors.SelectMany(floor => floor.GetTypes())
            .Where(type => type.IsSubclassOf(typeof(Effect)) && !type.IsAbstract);

    [TestCaseSource(nameof(Scenes))]
    public void Every_scene_opens_runs_and_leaves_nothing_behind(string name)
    {
        Gallery.Open(name);
        Seconds(3);
        // The sum lets a scene pass that has an interface without figures, or figures without an
        // interface.
        Assert.That(Ui.Draw().Pieces + Loop.View.Figures.Length, Is.GreaterThan(0), "the scene shows nothing");
        Gallery.Open("scenes");
        Seconds(0.5f);
        // The scale of 1 catches a scene that slowed or stopped the clock and didn't restore it.
        Assert.That((Loop.View.Figures.Length, Loop.View.Cameras.Length, Loop.View.Effects.Length, Loop.Clock.Scale),
            Is.EqualTo((0, 0, 0, 1f)));
        Ui.Press(Key.Back);
        Seconds(0.1f);
        Assert.That(Loop.Ended, "the back key in the list ends the game");
    }

    [TestCaseSource(nameof(Figures))]
    public void Every_figure_plays_each_clip_and_its_skills_have_an_effect(string name)
    {
        var figure = new SceneObject(name).Add<Figure>();
        figure.Model = Loop.Assets.Load<Model>(name);
        var player = figure.Object.Add<ClipPlayer>();
        Assert.That(figure.Model!.Vertices.Length, Is.GreaterThan(0));
        foreach (string clip in figure.Model.ClipNames)
        {
            var state = player.Play(clip)!;
            // The pose is taken from the middle of the clip: one of 2 seconds is set to 1 before
            // the frame is computed.
            state.Time = state.Length / 2;
            Loop.Advance(FrameTime);
            // If one of the three numbers is NaN or infinite, so is their sum, so a single check
            // is enough for them.
            foreach (var bone in figure.Bones)
                Assert.That(float.IsFinite(bone.M11 + bone.M41 + bone.M42), $"{clip} breaks the skeleton");
            // The sixth skill clip is played when a hero leaves, the seventh when he sits down in a story scene.
            if (clip.StartsWith("skill") && clip is not ("skill6" or "skill7"))
                Assert.That(
                    state.Clip.Events.Any(moment =>
                        moment.Name is "DamageEvent" or "ThrowEvent" or "ThrowBuffEvent" or "Buff"),
                        $"{clip} has no event that hits");
        }
    }

    [Test]
    public void Figures_built_in_the_background_are_identical()
    {
        Loop.View.HasWindow = true; // Without a window, no meshes are built.
        // Real threads replace the way work is run, so the builds can overlap and finish in any
        // order.
        Loop.RunInBackground = work => ThreadPool.QueueUserWorkItem(_ => work());
        string[] names = [.. Figures.Take(24)];
        var built = new Dictionary<string, Model?>();
        // Add throws on a name it already has, so a model that is delivered twice fails the test.
        foreach (string name in names) Loop.Meshes.Build(name, model => built.Add(name, model));
        // The loop advances by a frame at each poll, and so keeps running while the threads work.
        // After 20 seconds the test gives up.
        Assert.That(() => { Loop.Advance(FrameTime); return built.Count; },
            Is.EqualTo(names.Length).After(20).Seconds.PollEvery(10).MilliSeconds);
        foreach (string name in names)
            Assert.That(built[name]!.Vertices.SequenceEqual(Loop.Assets.Load<Model>(name)!.Vertices), name);
    }

    [Test]
    public void Every_listed_picture_is_a_file_of_its_size()
    {
        Assert.That(Ui.PictureAtlas.Names, Is.Not.Empty);
        foreach (var sprite in Ui.PictureAtlas.Names.Select(name => Ui.PictureAtlas.Find(name)!))
        {
            // A missing file gives null, which differs from any size, so the test fails with the
            // name of the picture and not with an exception.
            using var file = Loop.Assets.Files.Open($"pictures/{sprite.Name}.png");
            Assert.That(file == null ? null : Png.SizeOf(file), Is.EqualTo((sprite.Width, sprite.Height)), sprite.Name);
        }
    }

    [Test]
    public void Summon_boss_has_a_clip_for_every_turn()
    {
        // The query keeps the turns without a clip, so a failure lists exactly those.
        var monster = Loop.Assets.Load<Model>("archive_colossus")!;
        Assert.That(
            new[] { "left_45", "left_90", "left_135", "right_45", "right_90", "right_135", "right_180" }.Where(turn =>
                monster.Clip(turn) == null), Is.Empty);
    }

    [TestCaseSource(nameof(Stages))]
    public void Every_stage_can_be_built(string name)
    {
        var stage = Loop.Assets.Load<Stage>(name)!;
        Assert.That(stage.Indices.Length, Is.GreaterThan(300));
        foreach (var thing in stage.Breakable)
            Assert.That(Loop.Assets.Load<Model>(thing.Figure), Is.Not.Null, $"there is no figure {thing.Figure}");
    }

    [Test]
    public void Every_map_has_a_camera_and_existing_units()
    {
        // Collected once as a set, because the units placed on more than a hundred maps are looked
        // up in it.
        var units = UnitsExhibit.Units(Loop).Select(unit => unit.Id).ToHashSet();
        string[] maps = [.. from file in Loop.Assets.Files.In("map") select file[..^".json".Length]];
        Assert.That(maps, Has.Length.GreaterThan(100));
        foreach (string name in maps)
        {
            var map = Loop.Assets.Load<MapJsonManager.SaveFileClass>(name)!;
            // The map names its camera by number: a CT of 0 needs the file camera_0.
            Assert.That(Loop.Assets.Load<MapJsonManager.CameraData>($"camera_{map.S.CT}")!.DefaultCameraFOV,
                Is.GreaterThan(0), name);
            Assert.That(map.P.Select(placed => placed.ID).Where(id => !units.Contains(id)), Is.Empty, name);
        }
    }

    [TestCaseSource(nameof(Components))]
    public void Every_effect_draws_the_same_at_the_same_age_and_ends(Type type)
    {
        var quads = new Quads();
        var camera = new SceneObject("Camera").Add<Camera>();
        var thing = Loop.Templates.Read($"<object name='Spark'><{type.Name}/></object>").Copy();
        var effect = thing.Get<Effect>()!;
        Seconds(0.15f);
        Loop.View.Fill(quads, camera, 1);
        // Copied, because the same buffer is filled again. No time passes between the two fills,
        // so an effect that draws random numbers or changes its state while drawing gives other
        // vertices.
        var first = quads.Vertices.ToArray();
        Loop.View.Fill(quads, camera, 1);
        Assert.That(quads.Vertices.ToArray(), Is.EqualTo(first).And.Not.Empty);
        Seconds(effect.Length + 0.1f);
        // The variable isn't assigned again, so the comparison itself has to report a destroyed
        // object as null. A length of 0 means that the effect stays.
        Assert.That(thing == null, Is.EqualTo(effect.Length > 0), "only effects with a length end");
    }
}
