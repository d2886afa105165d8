using System.Globalization;

namespace Fablemarch.Game;

/// <summary>The hit points that a giant keeps between battles: the core's, then those of each part. What is missing or no number counts as 0.</summary>
static class StoredHP
{
    public static int OfCore(SceneObject core) => At(core, 0);

    public static int OfPart(SceneObject core, int part) => At(core, part + 1);

    /// <summary>The number at that place of a list joined by commas.</summary>
    public static int Read(string list, int index)
    {
        string[] numbers = list.Split(',');
        return index < numbers.Length && int.TryParse(numbers[index], NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? Math.Max(0, number) : 0;
    }

    static int At(SceneObject core, int index) => Read(
        GameMaster.Instance.LoadedScene == GameMaster.SceneType.WARISLAND_SUMMON ? UserRecord.Instance.SummonHP : core.Get<SuperMonsterController>()?.ConquestHP?.Invoke() ?? "", index);
}
