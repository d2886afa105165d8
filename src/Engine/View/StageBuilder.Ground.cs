/*
 * Lays the floor as a grid of cells, each split into two triangles with a patch value of their
 * own. That value mixes the first two ground colours, and each corner then fades towards the third
 * with its distance from the lit middle. The section offset moves the grid, but corners and
 * patches depend only on column and row numbers.
 */
namespace Fablemarch.Engine;

// The floor of a stage: flat, in patches of two colours; light in the middle, where the battle is.
sealed partial class StageBuilder
{
    void Ground()
    {
        const float Left = -46, Right = 46, Back = -34;
        var floor = Own("ground");
        var ring = floor.Vector("ring", new(17, 10, 0)); // Half width and half depth of the lit middle.
        string kind = floor.Text("kind");
        bool straight = kind is "boards" or "planks";
        float low = floor.Number("low"), cell = floor.Number("cell", 2.6f);
        int columns = (int)((Right - Left) / cell), rows = (int)((floor.Number("to", 16) - Back) / cell);
        // Columns are numbered along the whole stage, so a patch keeps its number, and with it its
        // look, from every section.
        int first = offset == 0 ? 0 : (int)MathF.Floor(offset / cell);

        for (int column = first; column < columns + first; column++)
            for (int row = 0; row < rows; row++)
            {
                Vector3 a = At(column, row), b = At(column + 1, row), c = At(column + 1, row + 1), d = At(column, row + 1);
                float patch = Patch(kind, column, row), other = straight ? patch : patch * 0.5f + 0.5f * Scatter.Share(column * 17 + row, 7);
                Half(a, c, b, patch);
                Half(a, d, c, other);
            }

        Vector3 At(int column, int row) => new(Left + column * cell - offset + Askew(column, row, 3), low, Back + row * cell + Askew(column, row, 4));

        // Shifts a corner by its own numbers alone, so cells that share it meet without gaps.
        float Askew(int column, int row, int seed) => straight ? 0 : (Scatter.Share(column * 91 + row, seed) - 0.5f) * cell * 0.7f;

        void Half(Vector3 a, Vector3 b, Vector3 c, float patch) =>
            mesh.Triangle(Point(a, Shade(a, ring, patch)), Point(b, Shade(b, ring, patch)), Point(c, Shade(c, ring, patch)));
    }

    /// <summary>Which of the two colours a patch has, from 0 to 1.</summary>
    static float Patch(string kind, int column, int row) => kind switch
    {
        "boards" => Scatter.Share((column + row % 2 * 3) / 6 * 37 + row, 8),
        "planks" => (column + row) % 2 * 0.8f + 0.2f * Scatter.Share(column * 7 + row, 5),
        _ => Scatter.Share(column * 17 + row, 6),
    };

    uint Shade(Vector3 point, Vector3 ring, float patch)
    {
        // The lit middle stretches from the centre of the first section to that of the last;
        // within it, past is 0.
        float road = (sections.Length - 1) * Wide / 2, past = MathF.Max(0, MathF.Abs(point.X + (here * Wide - road)) - road);
        float far = new Vector2(past / ring.X, (point.Z + 0.5f) / ring.Y).Length();
        var near = Vector3.Lerp(Blend(ground, 0, point.X), Blend(ground, 1, point.X), patch);
        // The fade starts at 0.72 of the ring and ends at 1.72; on the ring itself it is 0.28.
        return Pack(Vector3.Lerp(near, Blend(ground, 2, point.X), Math.Clamp(far - 0.72f, 0, 1)));
    }
}
