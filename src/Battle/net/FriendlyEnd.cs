using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>It pays nothing: only the company's board tells of it.</summary>
public sealed class FriendlyEnd : BattleEndHandler
{
    protected override string LeaveText => Lang.MSG("FRIENDLY");

    public static void Request(Action<FriendlyEnd>? callback) => Report(callback);

    protected override void Leave() => GameMaster.Instance.ToClanSelection();
}
