namespace Fablemarch.Game.Net.Http;

/// <summary>Starts a friendly match against a member of the clan.</summary>
public sealed class FriendlyStart : DuelStart
{
    public static void Request(string nickname, Action<FriendlyStart>? callback) => Ask(new { nickname }, callback, Interval);

    public override void Succeed() => SetOpponent(LineupManager.ENEMY.FRIENDLY);
}
