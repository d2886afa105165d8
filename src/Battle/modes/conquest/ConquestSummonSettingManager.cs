/*
 * Prepares the field for a conquest fight against a super monster: the inherited summon setup runs
 * first, because the weather kind it leaves decides what the place's strength applies to.
 */
namespace Fablemarch.Game;

public sealed class ConquestSummonSettingManager : SummonSettingManager
{
    protected override float CellSize => 3;

    /// <summary>It brings its weather, the place says how strong.</summary>
    public override void Init(MapSettingManager manager)
    {
        base.Init(manager);
        var weather = Battle.Field.enviromentmanager;
        weather.SetEnvValue((int)weather.GetEnvKind(), ConquestMode.Place!.env_value[ConquestGameManager.Instance.rank]);
    }

    public override void AddPlayController(SceneObject parent) => parent.Add<ComquestSummonPlayController>();
}
