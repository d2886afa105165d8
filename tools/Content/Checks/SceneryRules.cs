using Fablemarch.Content.Sources;
using Fablemarch.Rules;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Checks the scenery of the world's stages. Its middle is that of the battlefield, and z is negative behind it. Only
/// flat things, such as paths, may lie on the field.
/// </summary>
public sealed class SceneryRules(World world, Faults faults) : RuleBook(world, faults)
{
    const float Flat = 0.6f, BackOfField = -5.5f, FarthestAside = 30, FarthestBehind = -30;

    public override void Check()
    {
        foreach (string file in World.Names("stages", "stage_*.json"))
        {
            var stage = World.Look($"stages/{file}");
            foreach (var section in stage["sections"].Items.Prepend(stage))
                foreach (var placed in section["place"].Items)
                    Place(placed,
                        section["things"][placed["0"].Value] is { Exists: true } own
                            ? own
                            : stage["things"][placed["0"].Value]);
        }
    }

    /// <param name="placed">Name of the thing, x, z, and if they are given, its turn, size and height above the
    /// ground.</param>
    void Place(Node placed, Node thing)
    {
        string name = placed["0"].Value;
        float x = placed["1"].Number, z = placed["2"].Number,
            size = placed["4"] is { Exists: true } given ? given.Number : 1;
        bool isOnField = z > BackOfField && MathF.Abs(x) < StageField.Length / 2;
        Need(z <= StageField.Depth / 2 && !(isOnField && Height(thing) * size + placed["5"].Number > Flat), placed,
            $"{name} hides the battlefield: only things with a negative z stand behind it");
        Need(MathF.Abs(x) <= FarthestAside && z >= FarthestBehind, placed,
            $"{name} at {x}, {z} is outside the picture");
    }

    /// <summary>Height of a thing's highest part.</summary>
    static float Height(Node thing) => thing["parts"].Items.Select(part =>
    {
        bool isLying = MathF.Abs(MathF.Abs(part["turn.0"].Number) - 90) < 30;
        float[] heights =
        [
            part["box.1"].Number, part["ball.1"].Number,
            .. part["plate"].Items.Select(corner => isLying ? 0 : corner["1"].Number),
            .. part["tube"].Items.Concat(part["lathe"].Items).Select(point => point["1"].Number),
        ];
        return part["at.1"].Number + heights.Max();
    }).DefaultIfEmpty().Max();
}
