using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game;

/// <summary>Everything in this project that must be set or subscribed before the first scene, at every start and restart of the game.</summary>
public static class GameStartup
{
    public static void Register(IBattleState battle, ITutorial tutorial)
    {
        (IBattleState.Current, ITutorial.Current) = (battle, tutorial);
        ClanData.Register();
        Nets.Register();
    }
}
