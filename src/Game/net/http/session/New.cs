namespace Fablemarch.Game.Net.Http;

/// <summary>Somebody has opened the game for the first time. Nobody waits for an answer.</summary>
public sealed class New : HttpHandler
{
    public static void Request() => HttpAgent.NEW.RequestNew<New>(null);

    public override void Failed() { }

    public override bool OfferRetry() => true;
}
