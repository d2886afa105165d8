/*
 * Lines up the keepsake objects of all stages, or shows a single one close up, with the hero joan
 * beside them for scale. Open finds the stages by the names of the figure files, places each
 * object through Show and gives it a Pickup. Unless a fixed remainder is set, Fetched then runs on
 * each Pickup and repeats its destruction endlessly.
 */
using System.Globalization;

namespace Fablemarch.Tools;

public sealed class PickupsExhibit : Exhibit
{
    const string Named = "keepsake_";
    const int ObjectsPerRow = 5;
    const int HitsToDestroy = 10; // Number of hits after which an object is destroyed.

    public override string About =>
        "the objects of each stage to which heroes can be sent: tale=3 (only that one), left=0.4 (remaining part, without further hits)";

    public override void Open(Loop loop, Settings settings)
    {
        int alone = (int)settings.Number("tale");
        // A positive tale shows just that stage, without checking the files; otherwise the stage
        // numbers are sorted, because files need not come in numeric order.
        int[] stages = alone > 0 ? [alone] : [.. StagesWithObjects(loop).Order()];
        new SceneObject("Stage").Add<StageView>().Stage =
            loop.Assets.Load<Stage>(alone > 0 ? $"stage_{alone}" : "forest");
        for (int i = 0; i < stages.Length; i++)
        {
            // Columns are centred on x = 0 and rows go towards negative z. For i = 7 the column is
            // 7 % 5 - 2 = 0 and the row 7 / 5 = 1 in whole numbers, which gives (0, 0, -3.2).
            var inRow = new Vector3((i % ObjectsPerRow - 2) * 2.6f, 0, i / ObjectsPerRow * -3.2f);
            var thing = Show(loop, $"{Named}{stages[i]}", alone > 0 ? new(-1, 0, 0) : inRow, 180);
            var pickup = thing.Add<Pickup>();
            // A given remainder is set once and stays; only without it does the endless sequence
            // run.
            if (settings.Text("left") != "") pickup.Left = settings.Number("left");
            else pickup.Start(Fetched(pickup));
        }
        Show(loop, "joan", alone > 0 ? new(1, 0, 0) : new(-6.9f, 0, 0), 150);

        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = alone > 0 ? new(0, 2.6f, -6) : new(0, 7.5f, -18);
        camera.LookAt(alone > 0 ? new(0, 0.9f, 0) : new(0, 0.6f, -3));
    }

    static IEnumerable<int> StagesWithObjects(Loop loop)
    {
        foreach (string file in loop.Assets.Files.In("figures"))
        {
            string name = Path.GetFileNameWithoutExtension(file);
            // The rest of the name must be a whole number: keepsake_3 yields 3, and a name with
            // other text there makes int.Parse throw.
            if (name.StartsWith(Named, StringComparison.Ordinal))
                yield return int.Parse(name[Named.Length..], CultureInfo.InvariantCulture);
        }
    }

    static SceneObject Show(Loop loop, string figure, Vector3 place, float turn)
    {
        var shown = new SceneObject(figure);
        (shown.Transform.Position, shown.Transform.Euler) = (place, new(0, turn, 0));
        shown.Add<Figure>().Model = loop.Assets.Load<Model>(figure);
        shown.Add<ClipPlayer>().Play("idle");
        return shown;
    }

    /// <summary>Shows again and again how an object is destroyed.</summary>
    static IEnumerator<Wait> Fetched(Pickup pickup)
    {
        var player = pickup.Object.Get<ClipPlayer>()!;
        while (true)
        {
            pickup.Left = 1;
            yield return Wait.Seconds(1);
            for (int blow = 1; blow <= HitsToDestroy; blow++)
            {
                // The cast prevents whole-number division. The fourth blow leaves 1 - 4 / 10 =
                // 0.6, and the tenth leaves 0 and plays death instead of damage.
                pickup.Left = 1 - (float)blow / HitsToDestroy;
                player.Play(blow < HitsToDestroy ? "damage" : "death");
                player.Queue("idle");
                yield return Wait.Seconds(0.4f);
            }
            // Leaves the destroyed object in view for a while before the loop sets Left back to 1.
            yield return Wait.Seconds(2.5f);
        }
    }
}
