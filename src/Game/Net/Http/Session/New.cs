namespace Fablemarch.Game.Net.Http;

/// <summary>Request that reports the first start of the game on this device. A failure is ignored.</summary>
public sealed class New : HttpHandler
{
    public static void Request() => HttpAgent.NEW.RequestNew<New>(null);

    public override void Failed() { }

    public override bool MayGetLost => true;
}
