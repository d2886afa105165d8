namespace Fablemarch.Game.Net.Http;

/// <summary>Request that starts a friendly match against a member of the player's clan.</summary>
public sealed class FriendlyStart : DuelStart
{
    public static void Request(string nickname, Action<FriendlyStart>? callback) =>
        Ask(new { nickname }, callback, RequestInterval);

    public override void Succeed() => SetOpponent(LineupManager.ENEMY.FRIENDLY);
}
