namespace Fablemarch.Game;

public sealed partial class PlacementManager
{
    /// <summary>The giant's core, with all its parts in place.</summary>
    public SceneObject? InitSuperMonsterObject(PlacementUnitData data, int section, HeroData? hero) => throw new NotImplementedException();

    public SceneObject InitSuperMonsterPart(int partIndex, SceneObject part, PlacementUnitData data, int section, SummonPartInfo info, SceneObject core, int rank) => throw new NotImplementedException();
}
