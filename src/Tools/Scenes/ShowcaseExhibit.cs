/*
 * Builds a small fight without the game's battle code: a stage, a camera, drifting leaves and two
 * groups of figures that face each other. Enter creates each figure from the fighter template and
 * places it by its index within its group. The heroes are collected in a list and handed to the
 * battle display at the end, when all figures exist.
 */
namespace Fablemarch.Tools;

public sealed class ShowcaseExhibit : Exhibit
{
    public override string About => "figures that fight on a stage, with a working battle display";

    public override float Moment => 6;

    public override void Open(Loop loop, Settings settings)
    {
        // A section of a stage reaches from x 0 to 24 and is 15 deep. The camera looks at its middle.
        var stage = new SceneObject("Stage").Add<StageView>();
        string ground = settings.Text("stage", "forest");
        // An asset with the exact name comes first, then the stage by the part before the hyphen:
        // 3-1 is tried as "3-1", then as "stage_3".
        stage.Stage = loop.Assets.Load<Stage>(ground) ?? loop.Assets.Load<Stage>($"stage_{ground.Split('-')[0]}");
        stage.Transform.Position = new(12, 0, 7.5f);
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new(12, 9, -11.5f);
        camera.LookAt(new(12, 0.6f, 7));
        var leaves = new SceneObject("Leaves").Add<DriftEffect>();
        leaves.Transform.Position = stage.Transform.Position;

        (string Model, string Title)[] heroes = [("siegfried", "unit_name_2"), ("joan", "unit_name_3"),
            ("quixote", "unit_name_5"),
            ("verdandi", "unit_name_42"), ("hare", "unit_name_53")];
        string[] foes = ["thorn_wolf", "ink_slime", "paper_soldier", "gingerbread", "erlking", "paper_soldier",
            "ink_slime"];
        var fighters = new List<ShowcaseFighter>();
        for (int i = 0; i < heroes.Length; i++)
            fighters.Add(Enter(loop, heroes[i].Model, heroes[i].Title, left: true, i, heroes.Length));
        // Foes are not added to fighters, so the display is not given them.
        for (int i = 0; i < foes.Length; i++) Enter(loop, foes[i], "", left: false, i, foes.Length).Power = 0.09f;

        var screen = loop.Assets.Load<SceneObject>("screens/tools/battle")!.Copy();
        screen.Get<ShowcaseHud>()!.Show(fighters);
    }

    static ShowcaseFighter Enter(Loop loop, string model, string title, bool left, int place, int count)
    {
        var unit = loop.Assets.Load<SceneObject>("templates/tools/fighter")!.Copy();
        var fighter = unit.Get<ShowcaseFighter>()!;
        unit.Name = model;
        unit.Get<Figure>()!.Model = loop.Assets.Load<Model>(model);
        // The pairs stand along a diagonal. Otherwise the first pair would hide all others.
        float along = place / (count - 1f), aside = 2.2f + place % 2;
        // The first hero of five stands at x 8 - 2.2 = 5.8 and z 2.5, the last at x 16.8 and z
        // 11.5. A count of 1 would give 0 / 0 and thus no valid position.
        unit.Transform.Position = new(8 + 11 * along + (left ? -aside : aside), 0, 2.5f + 9 * along);
        unit.Transform.Euler = new(0, left ? 110 : -110, 0);
        (fighter.Left, fighter.Title) = (left, title);
        unit.Active = true;
        return fighter;
    }
}
