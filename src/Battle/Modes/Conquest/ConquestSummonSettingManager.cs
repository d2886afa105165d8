/*
 * Sets up super monster battles with the conquest's own play controller and weather.
 */
namespace Fablemarch.Battle;

public sealed class ConquestSummonSettingManager : SummonSettingManager
{
    protected override float CellSize => 3;

    public override void AddPlayController(SceneObject parent) => parent.Add<ComquestSummonPlayController>();

    /// <summary>
    /// Ignores the script: the selected place, which must exist, gives a value per party rank.
    /// </summary>
    protected override float WeatherOf(SummonScript script) =>
        ConquestMode.Place!.env_value[ConquestGameManager.Instance.rank];
}
