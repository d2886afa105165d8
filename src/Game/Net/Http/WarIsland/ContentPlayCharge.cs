namespace Fablemarch.Game.Net.Http;

/// <summary>Request that buys an additional try for today in a battle mode with limited tries.</summary>
public sealed class ContentPlayCharge : HttpHandler
{
    /// <summary>Maximum number of tries that the player can buy per day, for each battle mode.</summary>
    public const int MAX_CHARGE_COUNT = 3;

    public const int USE_BALL_SUPER_COUNT = 1; // Price of a purchase of additional tries, in super balls.
    public const int CONTENT_CHARGE_COUNT = 1; // Number of tries that a purchase gives.

    /// <param name="kind">0 defence, 1 summon, 2 tombstones.</param>
    public static void Request(int kind, Action<ContentPlayCharge>? callback) => Ask(new { kind }, callback);

    public override void Succeed() => UserRecord.Instance.UpdatePlayCharge(SentInt("kind"));
}
