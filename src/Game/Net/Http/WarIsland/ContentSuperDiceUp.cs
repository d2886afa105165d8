namespace Fablemarch.Game.Net.Http;

/// <summary>Request that buys a higher probability of super mods in one battle mode for the rest of the day.</summary>
public sealed class ContentSuperDiceUp : HttpHandler
{
    public const int USE_BALL_SUPER_COUNT = 1; // Price in super balls for better chances until the end of the day.
    public const float SUPER_UP_RATE = 1.2f; // The purchase multiplies the chance of super mods by this.

    /// <param name="kind">0 defence, 1 summon, 2 tombstones.</param>
    public static void Request(int kind, Action<ContentSuperDiceUp>? callback) => Ask(new { kind }, callback);

    public override void Succeed() => UserRecord.Instance.UpdateSuperUP(SentInt("kind"));
}
