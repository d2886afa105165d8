namespace Fablemarch.Battle.BattleLoader;

public sealed class SummonLoader : Loader
{
    protected override string ExitQuestion => SummonMode.WasPaid ? "SUMMON_END_QUESTION" : base.ExitQuestion;

    /// <summary>
    /// Text that names the price of the next battle, which rises with each one. Empty if that is free.
    /// </summary>
    protected override string ExitHint =>
        GameMaster.Instance.GetBattleCost(GameMaster.SceneType.WARISLAND_SUMMON, 1) is > 0 and var price
            ? Lang.Format("SUMMON_NEXT_PRICE", price)
            : "";

    public override void InitTitleUI(BattleTitle title)
    {
        title.InitPVETitle(Lang.MSG("SUMMON"));
        ShowWeather(title);
    }

    public override void CreateFactoryManager(SceneObject parent) => new SummonFactoryManager().Init(parent);
}
