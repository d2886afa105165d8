namespace Fablemarch.Battle.BattleLoader;

public sealed class DefenceLoader : Loader
{
    protected override string ExitQuestion => "DEFENCE_END_QUESTION";

    protected override string ExitHint => DefenceMode.NextStart;

    static DefenceManager Manager => DefenceManager.Instance;

    public override void InitTitleUI(BattleTitle title)
    {
        title.InitPVETitle(Lang.MSG("DEFENCE"));
        ShowRounds(title);
    }

    public override void CreateFactoryManager(SceneObject parent) => new DefenceFactoryManager().Init(parent);

    /// <summary>
    /// Leaves the defence. Shows the results of the rounds won so far before that, also of one whose reply hasn't
    /// arrived yet.
    /// </summary>
    public override void ExitEvent()
    {
        if (BattleContext.Controller is not { isOver: false } battle
            || (Manager.Results.Count == 0 && !Manager.IsReporting))
        {
            base.ExitEvent();
            return;
        }
        // Otherwise the end of the battle would close the question, and go on with an earlier pause.
        exitMessage = null;
        BattleContext.Display?.EndPause();
        GameMaster.Instance.EndSeries();
        if (Manager.IsChoosing) Manager.defenceAbort(); // Also closes the cards, which would cover the results.
        else battle.CheckGameEnd(immediatelyDefeat: true, isBlue: true);
    }
}
