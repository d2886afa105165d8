namespace Fablemarch.Game.Net.Http;

/// <summary>One more try today, for golden yarn.</summary>
public sealed class ContentPlayCharge : HttpHandler
{
    /// <summary>So many a day for each place.</summary>
    public const int MAX_CHARGE_COUNT = 3;

    public const int USE_BALL_SUPER_COUNT = 1, CONTENT_CHARGE_COUNT = 1;

    /// <param name="kind">0 for the bridge, 1 for the colossals, 2 for the stones.</param>
    public static void Request(int kind, Action<ContentPlayCharge>? callback) => Ask(new { kind }, callback);

    public override void Succeed() => UserRecord.Instance.UpdatePlayCharge(SentInt("kind"));
}
