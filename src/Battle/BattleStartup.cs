namespace Fablemarch.Battle;

/// <summary>Initialises this project before the first scene, at every start and restart of the game.</summary>
public static class BattleStartup
{
    /// <summary>
    /// Resets all static fields of this project to their initial values. A test finds static fields that are missing
    /// here.
    /// </summary>
    public static void Reset()
    {
        BattleEndHandler.ResetStatics();
        Command.ResetStatics();
        ConquestGameManager.ResetStatics();
        DefenceEnd.ResetStatics();
        FactoryManager.ResetStatics();
        IBuffManager.ResetStatics();
        LateResult.ResetStatics();
        StageAIPattern.ResetStatics();
        StageEnd.ResetStatics();
        Targeting.ResetStatics();
    }

    public static void Register(ILobby lobby)
    {
        ILobby.Current = lobby;
        ConquestGameManager.Register();
        GameMaster.Register();
        LateResult.Register();
    }
}
