namespace Fablemarch.Battle;

/// <summary>
/// Provides the state of the loaded scene and the running battle to the game project, which can't access this project.
/// </summary>
public class BattleState : IBattleState
{
    public bool IsLobby => GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW;

    public bool IsFighting => GameMaster.Instance.LoadedScene > GameMaster.SceneType.UIFLOW && !IsFightOver;

    public bool IsTombstoneSelected => GameMaster.Instance.IsTombstone;

    public bool IsPowerSaving => BatterySavingManager.Instance.IsDark;

    public bool IsFightOver => BattleContext.IsOpen && BattleContext.IsOver;

    public string Music => BattleMode.Current.Music;

    public void RunInLobby(Action tell)
    {
        var master = GameMaster.Instance;
        if (IsLobby && master.isLoadingComplete) tell();
        else master.SceneLoaded += Later;

        void Later(GameMaster.SceneType scene)
        {
            if (scene != GameMaster.SceneType.UIFLOW) return;
            master.SceneLoaded -= Later;
            tell();
        }
    }

    public void EndLoopingSounds(Action<SoundChannel> fadeOut) =>
        Loop.Current.Scenes.Get<StageSoundManager>()?.EndAllAudios(fadeOut);

    public virtual bool HasTarget(DefenceBuffScript card)
    {
        var defence = DefenceManager.Instance;
        // On a new field all heroes are alive again.
        return !defence.IsReloaded && BattleContext.IsOpen && defence.getBuffTarget(card) != null;
    }
}
