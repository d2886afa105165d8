namespace Fablemarch.Battle;

/// <summary>Everything in this project that must be set or subscribed before the first scene, at every start and restart of the game.</summary>
public static class BattleStartup
{
    public static void Register(ILobby lobby)
    {
        ILobby.Current = lobby;
        ConquestGameManager.Register();
        GameMaster.Register();
    }
}
