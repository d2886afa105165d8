/*
 * Derives the nature of a conquest battle from the current place: CONTROL is a defence and NAMED a
 * hunt, both in waves, and other kinds play in a scene of the world. Scene, the flags and Wall
 * each ask GameMaster for the place anew, so they agree only while the stage there stays the same.
 */
namespace Fablemarch.Game;

/// <summary>A place on the march of a party. What kind of battle it is depends on the place.</summary>
public sealed class ConquestMode : BattleMode
{
    public override GameMaster.SceneType Type => GameMaster.SceneType.CONQUEST;

    public override LineupManager.KIND Lineup => LineupManager.KIND.CONQUEST;

    /// <summary>
    /// CONTROL and NAMED would match the third pattern too, so they come before it. No place, or
    /// one of kind None, falls through to the scene of UIFLOW.
    /// </summary>
    public override string Scene => Place switch
    {
        { stage_kind: ConquestScript.StageKind.CONTROL } => DefenceMode.SceneOf(round: 0),
        { stage_kind: ConquestScript.StageKind.NAMED } => SummonMode.Arena,
        { stage_kind: not ConquestScript.StageKind.None } place => WorldMode.SceneOf(place.map_name),
        _ => Of(GameMaster.SceneType.UIFLOW).Scene,
    };

    public override string Music => "BGM_UI_Stereo";

    public override bool IsWaves => IsDefence || IsHunt;

    public override bool IsDefence => Place?.stage_kind == ConquestScript.StageKind.CONTROL;

    public override bool IsHunt => Place?.stage_kind == ConquestScript.StageKind.NAMED;

    protected override string ResultTitle => $"{Lang.MSG("CONQUEST")}\n{Place?.name}";

    static ConquestScript? Place => GameMaster.Instance.ConquestStage();

    /// <summary>
    /// Count and discount play no part; the rank alone sets the price.
    /// </summary>
    public override int Price(int count, float discount) => BattlePrices.Conquest(GameMaster.Instance.ConquestRank());

    public override void Request(int run, Action<BattlePreview?> answered) => throw new NotImplementedException();

    public override Collider Wall(StageResourceManager field) => IsDefence ? field.defenceWall : IsHunt ? field.summonWall : field.worldWall;

    public override BookPage Page(ResultUIData result) => new(5, 0, 0);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.ConquestLoader(Place?.id ?? 0);

    public override void Leave() => GameMaster.Instance.SceneToConquestMain();
}
