namespace Fablemarch.Battle;

/// <summary>
/// Stage setup for a conquest battle with the monsters of a world stage's first challenge. Their strength depends on
/// the rank of the party.
/// </summary>
public sealed class ConquestStageSettingManager : WorldSettingManager
{
    static ConquestScript Place => ConquestMode.Place!;

    public override void Init(MapSettingManager manager)
    {
        base.manager = manager;
        BattleContext.Field.enviromentmanager.SetEnvValue((int)Place.env_kind,
            Place.env_value[ConquestGameManager.Instance.rank]);
    }

    public override string GetMapFileName() => $"{Place.map_name}-challenge_1";

    public override void AddPlayController(SceneObject parent) =>
        parent.Add<ConquestStagePlayController>().SetStartSection();

    protected override void Prepare() { }

    protected override int RankOf(int unit, int wave) => ConquestGameManager.Instance.UnitRank;
}
