using System.Globalization;

namespace Fablemarch.Game;

/// <summary>The hit points that a giant keeps between battles: the core's, then those of each part. What is missing or no number counts as 0.</summary>
static class StoredHP
{
    /// <summary>As it was left, joined by commas; null for a giant that begins each battle whole.</summary>
    public static string? Of(SceneObject core) =>
        GameMaster.Instance.LoadedScene == GameMaster.SceneType.WARISLAND_SUMMON ? UserRecord.Instance.SummonHP : core.Get<SuperMonsterController>()?.ConquestHP?.Invoke();

    /// <summary>The core's is the first; part 0 follows.</summary>
    public static int Read(string list, int index)
    {
        string[] numbers = list.Split(',');
        return index < numbers.Length && int.TryParse(numbers[index], NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? Math.Max(0, number) : 0;
    }
}
