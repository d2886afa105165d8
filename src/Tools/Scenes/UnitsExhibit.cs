/*
 * Shows one figure at a time on a stage, between a list of figures and a list of its clips. Open
 * builds the camera, stage, stand and screen once and fills the left list from Everybody. It then
 * calls Enter for the first figure, and every choice in that list calls Enter again with the same
 * objects. Enter replaces what is on the stand, so the stand carries the state from one choice to
 * the next. The names come from the unit table, which Units reads again for each enumeration.
 */
using System.Globalization;

namespace Fablemarch.Tools;

public sealed class UnitsExhibit : Exhibit
{
    const int PartKind = 9; // Value of Unit.KIND for the parts of super monsters.

    public override string About =>
        "all units with their clips, and their names in all languages: figure=joan, clip=skill3";

    public override void Open(Loop loop, Settings settings)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        new SceneObject("Stage").Add<StageView>().Stage = loop.Assets.Load<Stage>(settings.Text("stage", "forest"));
        var stand = new SceneObject("Stand");
        stand.Transform.Position = new(0, 0, -3);
        var screen = SelectionScreen.Open(loop, "The cast", before: true);

        (string Figure, string Name)[] all = [.. Everybody(loop)];
        // FindIndex gives -1 for an unknown figure, which Math.Max turns into 0, the first in the
        // list.
        int first = Math.Max(0, Array.FindIndex(all, one => one.Figure == settings.Text("figure", "siegfried")));
        screen.ShowLeft([.. all.Select(one => (one.Name, one.Figure))],
            chosen => Enter(loop, screen, camera, stand, all[chosen], "skill3"), first);
        Enter(loop, screen, camera, stand, all[first], settings.Text("clip", "idle"));
    }

    /// <summary>
    /// Figure and name of every unit in the current language, followed by figures that are no units: skins, weapons,
    /// guides.
    /// </summary>
    public static IEnumerable<(string Figure, string Name)> Everybody(Loop loop)
    {
        var texts = InterfaceLanguage.Get(loop).Texts;
        // Two units with the same figure would make ToDictionary throw, so figures must be unique
        // once the parts are left out.
        var units = Units(loop).Where(unit => unit.Kind != PartKind)
            .ToDictionary(unit => unit.Figure, unit => texts[$"unit_name_{unit.Id}"]);
        // A file such as "joan.json" is cut to "joan" and listed only if no unit in the dictionary
        // has that figure. Figures of parts therefore appear here, under their file names.
        var others = from file in loop.Assets.Files.In("figures")
            where file.EndsWith(".json") && !units.ContainsKey(file[..^".json".Length])
            select file[..^".json".Length];
        return [.. units.Select(unit => (unit.Key, unit.Value)), .. others.Select(other => (other, other))];
    }

    public static IEnumerable<(int Id, int Kind, string Figure)> Units(Loop loop)
    {
        var row =
            new TableReader("unit", loop.Assets.Text("tables/unit.csv")!, loop.Assets.Text("tables/columns.csv")!);
        while (row.Read()) yield return (row.Id, row.Int("kind"), row.Text("template"));
    }

    /// <summary>Returns the game's texts in each language.</summary>
    static IEnumerable<Texts> TextsOfAllLanguages(Loop loop)
    {
        foreach (var language in Texts.Languages)
        {
            // Each language gets its own object, because a shared one would change the texts
            // already yielded.
            var texts = new Texts(loop.Assets.Text);
            texts.SetLanguage(language);
            yield return texts;
        }
    }

    static void Enter(Loop loop, SelectionScreen screen, Camera camera, SceneObject stand,
        (string Figure, string Name) who, string clip)
    {
        foreach (var before in stand.Children) before.Destroy();
        var model = loop.Assets.Load<Model>(who.Figure)!;
        var figure = new SceneObject(who.Figure, stand);
        figure.Transform.LocalEuler = new(0, 180 + 18, 0);
        figure.Add<Figure>().Model = model;
        var player = figure.Add<ClipPlayer>();
        // False sorts before true, so descending order puts the skills first. The sort is stable
        // and keeps the model's order within both groups.
        string[] clips = [.. model.ClipNames.OrderByDescending(name => name.StartsWith("skill"))];
        void Play(string name)
        {
            player.Stop();
            // Play returns null for a clip that the figure lacks. This matters because a choice at
            // the left asks for skill3 whatever the figure is.
            _ = player.Play(name) ?? player.Play("idle");
            player.Queue("idle");
        }
        Play(clip);
        var texts = InterfaceLanguage.Get(loop).Texts;
        // A figure that no unit has yields the default tuple and thus ID 0, which makes the screen
        // show the name from the list. Parts are not filtered out here, so they do get their ID.
        int id = Units(loop).FirstOrDefault(unit => unit.Figure == who.Figure).Id;
        // Spaces that don't break keep a name of several words together on one line. Distinct
        // drops names that are equal in several languages.
        var names = TextsOfAllLanguages(loop).Select(texts => texts[$"unit_name_{id}"].Replace(' ', '\u00A0')).Distinct();
        screen.Say(id == 0 ? who.Name : string.Join("   ", names));
        // A result that still starts with "unit_" is taken as a missing text, and the clip's own
        // name is shown instead.
        string NameOf(string name) =>
            texts[$"unit_{name}_name_{id}"] is var text && text.StartsWith("unit_") ? name : text;
        (string Name, string About)[] rows = [.. clips.Select(name => (NameOf(name), AboutClip(model.Clip(name)!)))];
        // Rows and clips must keep the same order, since the chosen row is used as an index into
        // clips. The last argument is -1 if the figure lacks the requested clip.
        screen.ShowRight(rows, chosen => Play(clips[chosen]), Array.IndexOf(clips, clip));

        // All distances grow with the figure, but not below a height of 1.4. A figure 2 high is
        // seen from 5 away and 1.5 up, with the camera aimed at 0.92.
        float high = MathF.Max(1.4f, model.Height * model.Size);
        camera.Transform.Position = stand.Transform.Position + new Vector3(0.02f * high, high * 0.75f, -high * 2.5f);
        camera.LookAt(stand.Transform.Position + new Vector3(0.02f * high, high * 0.46f, 0));
    }

    /// <summary>Length of a clip and times of its events, as in "1.8 s, Damage 0.9 1.1".</summary>
    static string AboutClip(Clip clip)
    {
        // Events named DamageEvent at 0.9 and 1.1 fall into one group and become "Damage 0.9 1.1".
        var kinds = clip.Events.GroupBy(moment => moment.Name.Replace("Event", ""));
        var events = kinds.Select(all => $"{all.Key} {string.Join(' ', all.Select(moment => Text(moment.Time)))}");
        return string.Join(", ", events.Prepend($"{Text(clip.Length)} s"));

        static string Text(float seconds) => seconds.ToString("0.##", CultureInfo.InvariantCulture);
    }
}
