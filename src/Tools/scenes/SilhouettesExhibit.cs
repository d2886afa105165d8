/*
 * Lines up one figure for each distinct hero or boss model in rows of ten, all playing the same
 * clip, then sets a camera far enough back for the whole grid, whose row count decides both the
 * figures' heights and the camera's distance.
 */
namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the outlines of all heroes and bosses side by side, to check that no two figures can be mistaken for
/// each other.
/// </summary>
public sealed class SilhouettesExhibit : Exhibit
{
    const int Heroes = 1, Bosses = 4, InRow = 10;

    const float FigureDistance = 2.8f, RowHeight = 3.1f, FieldOfView = 10;

    public override string About => "the outlines of heroes and bosses side by side: clip=skill3 (in the poses of this clip), dressed=yes (in their colours)";

    public override void Open(Loop loop, Settings settings)
    {
        string clip = settings.Text("clip", "idle");
        bool isDressed = settings.Text("dressed") != "";
        var all = UnitsExhibit.Units(loop).Where(unit => unit.Kind is Heroes or Bosses).DistinctBy(unit => unit.Figure).OrderBy(unit => unit.Kind).ToArray();
        // Rounds up, so a part-filled row counts: 23 figures make 3 rows.
        int rows = (all.Length + InRow - 1) / InRow;
        for (int i = 0; i < all.Length; i++)
        {
            var who = new SceneObject(all[i].Figure);
            // Columns run from -12.6 to 12.6 around the camera's x of 0; the first row is the
            // highest and the last stands at height 0.
            who.Transform.Position = new((i % InRow - (InRow - 1) / 2f) * FigureDistance, (rows - 1 - i / InRow) * RowHeight, 0);
            who.Transform.LocalEuler = new(0, 198, 0);
            if (all[i].Kind == Bosses) who.Transform.LocalScale = new(0.5f);
            var figure = who.Add<Figure>();
            figure.Model = loop.Assets.Load<Model>(all[i].Figure);
            if (!isDressed) figure.Material = new() { Flash = new(0, 0, 0) };
            who.Add<ClipPlayer>().Play(clip);
        }
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.FieldOfView = FieldOfView;
        // In a 16:9 picture the row width of 28 needs a height of 15.75, which decides up to five
        // rows; six need 18.6.
        float high = Math.Max(rows * RowHeight, InRow * FigureDistance * 9 / 16) + 1;
        camera.Transform.Position = new(0, rows * RowHeight / 2 - 0.3f, -high / 2 / MathF.Tan(FieldOfView / 2 * MathF.PI / 180));
    }
}
