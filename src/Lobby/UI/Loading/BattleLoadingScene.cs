namespace Fablemarch.Lobby;

/// <summary>
/// Loading screen that covers the battlefield until all units are in place. It presents the coming battle: a stage, two
/// teams, a super monster or the next rounds of a defence.
/// </summary>
public sealed class BattleLoadingScene : Component
{
    SceneObject? page;

    /// <summary>Names of the templates that the loading screen needs before a battle of this mode.</summary>
    public static string[] TemplatesOf(BattleMode mode)
    {
        if (mode.IsDuel) return ["screens/loading_teams"];
        return mode.IsSummon ? ["screens/loading_colossal"] : ["screens/loading_stage", "templates/gate/ahead"];
    }

    public void Init()
    {
        if (page != null) page.DestroyNow();
        var coming = GameMaster.Instance.SelectedBattle.Preview;
        page = Resources.Load<SceneObject>($"screens/loading_{PageFor(coming)}")!.Copy(Object);
        page.GetBelow<BattleLoadingPage>(hiddenToo: true)!.Show(coming);
        page.Active = true;
    }

    protected override void OnShow() => Init();

    static string PageFor(BattlePreview coming)
    {
        if (BatterySavingManager.Instance.isSavingMode) return "saving";
        if (coming.DefenceRound > 0) return "bridge";
        if (coming.Own != null || coming.Other != null) return "teams";
        return coming.SummonFigure != "" ? "colossal" : "stage";
    }
}
