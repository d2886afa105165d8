namespace Fablemarch.Game.Net.Http;

/// <summary>Asks somebody of the company for a match.</summary>
public sealed class FriendlyStart : DuelStart
{
    public static void Request(string nickname, Action<FriendlyStart>? callback) => Ask(new { nickname }, callback, Interval);

    public override void Succeed() => SetOpponent(LineupManager.ENEMY.FRIENDLY);
}
