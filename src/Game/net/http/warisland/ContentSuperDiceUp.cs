namespace Fablemarch.Game.Net.Http;

/// <summary>Better finds for the rest of the day, for golden yarn.</summary>
public sealed class ContentSuperDiceUp : HttpHandler
{
    public const int USE_BALL_SUPER_COUNT = 1;
    public const float SUPER_UP_RATE = 1.2f;

    /// <param name="kind">0 for the bridge, 1 for the colossals, 2 for the stones.</param>
    public static void Request(int kind, Action<ContentSuperDiceUp>? callback) => Ask(new { kind }, callback);

    public override void Succeed() => UserRecord.Instance.UpdateSuperUP(SentInt("kind"));
}
