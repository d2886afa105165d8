/*
 * Supplies the loader that SummonMode creates for the battle against the colossal.
 */
namespace Fablemarch.Game.BattleLoader;

public sealed class SummonLoader : Loader
{
    public override void InitTitleUI(BattleTitle title) => throw new NotImplementedException();

    public override void CreateFactoryManager(SceneObject parent) => throw new NotImplementedException();
}
