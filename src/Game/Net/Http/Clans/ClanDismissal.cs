namespace Fablemarch.Game.Net.Http;

/// <summary>Request that makes a manager of the clan an ordinary member again.</summary>
public sealed class ClanDismissal : HttpHandler
{
    public static void Request(string nickname, Action<ClanDismissal>? callback) => Ask(new { nickname }, callback);
}
