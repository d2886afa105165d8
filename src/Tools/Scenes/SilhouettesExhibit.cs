namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the outlines of all heroes and bosses side by side, to check that no two figures can be
/// mistaken for each other.
/// </summary>
public sealed class SilhouettesExhibit : Exhibit
{
    const int HeroKind = 1; // Value of Unit.KIND for heroes.
    const int BossKind = 4; // Value of Unit.KIND for bosses.
    const int FiguresPerRow = 10;

    const float FigureDistance = 2.8f; // Distance between two figures of a row, in world units.
    const float RowHeight = 3.1f; // Distance between two rows, in world units.
    const float FieldOfView = 10; // Degrees. Small, so that all figures are seen straight from the front.

    public override string About =>
        "the outlines of heroes and bosses side by side: clip=skill3 (in the poses of this clip), dressed=yes (in their colours)";

    public override void Open(Loop loop, Settings settings)
    {
        string clip = settings.Text("clip", "idle");
        bool isDressed = settings.Text("dressed") != "";
        var units = UnitsExhibit.Units(loop).Where(unit => unit.Kind is HeroKind or BossKind);
        var all = units.DistinctBy(unit => unit.Figure).OrderBy(unit => unit.Kind).ToArray();
        int rows = (all.Length + FiguresPerRow - 1) / FiguresPerRow;
        for (int i = 0; i < all.Length; i++)
        {
            var who = new SceneObject(all[i].Figure);
            float fromMiddle = i % FiguresPerRow - (FiguresPerRow - 1) / 2f;
            int rowsBelow = rows - 1 - i / FiguresPerRow;
            who.Transform.Position = new(fromMiddle * FigureDistance, rowsBelow * RowHeight, 0);
            who.Transform.LocalEuler = new(0, 198, 0);
            if (all[i].Kind == BossKind) who.Transform.LocalScale = new(0.5f);
            var figure = who.Add<Figure>();
            figure.Model = loop.Assets.Load<Model>(all[i].Figure);
            if (!isDressed) figure.Material = new() { Flash = new(0, 0, 0) };
            who.Add<ClipPlayer>().Play(clip);
        }
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.FieldOfView = FieldOfView;
        float high = Math.Max(rows * RowHeight, FiguresPerRow * FigureDistance * 9 / 16) + 1;
        float distance = high / 2 / MathF.Tan(FieldOfView / 2 * MathF.PI / 180);
        camera.Transform.Position = new(0, rows * RowHeight / 2 - 0.3f, -distance);
    }
}
