/*
 * Shows the map files as battlefields, one at a time, picked from a list. Open sorts the names and
 * calls Enter for the first one, as each later choice does. Enter clears everything under Place
 * and builds stage, camera and waiting units there anew, then names those units on the screen.
 */
namespace Fablemarch.Lobby;

public sealed class MapsExhibit : Exhibit
{
    public override string About => "every battlefield: who waits where, seen by its own camera";

    public override void Open(Loop loop, Settings settings)
    {
        var place = new SceneObject("Place");
        // Maps that begin with a number come in its order, the others count as 99. The length of
        // the name puts 1-2 before 1-10, and the name itself settles what is still equal.
        string[] names = [.. from file in loop.Assets.Files.In("map") let name = file[..^".json".Length] orderby int.TryParse(name.Split('-')[0], out int stage) ? stage : 99, name.Length, name select name];
        // An unknown map gives -1, which Max turns into the first in the list.
        int first = Math.Max(0, Array.IndexOf(names, settings.Text("map", "1-1")));
        var screen = PickScreen.Open(loop, "Battlefields", before: true);
        screen.ShowLeft([.. names.Select(name => (name, AboutMap(loop, name)))], chosen => Enter(loop, screen, place, names[chosen]), first);
        Enter(loop, screen, place, names[first]);
    }

    /// <summary>A stage of the world goes by its name in the chosen language.</summary>
    static string AboutMap(Loop loop, string name) => int.TryParse(name.Split('-')[0], out int stage) ? Words.Of(loop).Texts[$"stage_data_name_{stage}"] : "";

    static void Enter(Loop loop, PickScreen screen, SceneObject place, string name)
    {
        foreach (var before in place.Children) before.Destroy();
        var map = loop.Assets.Load<MapJsonManager.SaveFileClass>(name)!;
        string ground = name.Split('-')[0];
        var stage = new SceneObject("Stage", place).Add<StageView>();
        // The part before the dash names the ground: 3-2 tries stage_3, then 3, and falls back to
        // desert.
        stage.Stage = loop.Assets.Load<Stage>($"stage_{ground}") ?? loop.Assets.Load<Stage>(ground) ?? loop.Assets.Load<Stage>("desert");
        if (map.S.CT == 0) stage.Transform.Position = new(12, 0, 7.5f); // The other cameras look at the middle of the world.

        var view = loop.Assets.Load<MapJsonManager.CameraData>($"camera_{map.S.CT}")!;
        var camera = new SceneObject("Camera", place).Add<Camera>();
        camera.Transform.Position = new(view.DefaultCameraPositionX, view.DefaultCameraPositionY, view.DefaultCameraPositionZ);
        camera.Transform.Euler = new(view.DefaultCameraRotationX, view.DefaultCameraRotationY, view.DefaultCameraRotationZ);
        camera.FieldOfView = view.DefaultCameraFOV;

        // Shifts the units back to the part of the world that is shown: with SS at 3, left is 48,
        // and a unit with PX 50 stands at 2.
        float left = 24 * (map.S.SS - 1);
        // Each waiting unit must have its id in here, for the lookup below throws on a missing
        // one.
        var figures = CastExhibit.Units(loop).ToDictionary(unit => unit.Id, unit => unit.Figure);
        var waiting = map.P.Where(unit => unit.S == 1 && unit.WN == 0).ToList();
        foreach (var unit in waiting) Stand(loop, place, figures[unit.ID], unit.PX - left, unit.PZ, unit.RY);
        var texts = Words.Of(loop).Texts;
        // A unit that waits several times is named once.
        screen.Say(string.Join(", ", waiting.Select(unit => texts[$"unit_name_{unit.ID}"]).Distinct()));
    }

    static void Stand(Loop loop, SceneObject place, string figure, float x, float z, float turn)
    {
        var unit = new SceneObject(figure, place);
        unit.Transform.Position = new(x, 0, z);
        unit.Transform.Euler = new(0, turn, 0);
        unit.Add<Figure>().Model = loop.Assets.Load<Model>(figure);
        unit.Add<ClipPlayer>().Play("idle");
    }
}
