using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Request that reports the end of a friendly battle, which gives no rewards.</summary>
public sealed class FriendlyEnd : BattleEndHandler
{
    protected override string LeaveText => Lang.MSG("FRIENDLY");

    public static void Request(Action<FriendlyEnd>? callback) => Report(callback);

    protected override void OpenLobby() => GameMaster.Instance.ToClanSelection();
}
