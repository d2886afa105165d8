namespace Fablemarch.Game.Net.Http;

/// <summary>Request that makes an ordinary member a manager of the clan.</summary>
public sealed class ClanAppointment : HttpHandler
{
    public static void Request(string nickname, Action<ClanAppointment>? callback) => Ask(new { nickname }, callback);
}
