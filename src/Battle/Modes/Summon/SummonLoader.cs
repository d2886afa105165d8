namespace Fablemarch.Battle.BattleLoader;

public sealed class SummonLoader : Loader
{
    public override void InitTitleUI(BattleTitle title)
    {
        title.InitPVETitle(Lang.MSG("SUMMON"));
        ShowWeather(title);
    }

    public override void CreateFactoryManager(SceneObject parent) => new SummonFactoryManager().Init(parent);
}
